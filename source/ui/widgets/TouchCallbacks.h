#pragma once

#include "platform/engine/input/Touch.h"
#include "ui/widgets/Theme.h"

namespace zu {

/// A second base for a node that reports the beginning and the end of a touch. Either callback may be empty, and may
/// remove the sender.
class TouchCallbacks {
public:
    void callCloseCallbackBegin(pelio2d::Object* sender) { callBack(beginCallback, sender); }
    void callCloseCallbackEnd(pelio2d::Object* sender) { callBack(endCallback, sender); }

protected:
    TouchCallbacks() = default;
    TouchCallbacks(SenderCallback begin, SenderCallback end)
        : beginCallback(std::move(begin)), endCallback(std::move(end))
    {
    }
    ~TouchCallbacks() = default;

    /// Whether the touch lies in a rectangle of the space of the node's parent.
    static bool hits(const pelio2d::Touch& touch, const pelio2d::Node& node, const pelio2d::Rect& rect)
    {
        return node.getParent() && rect.containsPoint(node.getParent()->toNode(touch.location()));
    }

private:
    SenderCallback beginCallback, endCallback;
};

/// The same for a class of which only one node in the program holds a touch at a time. `Widget` has a `rect`.
template <class Widget>
class ExclusiveTouchCallbacks : public TouchCallbacks {
public:
    bool containsTouchLocation(const pelio2d::Touch& touch) const
    {
        const auto& widget = static_cast<const Widget&>(*this);
        return hits(touch, widget, widget.rect());
    }

    /// The node that holds a touch, or null.
    inline static Widget* touchDisabled = nullptr;

protected:
    using TouchCallbacks::TouchCallbacks;

    bool beginTouch(const pelio2d::Touch& touch)
    {
        if (touchDisabled || !containsTouchLocation(touch))
            return false;
        // Before the callback, which may make the node leave the scene and so free the hold.
        touchDisabled = self();
        callCloseCallbackBegin(self());
        return true;
    }
    void endTouch()
    {
        if (releaseTouch())
            callCloseCallbackEnd(self());
    }
    /// Whether this node held the touch.
    bool releaseTouch()
    {
        if (touchDisabled != self())
            return false;
        touchDisabled = nullptr;
        return true;
    }

private:
    Widget* self() { return static_cast<Widget*>(this); }
};

} // namespace zu
