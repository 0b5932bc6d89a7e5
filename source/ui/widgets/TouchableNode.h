#pragma once

#include "platform/engine/scene/Layer.h"
#include "ui/widgets/TouchCallbacks.h"

namespace zu {

/// An invisible area that reports a touch that begins in it, and the end of that touch anywhere.
///
/// Only one of them holds a touch at a time. When any of them enters the scene, a held touch ends without a report.
class TouchableNode : public pelio2d::Layer, public ExclusiveTouchCallbacks<TouchableNode> {
public:
    static TouchableNode* create(SenderCallback begin, SenderCallback end);

    /// The scaled content size around the position, in the parent's space, whatever the anchor is.
    pelio2d::Rect rect() const;
    /// Adds a red veil of the content size, for debugging. False takes nothing away.
    void showArea(bool show);

    void onEnter() override;
    void onExit() override;
    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event&) override { return beginTouch(touch); }
    void onTouchEnded(pelio2d::Touch&, pelio2d::Event&) override { endTouch(); }
    void onTouchCancelled(pelio2d::Touch&, pelio2d::Event&) override { touchDisabled = nullptr; }

private:
    TouchableNode(SenderCallback begin, SenderCallback end) : ExclusiveTouchCallbacks(std::move(begin), std::move(end))
    {
    }
};

} // namespace zu
