/*
 * Passes samples through a ring from the mixing thread to the file: `take` advances one counter
 * and `write` the other, each after its copying, and their difference is what still waits.
 */
#include "platform/audio/Recording.h"

#include "platform/audio/Mixer.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <sndfile.h>

namespace audio {

Recording::Recording(const std::string& path) : _ring(size_t(Mixer::rate) * 2 * 5)
{
    SF_INFO facts{};
    facts.samplerate = Mixer::rate;
    facts.channels = 2;
    facts.format = SF_FORMAT_WAV | SF_FORMAT_FLOAT;
    _file = sf_open(path.c_str(), SFM_WRITE, &facts);
    if (!_file)
        pelio2d::logError("The sound cannot be recorded in %s: %s", path.c_str(), sf_strerror(nullptr));
}

Recording::~Recording()
{
    write();
    sf_close(_file);
}

void Recording::take(const float* samples, int frames)
{
    const uint64_t taken = _taken;
    // What finds no room is dropped, so that the mixing thread never waits for the disk.
    const uint64_t count = std::min<uint64_t>(uint64_t(frames) * 2, _ring.size() - (taken - _written));
    for (uint64_t i = 0; i < count; i++)
        _ring[(taken + i) % _ring.size()] = samples[i];
    _taken = taken + count;
}

void Recording::write()
{
    for (uint64_t written = _written; written < _taken; _written = written) {
        const size_t place = written % _ring.size();
        const size_t count = std::min<size_t>(_taken - written, _ring.size() - place);
        // Without a file the samples still count as written, which keeps the ring from filling up.
        if (_file)
            sf_write_float(_file, &_ring[place], sf_count_t(count));
        written += count;
    }
}

} // namespace audio
