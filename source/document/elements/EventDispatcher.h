#pragma once

#include "document/elements/Event.h"
#include "document/values/String.h"

#include <map>
#include <vector>

namespace Folio::Core {

class Dictionary;
class Element;
class EventListener;

/// The listeners of one element, and the dispatch of events to them.
///
/// Listeners come and go while an event runs; scripts detach even the one that is running. So an entry that is
/// detached during a dispatch is only marked, keeps its place, and hears OnDetach when the outermost dispatch on this
/// element is done: no listener is skipped, and none is deleted while it runs.
///
/// A layout sends events too, "resize" above all, and nobody may change the tree under it. So while boxes are being
/// formatted, an event reaches the elements and the engine's own parts at once, and the page's listeners once the
/// document is laid out, in the same order: see Context::SendLayoutEvents.
class EventDispatcher {
public:
    /// Boxes are being formatted: no listener of a page runs.
    class Formatting {
    public:
        Formatting() { ++formatting; }
        ~Formatting() { --formatting; }
        Formatting(const Formatting&) = delete;
        Formatting& operator=(const Formatting&) = delete;
    };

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
    /// The same, but for the engine's own parts.
    void DetachPageEvents();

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
    /// The second half of an event that a layout sent.
    static void SendToPage(Event& event);

private:
    enum class Audience { EVERYBODY, ENGINE, PAGE };

    struct Listener {
        EventListener* listener;
        bool capture;
    };
    using Listeners = std::vector<Listener>;
    class Dispatching;

    static bool Send(Event& event, Audience audience);
    bool TriggerEvents(Event& event, Audience audience);
    bool CallListeners(bool capture, Event& event, Audience audience);
    template <typename Predicate>
    void Detach(Listeners& listeners, Predicate matches);
    template <typename Predicate>
    void DetachFromTree(Predicate matches);
    void SweepDetached();

    Element* element;
    std::map<String, Listeners> listeners;
    std::vector<EventListener*> detached;
    int running = 0;

    inline static int formatting = 0;
};

} // namespace Folio::Core
