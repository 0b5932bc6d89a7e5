/*
 * Decides once, when a sound is opened, whether it is decoded whole or streamed, and afterwards
 * hands out sources made from what was kept.
 */
#include "platform/audio/Sound.h"

#include "platform/audio/Stream.h"

#include <utility>

namespace audio {

namespace {

/// A megabyte: twelve seconds of speech.
constexpr int64_t mostInMemory = 1 << 18;

} // namespace

Sound::Sound(std::string path, OpenOptions options) : _path(std::move(path)), _options(options) {}

Sound::State Sound::state() const
{
    const State opened = _opened;
    return opened == State::Ready && _playing ? State::Playing : opened;
}

double Sound::length() const
{
    return _opened == State::Ready ? 1000. * _frames / _rate : 0;
}

void Sound::open()
{
    auto file = SoundFile::open(_path);
    if (!file) {
        _opened = State::Failed;
        return;
    }
    _rate = file->rate();
    _channels = file->channels();
    _frames = file->frames();
    // A file that was cut short does not know its length.
    constexpr int64_t unknown = INT64_MAX;
    const int64_t most = mostInMemory / _channels;
    // Counting reads through the whole file, so it is left to unknown lengths and to long sounds
    // that need an exact one; short sounds are counted by `readAll` below.
    if (_frames == unknown || (_options.exactLength && _frames > most))
        _frames = file->countFrames();

    if (_frames <= most) {
        _samples = file->readAll();
        _frames = _samples->frames();
    } else {
        _beginning = std::make_shared<Stream>(std::move(file), _options.loop);
    }
    _opened = State::Ready;
}

std::shared_ptr<Source> Sound::source(int64_t frame, bool backwards)
{
    // A stream only goes forwards, so a long sound played backwards starts without samples, and
    // `MemorySource::open` decodes the whole file.
    if (_samples || backwards)
        return std::make_shared<MemorySource>(_samples, _path, _channels, _options.loop, frame, backwards);
    // Given away once; whoever plays from the start after that gets a stream that opens the file
    // again.
    if (_beginning && frame == 0)
        return std::exchange(_beginning, nullptr);
    return std::make_shared<Stream>(_path, _channels, _options.loop, frame);
}

} // namespace audio
