#pragma once

#include "platform/engine/base/Ref.h"
#include "platform/engine/input/Event.h"
#include "platform/engine/input/Touch.h"

#include <functional>
#include <string>
#include <vector>

namespace pelio2d {

class Node;

/// Someone who wants to hear of touches, keys or notices, once it was added to the `EventDispatcher`.
/// The slots are set by their owner; an empty one is skipped.
class Listener : public Object {
public:
    void setEnabled(bool on) { enabled = on; }
    bool isEnabled() const { return enabled; }

protected:
    Listener() = default;

private:
    friend class EventDispatcher;

    bool enabled = true;
    bool added = false;
    Node* node = nullptr;
    int priority = 0;
};

/// Hears fingers one by one. Whoever claims one in `began` hears the rest of it, wherever it goes. Several may
/// claim it, until one swallows it.
class TouchListener : public Listener {
public:
    static TouchListener* create() { return pooled(new TouchListener); }

    std::function<bool(Touch&, Event&)> began;
    std::function<void(Touch&, Event&)> moved, ended, cancelled;
    /// The mouse wheel was turned over this place, by so many lines towards the end of the text. Whoever covers the
    /// place answers true, and later listeners do not hear of it.
    std::function<bool(const Touch& place, int lines)> wheel;

    /// Later listeners do not see what this one claims. Off at first; may change at any time.
    void setSwallows(bool on) { swallowing = on; }
    bool swallows() const { return swallowing; }

private:
    bool swallowing = false;
};

using Touches = std::vector<Ref<Touch>>;

/// Hears all fingers of an event at once, without those that a `TouchListener` swallowed.
class MultiTouchListener : public Listener {
public:
    static MultiTouchListener* create() { return pooled(new MultiTouchListener); }

    std::function<void(const Touches&, Event&)> began, moved, ended, cancelled;
};

/// Codes stand in KeyCode.h.
class KeyListener : public Listener {
public:
    static KeyListener* create() { return pooled(new KeyListener); }

    std::function<void(int code, Event&)> pressed, released;
};

class NoticeListener : public Listener {
public:
    static NoticeListener* create(const std::string& notice, std::function<void()> function)
    {
        return pooled(new NoticeListener(notice, std::move(function)));
    }

    const std::string notice;
    const std::function<void()> function;

private:
    NoticeListener(std::string notice, std::function<void()> function)
        : notice(std::move(notice)), function(std::move(function))
    {
    }
};

} // namespace pelio2d
