/*
 * Plays a decoded sound from memory by moving one index, `_at`, up or down; an index outside the
 * samples means that the end was reached.
 */
#include "platform/audio/Source.h"

#include "platform/audio/SoundFile.h"

#include <algorithm>

namespace audio {

MemorySource::MemorySource(std::shared_ptr<const Samples> samples, std::string path, int channels, bool loop,
                           int64_t frame, bool backwards)
    : Source(channels, frame), _samples(std::move(samples)), _path(std::move(path)), _loop(loop), _backwards(backwards),
      _at(frame)
{
    if (_samples)
        _ready = true;
}

void MemorySource::open()
{
    auto file = SoundFile::open(_path);
    const bool isUsable = file && file->channels() == _channels;
    // A file that is missing or has another channel count gives empty samples, so that the source
    // ends at once.
    _samples = isUsable ? file->readAll() : std::make_shared<Samples>(Samples{_channels, {}});
    // It may be shorter than it said.
    if (_backwards)
        _at = std::min(_at, _samples->frames() - 1);
    _ready = true;
}

int MemorySource::read(float* into, int frames)
{
    const int64_t all = _samples->frames();
    const float* values = _samples->values.data();
    int done = 0;
    while (done < frames && !hasEnded()) {
        // Backwards, the frame at `_at` counts too: at 2 there are three left, 2, 1 and 0, after
        // which `_at` is -1.
        const int count = int(std::min<int64_t>(frames - done, _backwards ? _at + 1 : all - _at));
        if (_backwards)
            for (int i = 0; i < count; i++, _at--)
                into = std::copy_n(values + _at * _channels, _channels, into);
        else {
            into = std::copy_n(values + _at * _channels, size_t(count) * _channels, into);
            _at += count;
        }
        done += count;
        // Starting over inside the loop lets a short sound fill a long request: 3 looped frames
        // asked for 8 give 3, 3 and 2.
        if (_loop && hasEnded())
            _at = _backwards ? all - 1 : 0;
    }
    _position = std::clamp<int64_t>(_at, 0, all);
    return done;
}

} // namespace audio
