#pragma once

#include "document/elements/Event.h"
#include "document/values/String.h"

#include <map>
#include <vector>

namespace Folio::Core {

class Dictionary;
class Element;
class EventListener;

/// The listeners of one element, and the road that an event takes past them.
///
/// Listeners come and go while an event runs; scripts detach even the one that is running. So an entry that is
/// detached during a dispatch is only marked, keeps its place, and hears OnDetach when the outermost dispatch on this
/// element is done: no listener is skipped, and none is called or deleted under its own feet.
class EventDispatcher {
public:
    explicit EventDispatcher(Element* element);
    ~EventDispatcher() noexcept(false);

    EventDispatcher(const EventDispatcher&) = delete;
    EventDispatcher& operator=(const EventDispatcher&) = delete;

    void AttachEvent(const String& type, EventListener* listener, bool in_capture_phase);
    void DetachEvent(const String& type, EventListener* listener, bool in_capture_phase);
    /// Every listener of the type, in both phases.
    void DetachEvent(const String& type);
    /// Every listener of the element and of all elements below it.
    void DetachAllEvents();

    /// Calls the function with each attached listener. The function attaches and detaches none.
    template <typename Function>
    void ForEachListener(const Function& function) const
    {
        for (const auto& [type, entries] : listeners) {
            for (const Listener& entry : entries) {
                if (entry.listener)
                    function(entry.listener);
            }
        }
    }

    /// True when the event was still propagating at the end.
    bool DispatchEvent(Element* target, const String& type, const Dictionary& parameters, bool interruptible,
                       const Event::StealAction& on_steal);

private:
    struct Listener {
        EventListener* listener;
        bool capture;
    };
    using Listeners = std::vector<Listener>;
    class Dispatching;

    void TriggerEvents(Event* event);
    void CallListeners(const String& type, bool capture, Event& event);
    template <typename Predicate>
    void Detach(Listeners& listeners, Predicate matches);
    void SweepDetached();

    Element* element;
    std::map<String, Listeners> listeners;
    std::vector<EventListener*> detached;
    int running = 0;
};

} // namespace Folio::Core
