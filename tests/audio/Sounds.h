/*
 * Makes waves as plain vectors of samples, writes them to files through libsndfile, reads one side
 * of a file back and measures what came out. Tones and noise both come from make(), and part()
 * cuts out the stretch that beginning(), difference() or strength() then judges. Positions are
 * counted in samples at the mixer's rate, so a test can work out where a sound has to be.
 */
#pragma once

#include "platform/audio/Mixer.h"

#include <cmath>
#include <fstream>
#include <functional>
#include <sndfile.h>
#include <string>
#include <vector>

/// Sound files for tests, and what tests ask about them.
namespace sounds {

using Wave = std::vector<float>;
constexpr int rate = audio::Mixer::rate;

// Calls the curve once per sample, in ascending order. noise() depends on this, because its curve
// carries a seed from one call to the next.
inline Wave make(double seconds, const std::function<double(double second)>& curve)
{
    Wave samples(size_t(seconds * rate));
    for (size_t i = 0; i < samples.size(); i++)
        samples[i] = float(curve(double(i) / rate));
    return samples;
}

inline Wave tone(double seconds, double frequency, double volume = 0.5)
{
    return make(seconds, [=](double second) { return volume * std::sin(2 * M_PI * frequency * second); });
}

/// No two places of it are alike.
inline Wave noise(double seconds)
{
    // Every call starts from the same seed, so equal lengths give equal noise. The seed wraps at
    // 32 bits, and dividing by 2^32 and taking 0.5 away keeps values from -0.5 to just below 0.5;
    // the first is about -0.264.
    uint32_t seed = 1;
    return make(seconds, [&](double) { return double(seed = seed * 1664525u + 1013904223u) / 4294967296. - 0.5; });
}

/// Mono.
inline std::string write(const std::string& path, const Wave& samples, int format = SF_FORMAT_WAV | SF_FORMAT_FLOAT,
                         int fileRate = rate)
{
    SF_INFO facts{};
    facts.samplerate = fileRate;
    facts.channels = 1;
    facts.format = format;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &facts);
    // The encoder of OGG files cannot take much at once.
    for (size_t i = 0; i < samples.size(); i += 4096)
        sf_write_float(file, &samples[i], sf_count_t(std::min<size_t>(4096, samples.size() - i)));
    // Closing completes the file, so it can be opened as soon as the path is returned.
    sf_close(file);
    return path;
}

inline std::string writeBytes(const std::string& path, const std::string& bytes)
{
    std::ofstream(path, std::ios::binary) << bytes;
    return path;
}

/// One side of a file: 0 left, 1 right.
inline Wave read(const std::string& path, int side = 0)
{
    SF_INFO facts{};
    SNDFILE* file = sf_open(path.c_str(), SFM_READ, &facts);
    // Samples of all channels lie interleaved: in a stereo file the right side of frame 3 is at 3
    // * 2 + 1 = 7.
    Wave frames(size_t(facts.frames * facts.channels)), samples;
    sf_readf_float(file, frames.data(), facts.frames);
    sf_close(file);
    for (size_t i = 0; i < size_t(facts.frames); i++)
        samples.push_back(frames[i * facts.channels + side]);
    return samples;
}

// The result has exactly count samples, with zeros for those past the end: 20 samples from place
// 90 of 100 are ten real ones and ten zeros.
inline Wave part(const Wave& samples, size_t from, size_t count)
{
    Wave part(samples.begin() + std::min(from, samples.size()),
              samples.begin() + std::min(from + count, samples.size()));
    part.resize(count);
    return part;
}

/// Where it begins to sound; the length when it is silent.
inline size_t beginning(const Wave& samples)
{
    size_t at = 0;
    while (at < samples.size() && std::fabs(samples[at]) < 1e-6)
        at++;
    return at;
}

inline double difference(const Wave& one, const Wave& other)
{
    // Waves of unequal length differ by at least 1e9, so no tolerance lets them pass.
    double most = one.size() == other.size() ? 0 : 1e9;
    for (size_t i = 0; i < std::min(one.size(), other.size()); i++)
        most = std::max<double>(most, std::fabs(one[i] - other[i]));
    return most;
}

/// How strong one frequency is.
inline double strength(const Wave& samples, double frequency)
{
    // Comparing with both sine and cosine makes the phase irrelevant. Over whole periods a tone of
    // volume 0.5 gives about 0.5.
    double sine = 0, cosine = 0;
    for (size_t i = 0; i < samples.size(); i++) {
        sine += samples[i] * std::sin(2 * M_PI * frequency * i / rate);
        cosine += samples[i] * std::cos(2 * M_PI * frequency * i / rate);
    }
    return 2 * std::hypot(sine, cosine) / samples.size();
}

} // namespace sounds
