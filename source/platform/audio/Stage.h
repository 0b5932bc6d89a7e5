#pragma once

#include "platform/audio/Voice.h"

#include <memory>
#include <vector>

namespace audio {

class Recording;

/// What is to be heard from now on. It never changes; whoever wants a change writes another.
struct Score {
    struct Part {
        std::shared_ptr<Voice> voice;
        std::shared_ptr<Source> source;
        /// In the order in which they work.
        std::vector<std::shared_ptr<FilterUnit>> filters;
    };
    std::vector<Part> parts;
};

/// Where the mixing thread plays the newest score.
///
/// It takes no lock and no memory. A score that was replaced may still be in use, but only until the block ends in
/// which it was replaced; then the GL thread frees it, and with it every sound that nobody else holds.
class Stage {
public:
    Stage();
    ~Stage();

    // --- GL thread

    void play(std::unique_ptr<const Score> score);
    void freeUnused();
    /// When no thread mixes any more.
    void clear();

    // --- Mixing thread

    /// Fills interleaved stereo frames.
    void mix(float* into, int frames);

private:
    struct Replaced {
        uint64_t block;
        std::unique_ptr<const Score> score;
    };

    std::atomic<const Score*> _score;
    /// Counts the blocks that are complete.
    std::atomic<uint64_t> _blocks{0};
    std::vector<Replaced> _replaced;
};

} // namespace audio
