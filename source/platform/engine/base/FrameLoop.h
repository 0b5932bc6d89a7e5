#pragma once

namespace pelio2d {

/// What a host may ask of whoever runs the frames.
class FrameLoop {
public:
    virtual ~FrameLoop() = default;

    virtual void runFrame() = 0;
    virtual void setAnimationInterval(double seconds) = 0;
    virtual void startLoop() = 0;
    virtual void stopLoop() = 0;
};

} // namespace pelio2d
