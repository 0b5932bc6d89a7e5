/*
 * Input is offered to a sorted snapshot of the listeners, one at a time. A landing finger creates
 * a touch in `held`, and the listeners that claim it hear its further phases; a touch that nobody
 * swallowed also goes to the multi-touch listeners, together with the other fingers of the report.
 * Handlers may remove listeners or cancel touches while they run, so ended touches leave `held`
 * before their claimers are told, and the loops check the state again before each call. Nodes are
 * sorted by their visit numbers, so `frameDrawn` has to follow each drawn frame.
 */
#include "platform/engine/input/EventDispatcher.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/scene/Node.h"

#include <algorithm>
#include <unordered_map>

namespace pelio2d {

/// Where nodes were drawn in the last frame.
///
/// A node that was left out comes right after what was drawn before it in the order of its tree, and several of
/// them follow each other. So the walk through a tree is needed only for those.
class EventDispatcher::Places {
public:
    using Place = std::pair<uint64_t, uint64_t>;

    Places(uint64_t first, uint64_t last) : first(first), last(last) {}

    Place of(Node& node)
    {
        // A drawn node gets its visit and 0, one left out gets the visit before it and a running
        // number. Two nodes left out after visit 7 get {7, 1} and {7, 2}, which sort between {7,
        // 0} and {8, 0}.
        if (wasDrawn(node))
            return {node.drawn, 0};
        const auto known = leftOut.find(&node);
        if (known != leftOut.end())
            return known->second;

        Node* root = &node;
        while (root->parent)
            root = root->parent;
        // A root with a host starts from the host's visit instead of 0, so its left-out nodes sort
        // above the host and not below everything drawn.
        Node* host = root->host();
        uint64_t before = host ? of(*host).first : 0;
        walk(*root, before);
        // One walk records the left-out listening nodes of the whole tree, so the next of them is
        // found in the map. It skips nodes without `listening`, which `add` sets.
        return leftOut[&node];
    }

private:
    bool wasDrawn(const Node& node) const { return node.drawn > first && node.drawn <= last; }

    void walk(Node& node, uint64_t& before)
    {
        const auto& children = node.getChildren();
        auto child = children.begin();
        // Relies on children sorted by z: negative ones come before their parent, the others after
        // it.
        for (; child != children.end() && (*child)->getZ() < 0; ++child)
            walk(**child, before);
        if (wasDrawn(node))
            before = std::max(node.drawn, std::min(node.drawnUntil, last));
        else if (node.listening)
            leftOut[&node] = {before, ++count};
        for (; child != children.end(); ++child)
            walk(**child, before);
    }

    uint64_t first, last;
    uint64_t count = 0;
    std::unordered_map<const Node*, Place> leftOut;
};

void EventDispatcher::add(Listener* listener, Node* node)
{
    if (!PELIO_CHECK(listener && node))
        return;
    node->listening = true;
    join(*listener, node, 0);
}

void EventDispatcher::add(Listener* listener, int priority)
{
    if (PELIO_CHECK(listener != nullptr))
        join(*listener, nullptr, priority);
}

void EventDispatcher::setPriority(Listener* listener, int priority)
{
    // Without its node the listener is sorted among the fixed ones and no longer sleeps with the
    // node.
    listener->node = nullptr;
    listener->priority = priority;
}

void EventDispatcher::join(Listener& listener, Node* node, int priority)
{
    // Adding a listener again moves it to the end of the list and drops its claims on held
    // touches, and the list stays free of duplicates.
    remove(&listener);
    listener.added = true;
    listener.node = node;
    listener.priority = priority;
    listeners.push_back(&listener);
}

void EventDispatcher::remove(Listener* listener)
{
    if (!listener || !listener->added)
        return;
    // The list may hold the last reference, and the listener is still needed for the comparison
    // with the claimers below.
    const Ref<Listener> alive(listener);
    listener->added = false;
    listener->node = nullptr;
    listeners.erase(std::find(listeners.begin(), listeners.end(), listener));
    for (auto& [finger, touch] : held) {
        auto& claimers = touch.claimers;
        claimers.erase(std::remove(claimers.begin(), claimers.end(), listener), claimers.end());
    }
}

EventDispatcher::Held* EventDispatcher::findHeld(const Touch& touch)
{
    const auto entry =
        std::find_if(held.begin(), held.end(), [&](const auto& finger) { return finger.second.touch.get() == &touch; });
    return entry == held.end() ? nullptr : &entry->second;
}

void EventDispatcher::takeOver(const Touch& touch, const Listener* listener)
{
    Held* entry = findHeld(touch);
    if (!entry)
        return;
    auto& claimers = entry->claimers;
    // The listener's own claim moves to the front and stays. The others are copied out and erased
    // before they are told, so their handlers already find the final state. If the listener has no
    // claim, every claimer is cancelled.
    const auto others =
        std::stable_partition(claimers.begin(), claimers.end(), [&](const auto& one) { return one.get() == listener; });
    const Held cancelled{entry->touch, {others, claimers.end()}};
    claimers.erase(others, claimers.end());
    tellClaimers(cancelled, TouchPhase::Cancelled);
}

void EventDispatcher::removeOf(const Node& node)
{
    // `remove` erases from the list, so the loop runs over a copy.
    const auto all = listeners;
    for (const auto& listener : all)
        if (listener->node == &node)
            remove(listener);
}

void EventDispatcher::frameDrawn(uint64_t firstVisit, uint64_t lastVisit)
{
    // Until the first frame both are 0, so no node counts as drawn and the trees alone give the
    // order.
    firstDrawn = firstVisit;
    lastDrawn = lastVisit;
}

template <class Kind>
std::vector<Ref<Kind>> EventDispatcher::inOrder() const
{
    struct Entry {
        Ref<Kind> listener;
        int section;
        int64_t priority;
        Places::Place place;
    };
    Places places(firstDrawn, lastDrawn);
    std::vector<Entry> entries;
    for (const auto& listener : listeners)
        if (auto* kind = dynamic_cast<Kind*>(listener.get())) {
            if (Node* node = listener->node)
                entries.push_back({kind, 0, 0, places.of(*node)});
            else
                entries.push_back({kind, listener->priority < 0 ? -1 : 1, listener->priority, {}});
        }

    // Listeners stand in the order of their registration, which a stable sort keeps among equals.
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) {
        if (a.section != b.section)
            return a.section < b.section;
        return a.section == 0 ? a.place > b.place : a.priority < b.priority;
    });
    std::vector<Ref<Kind>> result;
    for (const Entry& entry : entries)
        result.push_back(entry.listener);
    return result;
}

