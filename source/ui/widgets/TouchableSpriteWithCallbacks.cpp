/*
 * Feeds touches on a sprite to its two callbacks through a listener that exists from entrance to
 * exit. Unlike the exclusive widgets, these sprites share no holder, so several can each have a
 * touch at the same time. The handlers are virtual and are reached through closures, so a subclass
 * can override them without registering anything itself.
 */
#include "ui/widgets/TouchableSpriteWithCallbacks.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"

namespace zu {

using namespace pelio2d;

TouchableSpriteWithCallbacks* TouchableSpriteWithCallbacks::create(const std::string& file, SenderCallback begin,
                                                                   SenderCallback end)
{
    auto* sprite = pooled(new TouchableSpriteWithCallbacks(std::move(begin), std::move(end)));
    return sprite->initWithFile(file) ? sprite : nullptr;
}

TouchableSpriteWithCallbacks* TouchableSpriteWithCallbacks::createWithSpriteFrameName(const std::string& name)
{
    auto* sprite = pooled(new TouchableSpriteWithCallbacks);
    return sprite->initWithSpriteFrameName(name) ? sprite : nullptr;
}

TouchableSpriteWithCallbacks* TouchableSpriteWithCallbacks::create()
{
    auto* sprite = pooled(new TouchableSpriteWithCallbacks);
    return sprite->init() ? sprite : nullptr;
}

void TouchableSpriteWithCallbacks::onEnter()
{
    Sprite::onEnter();
    listener = TouchListener::create();
    listener->began = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    // Otherwise whoever counts the time of a press would go on counting after a phone call.
    listener->ended = listener->cancelled = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    // Registered with the node rather than a number; `setTouchPriority` swaps this for a fixed
    // priority.
    pelio2d::Director::shared().events().add(listener, this);
}

void TouchableSpriteWithCallbacks::onExit()
{
    Sprite::onExit();
    pelio2d::Director::shared().events().remove(listener);
    listener = nullptr;
}

void TouchableSpriteWithCallbacks::setTouchPriority(int priority, bool swallow)
{
    // There is no listener outside the scene, so the request is dropped, not remembered. It has to
    // be repeated after each entrance, which makes a fresh listener.
    if (!listener)
        return;
    EventDispatcher& events = pelio2d::Director::shared().events();
    // The listener is taken out before it changes, then added again under the number instead of
    // the node.
    events.remove(listener);
    listener->setSwallows(swallow);
    events.add(listener, priority);
}

Rect TouchableSpriteWithCallbacks::rect() const
{
    // At (100, 100) with content of 80 by 40, the lower left corner is (60, 80).
    return {getPosition() - middleOf(*this), getContentSize()};
}

bool TouchableSpriteWithCallbacks::containsTouchLocation(const Touch& touch) const
{
    return hits(touch, *this, rect());
}

bool TouchableSpriteWithCallbacks::onTouchBegan(Touch& touch, Event&)
{
    if (!containsTouchLocation(touch))
        return false;
    callCloseCallbackBegin(this);
    return true;
}

void TouchableSpriteWithCallbacks::onTouchEnded(Touch&, Event&)
{
    callCloseCallbackEnd(this);
}

} // namespace zu
