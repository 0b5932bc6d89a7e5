#pragma once

#include "platform/audio/FilterUnit.h"
#include "platform/audio/Source.h"

#include <array>

namespace audio {

/// One channel as the mixing thread plays it. The GL thread sets the atomic values.
class Voice {
public:
    std::atomic<float> volume{1}, pan{0};
    /// Frames of the file for each sample.
    std::atomic<double> speed{1};
    std::atomic<bool> paused{false}, stopped{false};

    enum class Life {
        Sounding,
        /// The file has ended, but its filters are still to be heard.
        Ringing,
        Over
    };
    Life life() const { return _life; }
    /// When no mixing thread is left to do it.
    void end() { _life = Life::Over; }

    /// Adds the next samples to the two sides. Filters are in the order in which they work.
    void mix(Source& source, const std::vector<std::shared_ptr<FilterUnit>>& filters, float* const sides[2],
             int frames);

private:
    static constexpr int windowFrames = 1024;

    int interpolate(Source& source, const Block& block);
    void fetch(Source& source, int wanted);
    void listenForEnd(const std::vector<std::shared_ptr<FilterUnit>>& filters, const Block& block);

    std::atomic<Life> _life{Life::Sounding};
    /// What is left of the source, from the frame before the present place on.
    std::array<float, (windowFrames + 4) * 2> _window{};
    int _held = 1;
    double _at = 1;
    /// Whose end is in the window.
    const Source* _closed = nullptr;

    /// Of both sides. They glide from block to block, or every change would click.
    float _gains[2] = {0, 0};
    bool _heard = false;
    int64_t _quiet = 0, _rung = 0;
};

} // namespace audio
