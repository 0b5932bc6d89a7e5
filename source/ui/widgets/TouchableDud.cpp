/*
 * Ties an animation to the touch system for as long as it is in the scene. Each entrance makes a
 * new listener and each exit drops it; the listener's closures pass touches to the base class,
 * which keeps the holder in a static shared by all nodes of this class.
 */
#include "ui/widgets/TouchableDud.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"

using namespace pelio2d;

TouchableDud* TouchableDud::create(const std::string& name, zu::SenderCallback begin, zu::SenderCallback end,
                                   float scale)
{
    auto* animation = pooled(new TouchableDud(name, std::move(begin), std::move(end)));
    return animation->init(name + ".dud", scale) ? animation : nullptr;
}

Rect TouchableDud::rect() const
{
    const Size size(getContentSize().width * getScaleX(), getContentSize().height * getScaleY());
    // Content of 200 by 100 at scale 0.5, placed at (300, 40), covers x 250 to 350 and y 40 to 90.
    return {getPosition() - Vec2(size.width / 2, 0), size};
}

void TouchableDud::onEnter()
{
    Player::onEnter();
    touchDisabled = nullptr;
    listener = TouchListener::create();
    listener->began = [this](Touch& touch, Event& event) { return touchBegan(touch, event); };
    listener->moved = [this](Touch& touch, Event& event) { touchMoved(touch, event); };
    listener->ended = [this](Touch& touch, Event& event) { touchEnded(touch, event); };
    listener->cancelled = [this](Touch& touch, Event& event) { touchCancelled(touch, event); };
    Director::shared().events().add(listener, this);
}

void TouchableDud::onExit()
{
    Player::onExit();
    Director::shared().events().remove(listener);
    listener = nullptr;
    // Otherwise the static would go on naming this node and block the others.
    releaseTouch();
}
