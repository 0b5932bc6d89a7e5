#pragma once

#include "platform/engine/input/Listener.h"

#include <map>
#include <string>
#include <vector>

namespace pelio2d {

enum class TouchPhase { Began, Moved, Ended, Cancelled };

/// Brings touches, keys and notices from the host to the listeners.
///
/// Fixed listeners with a negative priority come first, then those of nodes, topmost drawn first, then the
/// fixed ones with a positive priority. The place of a node is that of the last drawn frame, so nodes that a
/// document draws count too; a node that this frame left out takes its place in the tree.
class EventDispatcher {
public:
    /// What a host reports: its own number of the finger, and frame pixels with y down.
    struct Finger {
        int id;
        float x, y;
    };

    /// Removed when the node dies. Sleeps with the node.
    void add(Listener* listener, Node* node);
    /// Lowest first, equal ones in order of registration.
    void add(Listener* listener, int priority);
    void setPriority(Listener* listener, int priority);
    /// Also from inside a handler: the listener hears nothing more of its touch.
    void remove(Listener* listener);

    /// Everybody else who has claimed the touch hears it as cancelled, and then nothing more of it.
    void takeOver(const Touch& touch, const Listener* listener);

    /// Everybody hears the touches that are held as cancelled, and then nothing more of them.
    void cancelTouches();
    /// For what comes to cover the screen: nothing below it stays pressed, and no text below it is edited.
    void endInput();

    /// For the whole application. Keys go on. Switching off cancels the touches that are held.
    void setTouchesEnabled(bool on);
    bool areTouchesEnabled() const { return touchesEnabled; }

    void touches(TouchPhase phase, const std::vector<Finger>& fingers);
    /// In frame pixels, y down. Goes to the listeners of touches, in their order.
    void wheel(float x, float y, int lines);
    /// Not heard by listeners while a text is edited, except the back key.
    void key(int code, bool pressed);
    void send(const std::string& notice);

    /// From the director: the visits of the last drawn frame, the first one excluded.
    void frameDrawn(uint64_t firstVisit, uint64_t lastVisit);

private:
    friend class Node;
    class Places;

    struct Held {
        Ref<Touch> touch;
        std::vector<Ref<TouchListener>> claimers;
        bool swallowed = false;
    };

    void join(Listener& listener, Node* node, int priority);
    void removeOf(const Node& node);
    template <class Kind>
    std::vector<Ref<Kind>> inOrder() const;
    static bool hears(const Listener& listener);
    /// The listener and its node live until the call returns.
    template <class Function, class... Arguments>
    static void call(const Listener& listener, Function function, Arguments&&... arguments);

    int freeNumber() const;
    Ref<Touch> land(const Finger& finger);
    Ref<Touch> follow(const Finger& finger, TouchPhase phase);
    /// Null for a touch that has ended or was cancelled.
    Held* findHeld(const Touch& touch);
    void tellClaimers(const Held& held, TouchPhase phase);
    void tellAll(const Touches& touches, TouchPhase phase);

    std::vector<Ref<Listener>> listeners;
    std::map<int, Held> held;
    uint64_t firstDrawn = 0, lastDrawn = 0;
    bool touchesEnabled = true;
};

} // namespace pelio2d