bool EventDispatcher::hears(const Listener& listener)
{
    // Asked right before a call, because a snapshot may still contain listeners that an earlier
    // handler has removed or whose node it has put to sleep.
    return listener.added && (!listener.node || (listener.node->isRunning() && listener.node->isAwake()));
}

// The function comes by value: a handler may replace the one that it runs in.
template <class Function, class... Arguments>
void EventDispatcher::call(const Listener& listener, Function function, Arguments&&... arguments)
{
    const Ref<const Listener> alive(&listener);
    const Ref<Node> nodeAlive(listener.node);
    if (function)
        guarded("A listener", [&] { function(arguments...); });
}

void EventDispatcher::setTouchesEnabled(bool on)
{
    touchesEnabled = on;
    if (!on)
        cancelTouches();
}

void EventDispatcher::cancelTouches()
{
    Touches heardByAll;
    // Emptied first, so that a handler that cancels again finds nothing to cancel twice.
    const auto cancelled = std::exchange(held, {});
    for (const auto& [finger, touch] : cancelled) {
        tellClaimers(touch, TouchPhase::Cancelled);
        if (!touch.swallowed)
            heardByAll.push_back(touch.touch);
    }
    tellAll(heardByAll, TouchPhase::Cancelled);
}

void EventDispatcher::endInput()
{
    cancelTouches();
    Keyboard::endEditing();
}

void EventDispatcher::touches(TouchPhase phase, const std::vector<Finger>& fingers)
{
    Touches heardByAll;
    for (const Finger& finger : fingers)
        if (const Ref<Touch> touch = phase == TouchPhase::Began ? land(finger) : follow(finger, phase))
            heardByAll.push_back(touch);
    tellAll(heardByAll, phase);
}

static Vec2 viewLocation(const EventDispatcher::Finger& finger)
{
    const View* view = Director::shared().view();
    return view ? view->toViewLocation({finger.x, finger.y}) : Vec2(finger.x, finger.y);
}

int EventDispatcher::freeNumber() const
{
    int number = 0;
    // The lowest number that no held touch uses: with 0 and 2 held, it is 1.
    while (std::any_of(held.begin(), held.end(), [&](const auto& entry) { return entry.second.touch->id() == number; }))
        ++number;
    return number;
}

