/*
 * Mixes the newest score block by block while another thread may replace it. `play` swaps the
 * pointer and notes the block count beside the old score. `mix` loads the pointer once for a block
 * and raises the count when it is done with it, which tells `freeUnused` what can go.
 */
#include "platform/audio/Stage.h"

#include <algorithm>

namespace audio {

// An empty score, so that `mix` has one to read from the start.
Stage::Stage() : _score(new Score) {}

Stage::~Stage()
{
    delete _score.load();
}

void Stage::play(std::unique_ptr<const Score> score)
{
    std::unique_ptr<const Score> old(_score.exchange(score.release()));
    // Read after the exchange: a block that begins later finds the new score.
    _replaced.push_back({_blocks, std::move(old)});
}

void Stage::freeUnused()
{
    const uint64_t blocks = _blocks;
    // Replaced at count 7, a score may still be playing in the eighth block; it is freed once the
    // count is 8.
    const auto inUse = [blocks](const Replaced& replaced) { return replaced.block >= blocks; };
    _replaced.erase(_replaced.begin(), std::find_if(_replaced.begin(), _replaced.end(), inUse));
}

void Stage::clear()
{
    delete _score.exchange(new Score);
    _replaced.clear();
}

void Stage::mix(float* into, int frames)
{
    while (frames > 0) {
        const int count = std::min(frames, Block::mostFrames);
        float left[Block::mostFrames] = {}, right[Block::mostFrames] = {};
        float* const sides[2] = {left, right};
        for (const Score::Part& part : _score.load()->parts)
            if (part.voice->life() != Voice::Life::Over)
                part.voice->mix(*part.source, part.filters, sides, count);
        _blocks++;

        for (int i = 0; i < count; i++) {
            *into++ = std::clamp(left[i], -1.f, 1.f);
            *into++ = std::clamp(right[i], -1.f, 1.f);
        }
        frames -= count;
    }
}

} // namespace audio
