#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/widgets/TouchCallbacks.h"

namespace zu {

/// A sprite that reports when a touch begins on it, and when that touch ends anywhere or is cancelled.
class TouchableSpriteWithCallbacks : public pelio2d::Sprite, public TouchCallbacks {
public:
    /// Null without the picture.
    static TouchableSpriteWithCallbacks* create(const std::string& file, SenderCallback begin, SenderCallback end);
    static TouchableSpriteWithCallbacks* createWithSpriteFrameName(const std::string& name);
    static TouchableSpriteWithCallbacks* create();

    /// A fixed priority, until the sprite leaves the scene. Only while it is in the running scene.
    void setTouchPriority(int priority, bool swallow);
    /// The content size around the position, in the parent's space, whatever the scale, rotation and anchor are.
    pelio2d::Rect rect() const;
    bool containsTouchLocation(const pelio2d::Touch& touch) const;

    void onEnter() override;
    void onExit() override;
    virtual bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void onTouchEnded(pelio2d::Touch& touch, pelio2d::Event& event);

private:
    explicit TouchableSpriteWithCallbacks(SenderCallback begin = {}, SenderCallback end = {})
        : TouchCallbacks(std::move(begin), std::move(end))
    {
    }

    pelio2d::Ref<pelio2d::TouchListener> listener;
};

} // namespace zu
