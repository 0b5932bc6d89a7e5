/*
 * Passes plans between two threads through one atomic pointer. play swaps the new plan in and
 * keeps the old one together with the block count, mix raises that count after each block, and
 * freeUnused deletes the plans whose block is complete.
 */
#include "platform/audio/MixPlanPlayer.h"

#include <algorithm>

namespace audio {

MixPlanPlayer::MixPlanPlayer() : _plan(new MixPlan) {}

MixPlanPlayer::~MixPlanPlayer()
{
    delete _plan.load();
}

void MixPlanPlayer::play(std::unique_ptr<const MixPlan> plan)
{
    std::unique_ptr<const MixPlan> old(_plan.exchange(plan.release()));
    // Read after the exchange: a block that begins later finds the new plan.
    _replaced.push_back({_blocks, std::move(old)});
}

void MixPlanPlayer::freeUnused()
{
    const uint64_t blocks = _blocks;
    // A plan replaced at count 7 may still be read by the block that raises the count to 8, so it
    // goes once the count is above 7. The counts never fall along the list, so the first plan in
    // use ends the search.
    const auto inUse = [blocks](const Replaced& replaced) { return replaced.block >= blocks; };
    _replaced.erase(_replaced.begin(), std::find_if(_replaced.begin(), _replaced.end(), inUse));
}

void MixPlanPlayer::clear()
{
    // An empty plan takes its place, because mix reads through the pointer without a check for
    // null.
    delete _plan.exchange(new MixPlan);
    _replaced.clear();
}

void MixPlanPlayer::mix(float* into, int frames)
{
    while (frames > 0) {
        const int count = std::min(frames, Block::mostFrames);
        float left[Block::mostFrames] = {}, right[Block::mostFrames] = {};
        float* const sides[2] = {left, right};
        for (const MixPlan::Part& part : _plan.load()->parts)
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
