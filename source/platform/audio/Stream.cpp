/*
 * Decodes a file into a ring on one thread and plays from it on another. `feed` moves `_written`
 * on and `read` moves `_taken` on, each after its copying, so neither side touches frames that the
 * other still uses. The ring has to be made before the first frames are decoded.
 */
#include "platform/audio/Stream.h"

#include <algorithm>
#include <utility>

namespace audio {

namespace {

constexpr int blockFrames = 2048;
constexpr int64_t mostFrames = 48000;

} // namespace

Stream::Stream(std::string path, int channels, bool loop, int64_t frame)
    : Source(channels, frame), _path(std::move(path)), _loop(loop), _unwanted(frame)
{
}

Stream::Stream(std::unique_ptr<SoundFile> file, bool loop)
    : Source(file->channels(), 0), _loop(loop), _file(std::move(file))
{
    makeRing();
    feed();
}

void Stream::open()
{
    _file = SoundFile::open(_path);
    if (_file && _file->channels() == _channels)
        makeRing();
    else
        _ready = _finished = true;
}

void Stream::makeRing()
{
    // Half a second in whole blocks, within limits: 44100 Hz gives 10 blocks or 20480 frames, and
    // 8000 Hz is raised to 4 blocks.
    _capacity = std::clamp<int64_t>(_file->rate() / 2 / blockFrames * blockFrames, 4 * blockFrames, mostFrames);
    _ring.resize(size_t(_capacity) * _channels);
}

Source::Buffer Stream::feed()
{
    if (_finished)
        return Buffer::Finished;
    const int64_t written = _written;
    const int64_t place = written % _capacity;
    const int64_t room = std::min(_capacity - (written - _taken), _capacity - place);
    int wanted = int(std::min<int64_t>(room, blockFrames));
    // Waits until a whole block is free, or all that is left up to the ring's end, instead of
    // decoding tiny pieces.
    if (wanted < std::min<int64_t>(blockFrames, _capacity - place))
        return Buffer::Full;

    // What comes before the wanted place is decoded into the free part of the ring and forgotten.
    if (_unwanted)
        wanted = int(std::min<int64_t>(wanted, _unwanted));
    const int count = _file->read(&_ring[size_t(place) * _channels], wanted);
    _passed += count;
    if (_unwanted) {
        _unwanted -= count;
    } else if (count) {
        _written = written + count;
        _ready = true;
    }
    if (count < wanted)
        endRound();
    return Buffer::HasRoom;
}

void Stream::endRound()
{
    // A file that gave no frames ends even when it loops, since it would start over forever.
    if (_loop && _passed) {
        _length = std::exchange(_passed, 0);
        _unwanted = 0;
        _file->rewind();
    } else {
        _ready = _finished = true;
    }
}

int Stream::read(float* into, int frames)
{
    const int64_t taken = _taken;
    const int count = int(std::min<int64_t>(frames, _written - taken));
    for (int done = 0; done < count;) {
        const int64_t place = (taken + done) % _capacity;
        const int piece = int(std::min<int64_t>(count - done, _capacity - place));
        into = std::copy_n(&_ring[size_t(place) * _channels], size_t(piece) * _channels, into);
        done += piece;
    }
    _taken = taken + count;
    // Until the end has been seen, `_length` is so large that nothing wraps. In a file of 100000
    // frames, 1500 taken from 99000 on lead to 500.
    _position = (_position + count) % _length;
    return count;
}

bool Stream::hasEnded() const
{
    // `_finished` is asked first: once it is set, `_written` no longer changes.
    return _finished && _taken == _written;
}

} // namespace audio
