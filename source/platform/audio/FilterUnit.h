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
    /// For how many samples it may be silent and then be heard again.
    virtual int memory() const { return 0; }
};

/// Inaudible, but keeps what fades away in a filter out of the range in which processors calculate slowly.
constexpr float hush = 1e-18f;

} // namespace audio
