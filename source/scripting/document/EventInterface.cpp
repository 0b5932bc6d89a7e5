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
}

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

void EventWrapper::ReleaseScriptObject()
{
    // The event may go with it.
    const python::handle<> held(python::allow_null(std::exchange(script_object, nullptr)));
}

EventInstancer::EventInstancer(PyObject* event_class) : event_class(python::borrowed(event_class)) {}

Event* EventInstancer::InstanceEvent(Element* target, const String& type, const Dictionary& parameters,
                                     bool interruptible)
{
    try {
        python::handle<> instance(PyObject_CallFunction(event_class.get(), const_cast<char*>("sOO"), type.CString(),
                                                        python::object(parameters).ptr(),
                                                        interruptible ? Py_True : Py_False));
        EventWrapper* event = python::extract<EventWrapper*>(instance.get());
        event->SetTargetElement(target);
        instance.release(); // the engine's, until ReleaseEvent
        return event;
    } catch (const python::error_already_set&) {
        Utilities::PrintError(true);
        return nullptr;
    }
}

void EventInstancer::ReleaseEvent(Event* event)
{
    if (auto* wrapper = dynamic_cast<EventWrapper*>(event))
        wrapper->ReleaseScriptObject();
}

Core::EventListener* EventListenerInstancer::InstanceEventListener(const String& value, Element* element)
{
    return new EventListener(value, element);
}

void EventInterface::InitialisePythonInterface()
{
    const python::class_<Event, EventWrapper, boost::noncopyable> event =
        python::class_<Event, EventWrapper, boost::noncopyable>("event",
                                                                python::init<String, const Dictionary&, bool>())
            .add_property(
                "type", python::make_function(&Event::GetType, python::return_value_policy<python::return_by_value>()))
            .add_property("target_element", python::make_function(&Event::GetTargetElement, ScriptObjectResult()))
            .add_property("current_element", python::make_function(&Event::GetCurrentElement, ScriptObjectResult()))
            .add_property("parameters", &EventInterface::GetParameters)
            .def("StopPropagation", &Event::StopPropagation)
            .def("Steal", &Event::Steal);
    event_definition = event.ptr();
    Collector::ShowEvents(event_definition);
    ConverterScriptObject<Event>::Register();
}

void EventInterface::InitialiseFolioInterface()
{
    Factory::RegisterEventInstancer(new EventInstancer(event_definition))->RemoveReference();
    Factory::RegisterEventListenerInstancer(new EventListenerInstancer)->RemoveReference();
}

} // namespace Folio::Core::Python
