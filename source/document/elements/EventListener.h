#pragma once

namespace Folio::Core {

class Element;
class Event;

/// Hears the events of the elements that it is attached to.
///
/// A dispatcher never owns its listeners: it tells them when they are attached and detached, and a listener that
/// belongs to nobody else may delete itself in OnDetach.
class EventListener {
public:
    virtual ~EventListener() = default;

    virtual void ProcessEvent(Event& event) = 0;
    /// Parts of the engine (scroll bars, text fields) take part in a layout. A page's listeners hear of it afterwards.
    virtual bool IsEnginePart() const { return false; }
    virtual void OnAttach(Element*) {}
    virtual void OnDetach(Element*) {}
};

} // namespace Folio::Core