// Answers the touch when it is left for those who hear all fingers at once.
Ref<Touch> EventDispatcher::land(const Finger& finger)
{
    // The host may have lost the end of an earlier touch.
    if (const Ref<Touch> lost = follow(finger, TouchPhase::Cancelled))
        tellAll({lost}, TouchPhase::Cancelled);
    if (!touchesEnabled)
        return nullptr;

    // The touch is made before `held` gets its entry, since `freeNumber` reads the touch of the
    // entries and would meet a null one.
    const auto touch = Ref<Touch>::adopt(new Touch(freeNumber(), viewLocation(finger)));
    held[finger.id].touch = touch;
    Event event;
    for (const auto& listener : inOrder<TouchListener>()) {
        if (!listener->isEnabled() || !listener->began || !hears(*listener))
            continue;
        bool claimed = false;
        // `call` drops results, so the slot's answer comes out through `claimed`.
        const std::function<void()> began = [&, slot = listener->began] { claimed = slot(*touch, event); };
        call(*listener, began);

        // The handler may have ended all touches.
        const auto entry = held.find(finger.id);
        if (entry == held.end() || entry->second.touch != touch) {
            // The claim was not yet on record when the touches were cancelled, so this listener
            // has to be told here.
            if (claimed)
                tellClaimers({touch, {listener}}, TouchPhase::Cancelled);
            return nullptr;
        }
        if (claimed && listener->added)
            entry->second.claimers.push_back(listener);
        // A claim alone lets the touch go on to the next listeners. A claim by a listener that
        // swallows, or a stopped event, ends the round and also keeps the touch from the
        // multi-touch listeners.
        entry->second.swallowed = (claimed && listener->swallows()) || event.isStopped();
        if (entry->second.swallowed)
            return nullptr;
    }
    return touch;
}

Ref<Touch> EventDispatcher::follow(const Finger& finger, TouchPhase phase)
{
    const auto entry = held.find(finger.id);
    if (entry == held.end())
        return nullptr;
    entry->second.touch->moveTo(viewLocation(finger));
    // A copy, because handlers may change `held`, and the entry of a touch that ends is erased
    // before they run.
    const Held touch = entry->second;
    if (phase != TouchPhase::Moved)
        held.erase(entry);
    tellClaimers(touch, phase);
    return touch.swallowed ? nullptr : touch.touch;
}

void EventDispatcher::tellClaimers(const Held& held, TouchPhase phase)
{
    // A handler may have cancelled the touch for those who come after it.
    const auto isCancelled = [&](const Ref<TouchListener>& listener) {
        const Held* now = findHeld(*held.touch);
        return !now || std::count(now->claimers.begin(), now->claimers.end(), listener) == 0;
    };
    Event event;
    for (const auto& listener : held.claimers) {
        // Only moves are checked against `held`, since an ended touch or a cancelled claim has
        // already left it. If A and B share a touch and A calls `takeOver` in its move, B hears
        // the cancellation at once and is then skipped here.
        if (event.isStopped() || !hears(*listener) || (phase == TouchPhase::Moved && isCancelled(listener)))
            continue;
        const auto& slot = phase == TouchPhase::Moved   ? listener->moved
                           : phase == TouchPhase::Ended ? listener->ended
                                                        : listener->cancelled;
        call(*listener, slot, *held.touch, event);
    }
}

void EventDispatcher::tellAll(const Touches& touches, TouchPhase phase)
{
    if (touches.empty())
        return;
    Event event;
    for (const auto& listener : inOrder<MultiTouchListener>()) {
        // A handler may switch touches off halfway. Cancellations still pass, because
        // `setTouchesEnabled` clears the flag before it cancels.
        if (event.isStopped() || (phase != TouchPhase::Cancelled && !touchesEnabled))
            return;
        const bool goesOn = phase == TouchPhase::Began || phase == TouchPhase::Moved;
        // The first touch stands for the batch, since `cancelTouches` drops them all together.
        if (goesOn && !findHeld(*touches.front()))
            return;
        if (!listener->isEnabled() || !hears(*listener))
            continue;
        // Must keep the order of `TouchPhase`, which is the index below.
        const std::function<void(const Touches&, Event&)>* slots[] = {&listener->began, &listener->moved,
                                                                      &listener->ended, &listener->cancelled};
        call(*listener, *slots[int(phase)], touches, event);
    }
}

void EventDispatcher::wheel(float x, float y, int lines)
{
    // Only carries the position: it is never held, so no phases follow. The first listener whose
    // slot answers true takes the wheel, and with touches off nobody is asked.
    const auto place = Ref<Touch>::adopt(new Touch(freeNumber(), viewLocation({0, x, y})));
    bool taken = !touchesEnabled;
    for (const auto& listener : inOrder<TouchListener>())
        if (!taken && listener->wheel && listener->isEnabled() && hears(*listener))
            call(*listener, std::function<void()>([&, slot = listener->wheel] { taken = slot(*place, lines); }));
}

void EventDispatcher::key(int code, bool pressed)
{
    // A key that the keyboard takes ends here, its release as well as its press.
    if (Keyboard::takeKey(code, pressed))
        return;
    Event event;
    for (const auto& listener : inOrder<KeyListener>())
        if (!event.isStopped() && listener->isEnabled() && hears(*listener))
            call(*listener, pressed ? listener->pressed : listener->released, code, event);
}

void EventDispatcher::send(const std::string& notice)
{
    // No event is passed, so a handler can't stop the notice for those after it.
    for (const auto& listener : inOrder<NoticeListener>())
        if (listener->notice == notice && listener->isEnabled() && hears(*listener))
            call(*listener, listener->function);
}

} // namespace pelio2d
