/*
 * Carries an event from the root to its target and back, calling the listeners of each element on
 * the way and the element's own handling. DispatchEvent makes the event and Send walks the path;
 * TriggerEvents and CallListeners then work on one element's dispatcher. Detaching only clears an
 * entry, and the count of running dispatches decides when cleared entries are erased and their
 * listeners told. During formatting, the page's share of an event is queued on the context and
 * comes back through SendToPage.
 */
#include "document/elements/EventDispatcher.h"

#include "document/elements/Context.h"
#include "document/elements/Element.h"
#include "document/elements/EventListener.h"
#include "document/elements/Factory.h"
#include "document/values/DeferredRelease.h"

#include <boost/container/small_vector.hpp>

#include <algorithm>

namespace Folio::Core {

/// While one lives, detached listeners keep their places.
class EventDispatcher::Dispatching {
public:
    explicit Dispatching(EventDispatcher& dispatcher) : dispatcher(dispatcher) { ++dispatcher.running; }
    // The sweep calls OnDetach, which may throw; a destructor that is noexcept by default would
    // then end the program.
    ~Dispatching() noexcept(false)
    {
        // A listener that dispatches again on the same element raises the count from 1 to 2; the
        // inner end brings it back to 1 and sweeps nothing.
        if (--dispatcher.running == 0)
            dispatcher.SweepDetached();
    }

private:
    EventDispatcher& dispatcher;
};

EventDispatcher::EventDispatcher(Element* element) : element(element) {}

EventDispatcher::~EventDispatcher() noexcept(false)
{
    for (auto& [type, entries] : listeners)
        Detach(entries, [](const Listener&) { return true; });
}

void EventDispatcher::AttachEvent(const String& type, EventListener* listener, bool in_capture_phase)
{
    // Duplicates are not looked for: a listener attached twice runs twice, and one DetachEvent
    // with the same phase clears both entries.
    listeners[type].push_back({listener, in_capture_phase});
    listener->OnAttach(element);
}

void EventDispatcher::DetachEvent(const String& type, EventListener* listener, bool in_capture_phase)
{
    auto entries = listeners.find(type);
    if (entries != listeners.end())
        Detach(entries->second,
               [=](const Listener& entry) { return entry.listener == listener && entry.capture == in_capture_phase; });
}

void EventDispatcher::DetachEvent(const String& type)
{
    auto entries = listeners.find(type);
    if (entries != listeners.end())
        Detach(entries->second, [](const Listener&) { return true; });
}

void EventDispatcher::DetachAllEvents()
{
    DetachFromTree([](const Listener&) { return true; });
}

void EventDispatcher::DetachPageEvents()
{
    DetachFromTree([](const Listener& entry) { return !entry.listener->IsEnginePart(); });
}

template <typename Predicate>
void EventDispatcher::DetachFromTree(Predicate matches)
{
    for (auto& [type, entries] : listeners)
        Detach(entries, matches);

    // The count is read anew on each round, since an OnDetach may change the children.
    for (int i = 0; i < element->GetNumChildren(true); ++i)
        element->GetChild(i)->GetEventDispatcher()->DetachFromTree(matches);
}

template <typename Predicate>
void EventDispatcher::Detach(Listeners& entries, Predicate matches)
{
    // Outside a dispatch this guard takes the count from 0 to 1 and back, so the sweep follows as
    // soon as this method ends.
    const Dispatching keep_places(*this);
    for (Listener& entry : entries) {
        // The null test comes first: an entry cleared earlier must not reach the predicate, which
        // may call its listener, nor be recorded twice.
        if (entry.listener && matches(entry))
            detached.push_back(std::exchange(entry.listener, nullptr));
    }
}

// Listeners hear of it last: they may delete themselves, and attach or detach others.
void EventDispatcher::SweepDetached()
{
    while (!detached.empty()) {
        for (auto& [type, entries] : listeners) {
            const auto is_dead = [](const Listener& entry) { return !entry.listener; };
            entries.erase(std::remove_if(entries.begin(), entries.end(), is_dead), entries.end());
        }
        // The list is emptied before the first call, so a listener that detaches others here
        // starts a nested sweep that sees only the new ones.
        for (EventListener* listener : std::exchange(detached, {}))
            listener->OnDetach(element);
    }
}

bool EventDispatcher::DispatchEvent(Element* target, const String& type, const Dictionary& parameters,
                                    bool interruptible, const Event::StealAction& on_steal)
{
    const DeferredRelease::Scope scope;
    const auto event = Adopt(Factory::InstanceEvent(target, type, parameters, interruptible));
    if (!event)
        return false;

    if (formatting > 0) {
        // Fetched before any listener runs, as one may take the target out of the tree.
        Context* const context = target->GetContext();
        // Queued only if a page listener was passed over.
        if (Send(*event, Audience::ENGINE) && context)
            context->AddLayoutEvent(event);
        return event->IsPropagating();
    }

    event->SetOnSteal(on_steal);
    Send(*event, Audience::EVERYBODY);
    // A script may keep the event, and steal it when the caller that the action belongs to has returned.
    event->SetOnSteal(nullptr);
    return event->IsPropagating();
}

void EventDispatcher::SendToPage(Event& event)
{
    const DeferredRelease::Scope scope;
    Send(event, Audience::PAGE);
}

/// Down to the target, and up again. True when listeners outside the audience would have heard it.
bool EventDispatcher::Send(Event& event, Audience audience)
{
    // Listeners may take any of these out of the tree, and this dispatcher with them.
    const ElementReference target(event.GetTargetElement());
    boost::container::small_vector<ElementReference, 16> ancestors;
    // For a target in a div in the body this gives div, body: capture walks it backwards, bubbling
    // forwards.
    for (Element* ancestor = target->GetParentNode(); ancestor; ancestor = ancestor->GetParentNode())
        ancestors.emplace_back(ancestor);

    bool left_out = false;
    const auto trigger = [&](Element* current) {
        event.SetCurrentElement(current);
        // The call stands before the "or", so that an earlier true cannot skip it.
        left_out = current->GetEventDispatcher()->TriggerEvents(event, audience) || left_out;
    };

    event.SetPhase(Event::PHASE_CAPTURE);
    for (auto ancestor = ancestors.rbegin(); ancestor != ancestors.rend() && event.IsPropagating(); ++ancestor)
        trigger(**ancestor);

    if (event.IsPropagating()) {
        event.SetPhase(Event::PHASE_TARGET);
        trigger(*target);
    }

    if (event.IsPropagating())
        event.SetPhase(Event::PHASE_BUBBLE);
    for (auto ancestor = ancestors.begin(); ancestor != ancestors.end() && event.IsPropagating(); ++ancestor)
        trigger(**ancestor);
    return left_out;
}

bool EventDispatcher::TriggerEvents(Event& event, Audience audience)
{
    const Dispatching keep_places(*this);
    if (event.GetPhase() == Event::PHASE_CAPTURE)
        return CallListeners(true, event, audience);

    bool left_out = CallListeners(false, event, audience);
    const bool is_target = event.GetPhase() == Event::PHASE_TARGET;
    // The page pass leaves this out because the engine pass has already done it. At the target, a
    // listener that stops the event also prevents the element's own handling; while bubbling, the
    // element still handles an event that its own listener has just stopped.
    if (audience != Audience::PAGE && (event.IsPropagating() || !is_target))
        element->ProcessEvent(event);
    if (is_target)
        left_out = CallListeners(true, event, audience) || left_out;
    return left_out;
}

// By index, with the size read anew: a listener attached meanwhile runs in the same pass.
bool EventDispatcher::CallListeners(bool capture, Event& event, Audience audience)
{
    // Stays valid while listeners run: types are never erased from the map, and inserting into a
    // std::map moves no entry.
    auto entries = listeners.find(event.GetType());
    if (entries == listeners.end())
        return false;
    bool left_out = false;
    for (size_t i = 0; i < entries->second.size() && event.IsPropagating(); ++i) {
        // A copy, because a listener that attaches another may make the vector reallocate.
        const Listener entry = entries->second[i];
        if (!entry.listener || entry.capture != capture)
            continue;
        if (audience == Audience::EVERYBODY || entry.listener->IsEnginePart() == (audience == Audience::ENGINE))
            entry.listener->ProcessEvent(event);
        else
            left_out = true;
    }
    return left_out;
}

} // namespace Folio::Core
