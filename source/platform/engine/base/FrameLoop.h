#pragma once

namespace pelio2d {

/// How a host drives the frames. The `Director` implements it.
class FrameLoop {
public:
    virtual ~FrameLoop() = default;

    virtual void runFrame() = 0;
    virtual void setAnimationInterval(double seconds) = 0;
    virtual void startLoop() = 0;
    virtual void stopLoop() = 0;
};

} // namespace pelio2d
