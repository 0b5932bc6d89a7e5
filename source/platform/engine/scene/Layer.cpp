/*
 * Gives a node the window's size and turns touches into virtual calls. The listener is itself the
 * switch: touches are on while `touchListener` is set. Its kind follows the mode, so a new mode
 * needs a new listener, whereas swallowing is changed in place.
 */
#include "platform/engine/scene/Layer.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"

namespace pelio2d {

Layer* Layer::create()
{
    auto* layer = pooled(new Layer);
    return layer->init() ? layer : nullptr;
}

Layer::Layer()
{
    setIgnoresAnchor(true);
}

bool Layer::init()
{
    setContentSize(Director::shared().windowSize());
    return true;
}

void Layer::setTouchEnabled(bool on)
{
    if (on == isTouchEnabled())
        return;
    EventDispatcher& events = Director::shared().events();
    if (on) {
        touchListener = makeListener();
        events.add(touchListener, this);
    } else {
        // The dispatcher has to be told which listener goes, so the reference is dropped
        // afterwards.
        events.remove(touchListener);
        touchListener = nullptr;
    }
}

void Layer::setTouchMode(TouchMode value)
{
    if (value == mode)
        return;
    mode = value;
    if (isTouchEnabled()) {
        // Off and on again, because `makeListener` picks the kind of listener by the mode.
        setTouchEnabled(false);
        setTouchEnabled(true);
    }
}

void Layer::setSwallowsTouches(bool on)
{
    swallowing = on;
    // Null while touches are off or come all at once; the stored value then reaches the next
    // one-by-one listener through `makeListener`.
    if (auto* listener = dynamic_cast<TouchListener*>(touchListener.get()))
        listener->setSwallows(on);
}

Ref<Listener> Layer::makeListener()
{
    if (mode == TouchMode::AllAtOnce) {
        const Ref<MultiTouchListener> listener = MultiTouchListener::create();
        // Captures a plain pointer: the layer holds the listener, so a counted reference back
        // would keep both alive.
        listener->began = [this](const Touches& touches, Event& event) { onTouchesBegan(touches, event); };
        listener->moved = [this](const Touches& touches, Event& event) { onTouchesMoved(touches, event); };
        listener->ended = [this](const Touches& touches, Event& event) { onTouchesEnded(touches, event); };
        listener->cancelled = [this](const Touches& touches, Event& event) { onTouchesCancelled(touches, event); };
        return listener;
    }
    const Ref<TouchListener> listener = TouchListener::create();
    listener->setSwallows(swallowing);
    listener->began = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    listener->moved = [this](Touch& touch, Event& event) { onTouchMoved(touch, event); };
    listener->ended = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    listener->cancelled = [this](Touch& touch, Event& event) { onTouchCancelled(touch, event); };
    listener->wheel = [this](const Touch& place, int lines) { return onWheel(place, lines); };
    return listener;
}

} // namespace pelio2d
