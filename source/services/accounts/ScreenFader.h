#pragma once

#include "core/KeyDelegate.h"
#include "platform/engine/scene/ColourLayer.h"
#include "ui/widgets/BackKeyController.h"

namespace zu {

/// Dims the screen behind the expanded chooser, swallows touches and keys, and calls back on a touch or the back key.
/// Its parent stands in the centre of the screen.
class ScreenFader : public pelio2d::ColourLayer, public BackKeyDelegate, public KeyDelegate {
public:
    static ScreenFader* create(std::function<void()> callback);
    using ColourLayer::init;
    bool init(std::function<void()> callback);

    void onEnter() override;
    void onExit() override;
    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event) override;
    bool onWheel(const pelio2d::Touch&, int) override { return true; }
    bool backPressed() override;
    bool keyPressed(int) override { return true; }

private:
    std::function<void()> fadeCallback;
};

} // namespace zu
