#pragma once

namespace audio {

/// The sound of one channel during one block.
struct Block {
    static constexpr int mostFrames = 512;

    /// One buffer of samples for each side; the second is null in a mono sound.
    float* planes[2];
    int frames;
};

/// The working part of a filter in one channel. It is made where there is time, and works on the mixing thread, where
/// it allocates nothing.
class FilterUnit {
public:
    virtual ~FilterUnit() = default;
    virtual void process(const Block& block) = 0;
    /// The length of its tail: for how many samples it may be silent and then be heard again.
    virtual int memory() const { return 0; }
};

/// An inaudible offset. Without it, what fades away in a filter becomes denormal numbers, with which processors
/// calculate slowly.
constexpr float antiDenormal = 1e-18f;

} // namespace audio
