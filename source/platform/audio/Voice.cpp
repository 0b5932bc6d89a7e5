/*
 * Plays one source into the stereo mix: each block is resampled out of a sliding window, run
 * through the filters and added to both sides. Window, place and gains carry over from call to
 * call, so blocks join without a seam. Once the source is used up the voice turns from `Sounding`
 * to `Ringing`, feeding the filters silence until their tails have died away, and then to `Over`.
 */
#include "platform/audio/Voice.h"

#include "platform/audio/Mixer.h"

#include <algorithm>
#include <cmath>

namespace audio {

namespace {

/// A curve through four neighbours, between the second and the third.
inline float between(float before, float from, float to, float after, float t)
{
    // A Catmull-Rom spline: it gives `from` at 0 and `to` at 1, and its slope there is half the
    // difference of the point's neighbours, so adjoining pieces meet without a kink.
    const float rise = 0.5f * (to - before);
    const float square = before - 2.5f * from + 2 * to - 0.5f * after;
    const float cube = 0.5f * (after - before) + 1.5f * (from - to);
    return ((cube * t + square) * t + rise) * t + from;
}

float loudest(const float* samples, int count)
{
    float most = 0;
    for (int i = 0; i < count; i++)
        most = std::max(most, std::fabs(samples[i]));
    return most;
}

} // namespace

void Voice::mix(Source& source, const std::vector<std::shared_ptr<FilterUnit>>& filters, float* const sides[2],
                int frames)
{
    // Another source may have got the address of one that ended long ago.
    if (_closed != &source)
        _closed = nullptr;
    const bool silent = paused || stopped;
    // On falling silent a voice still plays one block, in which its gains glide to zero; the next
    // call returns here. The source is not read then, so a pause keeps its place.
    if (silent && (!_heard || (_gains[0] == 0 && _gains[1] == 0))) {
        if (stopped)
            _life = Life::Over;
        return;
    }

    float samples[2][Block::mostFrames];
    const bool isStereo = source.channels() == 2;
    const Block block{{samples[0], isStereo ? samples[1] : nullptr}, frames};
    const int sounding = _life == Life::Sounding ? interpolate(source, block) : 0;
    for (int side = 0; side <= isStereo; side++)
        std::fill(samples[side] + sounding, samples[side] + frames, 0.f);
    for (const auto& filter : filters)
        filter->process(block);
    if (_life == Life::Ringing)
        listenForEnd(filters, block);

    const float loudness = silent ? 0 : volume.load(), place = pan;
    // Volume 0.8 with pan 0.5 gives 0.4 on the left and 0.8 on the right.
    const float wanted[2] = {loudness * std::min(1.f, 1 - place), loudness * std::min(1.f, 1 + place)};
    for (int side = 0; side < 2; side++) {
        const float* from = samples[isStereo ? side : 0];
        const float gain = _heard ? _gains[side] : wanted[side];
        const float step = (wanted[side] - gain) / frames;
        for (int i = 0; i < frames; i++)
            sides[side][i] += from[i] * (gain + step * i);
        _gains[side] = wanted[side];
    }
    _heard = true;
}

int Voice::interpolate(Source& source, const Block& block)
{
    const int channels = source.channels();
    const double speed = this->speed;
    int done = 0;
    while (done < block.frames) {
        const int left = block.frames - done;
        // A sample at place 5.4 reads frames 4 to 7, so 8 must be held: the whole part of the last
        // place plus 3.
        fetch(source, int(std::min<double>(windowFrames, _at + (left - 1) * speed + 3)));
        // Each sample needs two frames behind it.
        const int count = int(std::min<double>(left, std::ceil((_held - 2 - _at) / speed)));
        if (count <= 0)
            break;
        for (int side = 0; side < channels; side++) {
            float* into = block.planes[side] + done;
            for (int i = 0; i < count; i++) {
                const double at = _at + i * speed;
                const float* frame = &_window[size_t(int(at) - 1) * channels + side];
                into[i] =
                    between(frame[0], frame[channels], frame[2 * channels], frame[3 * channels], float(at - int(at)));
            }
        }
        done += count;
        _at += count * speed;
        // The frame before the place stays as a neighbour. At high speed the place can lie beyond
        // all that is held; the remainder is then skipped in the frames read next.
        const int passed = std::min(int(_at) - 1, _held);
        std::copy(&_window[size_t(passed) * channels], &_window[size_t(_held) * channels], _window.data());
        _held -= passed;
        _at -= passed;
    }
    if (done < block.frames && _closed == &source)
        _life = Life::Ringing;
    return done;
}

void Voice::fetch(Source& source, int wanted)
{
    if (_closed == &source || _held >= wanted)
        return;
    const int channels = source.channels();
    _held += source.read(&_window[size_t(_held) * channels], wanted - _held);
    // A short read without an end is only a delay: the voice stays `Sounding`, and `mix` fills the
    // block with silence.
    if (_held == wanted || !source.hasEnded())
        return;
    // The last frames need neighbours too.
    std::fill_n(&_window[size_t(_held) * channels], 2 * channels, 0.f);
    _held += 2;
    _closed = &source;
}

void Voice::listenForEnd(const std::vector<std::shared_ptr<FilterUnit>>& filters, const Block& block)
{
    constexpr float inaudible = 3e-5f;
    // An echo that does not grow weaker has no end of its own.
    constexpr int64_t longest = 30 * Mixer::rate;

    int64_t memory = 0;
    for (const auto& filter : filters)
        memory += filter->memory();
    const bool isQuiet = loudest(block.planes[0], block.frames) < inaudible &&
                         (!block.planes[1] || loudest(block.planes[1], block.frames) < inaudible);
    // Filters in a row can each hold sound back, so their memories add up. With memories of 1000
    // and 500 frames and blocks of 512, the third quiet block in a row ends the voice, as 1536
    // exceeds 1500.
    _quiet = isQuiet ? _quiet + block.frames : 0;
    _rung += block.frames;
    if (filters.empty() || _quiet > memory || _rung > longest)
        _life = Life::Over;
}

} // namespace audio
