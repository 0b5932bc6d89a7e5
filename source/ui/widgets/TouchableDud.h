#pragma once

#include "animation/Player.h"
#include "platform/engine/input/Listener.h"
#include "ui/widgets/TouchCallbacks.h"

/// An animation that reports a touch that begins on it, and the end of that touch anywhere. It plays nothing by itself.
///
/// Only one of them holds a touch at a time. When any of them enters the scene, a held touch ends without a report.
class TouchableDud : public DUD::Player, public zu::ExclusiveTouchCallbacks<TouchableDud> {
public:
    /// The name is that of the file without ".dud". Null when it is missing or damaged.
    static TouchableDud* create(const std::string& name, zu::SenderCallback begin, zu::SenderCallback end, float scale);

    const std::string& getAnimationName() const { return animationName; }
    /// The scaled content size, standing on the position with the middle of its lower edge. In the parent's space.
    pelio2d::Rect rect() const;

    void onEnter() override;
    void onExit() override;
    bool touchBegan(pelio2d::Touch& touch, pelio2d::Event&) { return beginTouch(touch); }
    void touchMoved(pelio2d::Touch&, pelio2d::Event&) {}
    void touchEnded(pelio2d::Touch&, pelio2d::Event&) { endTouch(); }
    void touchCancelled(pelio2d::Touch&, pelio2d::Event&) { touchDisabled = nullptr; }

private:
    TouchableDud(std::string name, zu::SenderCallback begin, zu::SenderCallback end)
        : ExclusiveTouchCallbacks(std::move(begin), std::move(end)), animationName(std::move(name))
    {
    }

    std::string animationName;
    pelio2d::Ref<pelio2d::TouchListener> listener;
};
