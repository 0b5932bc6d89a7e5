#include "document/elements/EventDispatcher.h"

#include "document/elements/Element.h"
#include "document/elements/EventListener.h"
#include "document/elements/Factory.h"

#include <boost/container/small_vector.hpp>

#include <algorithm>

namespace Folio::Core {

/// While one lives, detached listeners keep their places.
class EventDispatcher::Dispatching {
public:
    explicit Dispatching(EventDispatcher& dispatcher) : dispatcher(dispatcher) { ++dispatcher.running; }
    ~Dispatching() noexcept(false)
    {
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
    for (auto& [type, entries] : listeners)
        Detach(entries, [](const Listener&) { return true; });

    for (int i = 0; i < element->GetNumChildren(true); ++i)
        element->GetChild(i)->GetEventDispatcher()->DetachAllEvents();
}

template <typename Predicate>
void EventDispatcher::Detach(Listeners& entries, Predicate matches)
{
    const Dispatching keep_places(*this);
    for (Listener& entry : entries) {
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
        for (EventListener* listener : std::exchange(detached, {}))
            listener->OnDetach(element);
    }
}

bool EventDispatcher::DispatchEvent(Element* target, const String& type, const Dictionary& parameters,
                                    bool interruptible, const Event::StealAction& on_steal)
{
    // Listeners may take any of these out of the tree, and this dispatcher with them.
    const ElementReference keep_target(target);
    boost::container::small_vector<ElementReference, 16> ancestors;
    for (Element* ancestor = target->GetParentNode(); ancestor; ancestor = ancestor->GetParentNode())
        ancestors.emplace_back(ancestor);

    const auto event = Adopt(Factory::InstanceEvent(target, type, parameters, interruptible));
    if (!event)
        return false;
    event->SetOnSteal(on_steal);

    const auto trigger = [&event](Element* current) {
        event->SetCurrentElement(current);
        current->GetEventDispatcher()->TriggerEvents(event);
    };

    event->SetPhase(Event::PHASE_CAPTURE);
    for (auto ancestor = ancestors.rbegin(); ancestor != ancestors.rend() && event->IsPropagating(); ++ancestor)
        trigger(**ancestor);

    if (event->IsPropagating()) {
        event->SetPhase(Event::PHASE_TARGET);
        trigger(target);
    }

    if (event->IsPropagating())
        event->SetPhase(Event::PHASE_BUBBLE);
    for (auto ancestor = ancestors.begin(); ancestor != ancestors.end() && event->IsPropagating(); ++ancestor)
        trigger(**ancestor);

    // A script may keep the event, and whoever waits for a theft is gone by then.
    event->SetOnSteal(nullptr);
    return event->IsPropagating();
}

void EventDispatcher::TriggerEvents(Event* event)
{
    const Dispatching keep_places(*this);
    switch (event->GetPhase()) {
    case Event::PHASE_CAPTURE:
        CallListeners(event->GetType(), true, *event);
        break;
    case Event::PHASE_TARGET:
        CallListeners(event->GetType(), false, *event);
        if (event->IsPropagating())
            element->ProcessEvent(*event);
        CallListeners(event->GetType(), true, *event);
        break;
    default:
        CallListeners(event->GetType(), false, *event);
        element->ProcessEvent(*event);
        break;
    }
}

// By index, with the size read anew: a listener attached meanwhile runs in the same pass.
void EventDispatcher::CallListeners(const String& type, bool capture, Event& event)
{
    auto entries = listeners.find(type);
    if (entries == listeners.end())
        return;
    for (size_t i = 0; i < entries->second.size() && event.IsPropagating(); ++i) {
        const Listener entry = entries->second[i];
        if (entry.listener && entry.capture == capture)
            entry.listener->ProcessEvent(event);
    }
}

} // namespace Folio::Core
