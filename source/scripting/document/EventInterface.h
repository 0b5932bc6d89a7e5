#pragma once

#include "document/elements/Event.h"
#include "document/elements/EventInstancer.h"
#include "scripting/HeldObject.h"

#include <boost/python/object.hpp>

#include <vector>

namespace Folio::Core::Python {

/// An event that lives inside its script object. The engine holds that object for the time of the dispatch; a script
/// may keep it for longer.
class EventWrapper : public Event {
public:
    EventWrapper(PyObject* script_object, const String& type, const Dictionary& parameters, bool interruptible);
    ~EventWrapper() noexcept override;

    void SetTargetElement(Element* element) { target_element = element; }
    void* GetScriptObject() const override { return script_object; }
    /// The dispatch is over: the engine's references go, to the script object and to the elements.
    void Release();

    boost::python::object GetScriptTarget() const;
    boost::python::object GetScriptCurrent() const;
    /// For the collector.
    int Traverse(visitproc visit, void* arg) const;

private:
    PyObject* script_object;                         // contains this event; null once the engine let go
    std::vector<boost::python::object> kept_objects; // those that parameters point to
    // For scripts that look at the event later.
    boost::python::object last_target;
    boost::python::object last_current;
    tessel::python::HeldObject held_object;
};

/// Makes every event of the engine an instance of the script class "event".
class EventInstancer : public Core::EventInstancer {
public:
    explicit EventInstancer(PyObject* event_class);

    Event* InstanceEvent(Element* target, const String& type, const Dictionary& parameters,
                         bool interruptible) override;
    void ReleaseEvent(Event* event) override;
    void Release() override { delete this; }

private:
    boost::python::handle<> event_class;
};

/// Makes the listeners of event attributes.
class EventListenerInstancer : public Core::EventListenerInstancer {
public:
    EventListener* InstanceEventListener(const String& value, Element* element) override;
    void Release() override { delete this; }
};

class EventInterface {
public:
    static void InitialisePythonInterface();
    static void InitialiseFolioInterface();
};

} // namespace Folio::Core::Python
