#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <vector>

struct sf_private_tag;

namespace audio {

/// Writes what is heard into a WAV file, in floating point, so that nothing is rounded.
///
/// The mixing thread only puts its samples aside; the file is written where there is time for it.
class Recording {
public:
    /// Says so in the log when the file cannot be written.
    explicit Recording(const std::string& path);
    /// Writes what is left.
    ~Recording();

    /// Mixing thread. Interleaved stereo.
    void take(const float* samples, int frames);
    void write();

private:
    sf_private_tag* _file;
    /// Five seconds, for the longest frame.
    std::vector<float> _ring;
    std::atomic<uint64_t> _taken{0}, _written{0};
};

} // namespace audio
