/*
 * Gives the interpreter's garbage collector a view into elements and events. From a script object
 * it finds the engine object inside, and visits the attributes, then the script objects of what
 * the engine object refers to. Clearing an element lets go of its listeners only, which breaks
 * cycles that run through a listener's function. Collector puts these functions into the type
 * slots of the two script classes.
 */
#include "scripting/document/Collector.h"

#include "document/elements/EventDispatcher.h"
#include "scripting/document/ElementDocumentWrapper.h"
#include "scripting/document/EventListener.h"

#include <boost/python/object/find_instance.hpp>
#include <boost/python/object/instance.hpp>

#include <vector>

namespace Folio::Core::Python {
namespace {

// Each visit must stand for one reference that the object really owns: the collector takes what it has counted in full
// for garbage. What is left out only lives longer.

template <typename T>
T* GetHeld(PyObject* self)
{
    return static_cast<T*>(boost::python::objects::find_instance_impl(self, boost::python::type_id<T>()));
}

PyObject* GetAttributes(PyObject* self)
{
    return reinterpret_cast<boost::python::objects::instance<>*>(self)->dict;
}

// Borrowed, and null where there is no engine object or it has no script side; Py_VISIT skips
// null.
PyObject* GetScriptObject(const ScriptInterface* engine_object)
{
    return engine_object ? static_cast<PyObject*>(engine_object->GetScriptObject()) : nullptr;
}

std::vector<EventListener*> GetScriptListeners(const Element& element)
{
    std::vector<EventListener*> listeners;
    element.GetEventDispatcher()->ForEachListener([&](Core::EventListener* listener) {
        if (auto* script_listener = dynamic_cast<EventListener*>(listener))
            listeners.push_back(script_listener);
    });
    return listeners;
}

int TraverseElement(PyObject* self, visitproc visit, void* arg)
{
    Py_VISIT(GetAttributes(self));
    const Element* element = GetHeld<Element>(self);
    if (!element)
        return 0;
    for (int i = 0; i < element->GetNumChildren(true); ++i)
        Py_VISIT(GetScriptObject(element->GetChild(i)));
    for (const EventListener* listener : GetScriptListeners(*element)) {
        // A nonzero result stops the collector's walk and must be handed back at once; Py_VISIT
        // does the same by itself.
        if (const int stop = listener->Traverse(visit, arg))
            return stop;
    }
    if (auto* document = dynamic_cast<const ElementDocumentWrapper*>(element))
        Py_VISIT(document->GetModule());
    return 0;
}

int ClearElement(PyObject* self)
{
    if (const Element* element = GetHeld<Element>(self)) {
        for (EventListener* listener : GetScriptListeners(*element))
            listener->Clear();
    }
    return 0;
}

int TraverseEvent(PyObject* self, visitproc visit, void* arg)
{
    Py_VISIT(GetAttributes(self));
    if (const Event* event = GetHeld<Event>(self)) {
        // When both are the same element it is visited twice, once for each reference.
        Py_VISIT(GetScriptObject(event->GetTargetElement()));
        Py_VISIT(GetScriptObject(event->GetCurrentElement()));
    }
    return 0;
}

// Derived classes find these two through their bases.
void Install(PyObject* script_class, traverseproc traverse, inquiry clear)
{
    auto* type = reinterpret_cast<PyTypeObject*>(script_class);
    type->tp_traverse = traverse;
    type->tp_clear = clear;
}

} // namespace

void Collector::ShowElements(PyObject* element_class)
{
    Install(element_class, &TraverseElement, &ClearElement);
}

void Collector::ShowEvents(PyObject* event_class)
{
    // Without a clear function, a cycle through an event has to be broken at another of its
    // objects.
    Install(event_class, &TraverseEvent, nullptr);
}

} // namespace Folio::Core::Python
