#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/Node.h"

namespace pelio2d {

enum class TouchMode { AllAtOnce, OneByOne };

/// A node as large as the window, which can take touches. It ignores its anchor until that is switched on.
class Layer : public Node {
public:
    static Layer* create();
    Layer();
    bool init() override;

    /// Switched on, the layer listens while it is entered, at its place in the scene. Off at first.
    virtual void setTouchEnabled(bool on);
    bool isTouchEnabled() const { return touchListener; }
    virtual void setTouchMode(TouchMode mode);
    /// One by one only. On at first.
    virtual void setSwallowsTouches(bool on);

    virtual bool onTouchBegan(Touch& touch, Event& event) { return false; }
    virtual void onTouchMoved(Touch& touch, Event& event) {}
    virtual void onTouchEnded(Touch& touch, Event& event) {}
    virtual void onTouchCancelled(Touch& touch, Event& event) {}
    /// See `TouchListener::wheel`. One by one only.
    virtual bool onWheel(const Touch& place, int lines) { return false; }

    virtual void onTouchesBegan(const Touches& touches, Event& event) {}
    virtual void onTouchesMoved(const Touches& touches, Event& event) {}
    virtual void onTouchesEnded(const Touches& touches, Event& event) {}
    virtual void onTouchesCancelled(const Touches& touches, Event& event) {}

protected:
    /// The listener that is added, or null. A derived class may put its own here; it is removed with the layer's.
    Ref<Listener> touchListener;

private:
    Ref<Listener> makeListener();

    TouchMode mode = TouchMode::AllAtOnce;
    bool swallowing = true;
};

} // namespace pelio2d
