/*
 * Lets events live inside Python objects and hands them to the engine. InstanceEvent calls the
 * script class, so that Boost.Python builds an EventWrapper within the new object, and leaves one
 * reference to that object with the engine. ReleaseEvent gives this reference back through
 * EventWrapper::Release, after which the event lives on just where a script still holds it.
 * InitialisePythonInterface has to run before InitialiseFolioInterface, because it sets the class
 * pointer that the instancer is built from.
 */
#include "scripting/document/EventInterface.h"

#include "document/elements/Element.h"
#include "document/elements/Factory.h"
#include "document/values/Assert.h"
#include "scripting/document/Collector.h"
#include "scripting/document/Converters.h"
#include "scripting/document/DictionaryInterface.h"
#include "scripting/document/EventListener.h"
#include "scripting/document/Utilities.h"

#include <boost/python/class.hpp>

namespace python = boost::python;

namespace Folio::Core::Python {
namespace {

PyObject* event_definition = nullptr; // the module keeps it

Dictionary GetParameters(const EventWrapper& event)
{
    return event.GetParameters();
}

} // namespace

// The base gets no target here; InstanceEvent sets it once the object exists.
EventWrapper::EventWrapper(PyObject* script_object, const String& type, const Dictionary& parameters,
                           bool interruptible)
    : Event(nullptr, type, parameters, interruptible), script_object(script_object),
      kept_objects(KeepObjects(parameters))
{
}

// An event that a script made still has the count that belongs to the engine.
EventWrapper::~EventWrapper() noexcept
{
    FOLIO_ASSERTMSG(!script_object, "FOLIO_ASSERT(self == NULL)");
    while (GetReferenceCount() > 0)
        RemoveReference();
}

void EventWrapper::Release()
{
    // The event may go with it.
    const python::handle<> held(python::allow_null(std::exchange(script_object, nullptr)));
    // One reference is the handle's own, so a count of 2 or more means that somebody else holds
    // the event too. With a count of 1 nobody can look at it later, and no script objects are
    // saved. The elements must be read before their pointers are cleared below.
    if (held && Py_REFCNT(held.get()) > 1) {
        last_target = MakeObject(GetTargetElement());
        last_current = MakeObject(GetCurrentElement());
    }
    // The handle lets go at the closing brace, so these writes still reach a living event.
    target_element = nullptr;
    current_element = nullptr;
}

python::object EventWrapper::GetScriptTarget() const
{
    // Once Release has run the pointer is null, and the saved object answers, which is None if
    // nothing was saved.
    return script_object ? MakeObject(GetTargetElement()) : last_target;
}

python::object EventWrapper::GetScriptCurrent() const
{
    return script_object ? MakeObject(GetCurrentElement()) : last_current;
}

int EventWrapper::Traverse(visitproc visit, void* arg) const
{
    for (const python::object& object : kept_objects)
        Py_VISIT(object.ptr());
    Py_VISIT(last_target.ptr());
    Py_VISIT(last_current.ptr());
    return 0;
}

EventInstancer::EventInstancer(PyObject* event_class) : event_class(python::borrowed(event_class)) {}

Event* EventInstancer::InstanceEvent(Element* target, const String& type, const Dictionary& parameters,
                                     bool interruptible)
{
    // Boost.Python puts the script object in front of these three arguments, which gives the
    // constructor of EventWrapper its four. The temporary object for the parameters lives until
    // the call returns.
    python::handle<> instance(python::allow_null(PyObject_CallFunction(event_class.get(), const_cast<char*>("sOO"),
                                                                       type.CString(), python::object(parameters).ptr(),
                                                                       interruptible ? Py_True : Py_False)));
    if (!instance) {
        Utilities::PrintError(true);
        return nullptr;
    }
    auto* event = GetHeld<EventWrapper>(instance.get());
    event->SetTargetElement(target);
    instance.release(); // the engine's, until ReleaseEvent
    return event;
}

void EventInstancer::ReleaseEvent(Event* event)
{
    // Events of another class, and null, pass by untouched.
    if (auto* wrapper = dynamic_cast<EventWrapper*>(event))
        wrapper->Release();
}

Core::EventListener* EventListenerInstancer::InstanceEventListener(const String& value, Element* element)
{
    return new EventListener(value, element);
}

void EventInterface::InitialisePythonInterface()
{
    using Arguments = python::init<String, const Dictionary&, bool>;
    const python::return_value_policy<python::return_by_value> by_value;
    python::class_<Event, EventWrapper, boost::noncopyable> definition("event", Arguments());
    definition.add_property("type", python::make_function(&Event::GetType, by_value))
        .add_property("target_element", &EventWrapper::GetScriptTarget)
        .add_property("current_element", &EventWrapper::GetScriptCurrent)
        .add_property("parameters", &GetParameters)
        .def("StopPropagation", &Event::StopPropagation)
        .def("Steal", &Event::Steal);
    event_definition = definition.ptr();
    ShowToCollector<EventWrapper, &EventWrapper::Traverse>(event_definition);
    ConverterScriptObject<Event>::Register();
}

void EventInterface::InitialiseFolioInterface()
{
    Factory::RegisterEventInstancer(Adopt(new EventInstancer(event_definition)).Get());
    Factory::RegisterEventListenerInstancer(Adopt(new EventListenerInstancer).Get());
}

} // namespace Folio::Core::Python
