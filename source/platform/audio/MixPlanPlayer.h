#pragma once

#include "platform/audio/Voice.h"

#include <memory>
#include <vector>

namespace audio {

class Recording;

/// The sounds to mix from now on, with their filters. A plan never changes: for a change, make another.
struct MixPlan {
    struct Part {
        std::shared_ptr<Voice> voice;
        std::shared_ptr<Source> source;
        /// In the order in which they work.
        std::vector<std::shared_ptr<FilterUnit>> filters;
    };
    std::vector<Part> parts;
};

/// Hands each new plan from the GL thread to the mixing thread, which mixes by the newest one.
///
/// It takes no lock and no memory. A plan that was replaced may still be in use, but only until the block ends in
/// which it was replaced; then the GL thread frees it, and with it every sound that nobody else holds.
class MixPlanPlayer {
public:
    MixPlanPlayer();
    ~MixPlanPlayer();

    // --- GL thread

    void play(std::unique_ptr<const MixPlan> plan);
    void freeUnused();
    /// When no thread mixes any more.
    void clear();

    // --- Mixing thread

    /// Fills interleaved stereo frames.
    void mix(float* into, int frames);

private:
    struct Replaced {
        uint64_t block;
        std::unique_ptr<const MixPlan> plan;
    };

    std::atomic<const MixPlan*> _plan;
    /// Counts the blocks that are complete.
    std::atomic<uint64_t> _blocks{0};
    std::vector<Replaced> _replaced;
};

} // namespace audio
