#pragma once

#include "platform/engine/base/FrameLoop.h"
#include "platform/engine/input/TextReceiver.h"

namespace pelio2d {
class Scene;
class View;
} // namespace pelio2d

namespace zu {

/// The framework's own handle on the engine's director, to which it forwards every call.
class Director : public pelio2d::FrameLoop, public pelio2d::TextReceiver {
public:
    void runWithSplashScene(pelio2d::Scene* scene);
    /// A white screen at once, before the first frame.
    void drawSplashScreen();

    void runFrame() override;
    void setAnimationInterval(double seconds) override;
    void startLoop() override;
    void stopLoop() override;

private:
    pelio2d::View* view = nullptr;
};

} // namespace zu
