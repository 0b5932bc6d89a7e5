#pragma once

namespace tessel::python {

/// A part of every script object that holds something of the engines: a node, an element, a context, an event.
class HeldObject {
public:
    HeldObject() { ++alive; }
    HeldObject(const HeldObject&) : HeldObject() {}
    HeldObject& operator=(const HeldObject&) = default;
    ~HeldObject() { --alive; }

    static int count() { return alive; }

private:
    inline static int alive = 0;
};

} // namespace tessel::python
