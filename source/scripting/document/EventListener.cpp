/*
 * Runs Python for events, either a callable given at construction or source text that becomes a
 * function at the first event. ProcessEvent makes sure of a callable and a namespace, lets
 * EventNames put the event and the element there as globals, calls without arguments, and has the
 * old values put back. The namespace comes from the callable's own globals, from the constructor,
 * or else from the element's document.
 */
#include "scripting/document/EventListener.h"

#include "document/values/Log.h"
#include "scripting/document/ElementDocumentWrapper.h"
#include "scripting/document/InlineCode.h"
#include "scripting/document/Utilities.h"

#include <array>
#include <cinttypes>

namespace Folio::Core::Python {
namespace {

using boost::python::allow_null;
using boost::python::borrowed;
using boost::python::handle;

/// The globals of a function or of a method's function, or nothing.
handle<> FindGlobals(PyObject* callable)
{
    // A bound method keeps its function in im_func, while a plain function has func_globals
    // itself. A callable with neither gives an empty handle, and GetGlobalNamespace then falls
    // back on the document. The failed lookups leave a Python error set, which must not surface in
    // a later call.
    const handle<> function(allow_null(PyObject_GetAttrString(callable, "im_func")));
    handle<> globals(allow_null(PyObject_GetAttrString(function ? function.get() : callable, "func_globals")));
    PyErr_Clear();
    return globals;
}

/// Binds the names of an event in a namespace for the time of one call.
class EventNames {
public:
    EventNames(const handle<>& names, const Event& event, const Element* element) : names(names)
    {
        // "document" is saved although it is not set below, so a script that rebinds it leaves no
        // trace. In a nested dispatch the inner object saves the outer event and self, and puts
        // them back for the rest of the outer call.
        for (size_t i = 0; i < saved.size(); ++i)
            saved[i] = handle<>(borrowed(allow_null(PyDict_GetItem(names.get(), Name(i)))));
        PyDict_SetItem(names.get(), Name(EVENT), MakeObject(&event).ptr());
        PyDict_SetItem(names.get(), Name(SELF), MakeObject(element).ptr());
    }

    ~EventNames()
    {
        // A name that was absent before is deleted again; if it is not there to delete, the
        // KeyError is cleared.
        for (size_t i = 0; i < saved.size(); ++i) {
            if (saved[i])
                PyDict_SetItem(names.get(), Name(i), saved[i].get());
            else if (PyDict_DelItem(names.get(), Name(i)) != 0)
                PyErr_Clear();
        }
    }

private:
    enum { EVENT, SELF, DOCUMENT, COUNT };

    static PyObject* Name(size_t index)
    {
        static PyObject* const interned[COUNT] = {PyString_InternFromString("event"), PyString_InternFromString("self"),
                                                  PyString_InternFromString("document")};
        return interned[index];
    }

    handle<> names;
    std::array<handle<>, COUNT> saved;
};

} // namespace

EventListener::EventListener(PyObject* action)
{
    // Any other type leaves callable and source empty, so ProcessEvent stops at Compile.
    if (PyCallable_Check(action)) {
        callable = handle<>(borrowed(action));
        global_namespace = FindGlobals(action);
    } else if (PyString_Check(action)) {
        source_code = PyString_AS_STRING(action);
    } else {
        Log::Message(Log::Error, "Failed to initialise python based event listener. Unknown python object type, should "
                                 "be a callable or a string.");
    }
}

EventListener::EventListener(const String& source_code, Element* element, PyObject* names)
    : element(element), source_code(source_code)
{
    global_namespace = handle<>(borrowed(allow_null(names)));
}

void EventListener::OnAttach(Element* attached_to)
{
    if (!element)
        element = attached_to;
}

void EventListener::OnDetach(Element*)
{
    delete this;
}

void EventListener::ProcessEvent(Event& event)
{
    if ((!callable && !Compile()) || !GetGlobalNamespace())
        return;

    // The call may end this listener and its page, so only what is held here counts from now on.
    const handle<> running = callable;
    const EventNames names(global_namespace, event, element);
    if (!handle<>(allow_null(PyObject_CallObject(running.get(), nullptr))))
        Utilities::PrintError(true);
}

// Code that is broken is reported once, and then forgotten.
bool EventListener::Compile()
{
    if (source_code.Empty())
        return false;
    FOLIO_ASSERTMSG(element, "FOLIO_ASSERT(element != NULL)");
    if (!element || !GetGlobalNamespace())
        return false;
    auto* document = dynamic_cast<ElementDocumentWrapper*>(element->GetOwnerDocument());

    // The address keeps names apart among living listeners that share a namespace: one at 0x1a2b40
    // gets "Event_1a2b40".
    const String name(64, "Event_%" PRIxPTR, reinterpret_cast<uintptr_t>(this));
    const String function = WriteEventFunction(name, source_code);
    // The returns above leave the source in place, so a listener that still lacks an element or a
    // namespace tries again at the next event.
    source_code.Clear();
    const String source_name = document ? document->NewSource() : name;
    if (document)
        document->AddSource(source_name, function);

    // One dictionary serves as globals and locals: running the def binds the function there
    // without executing its body, and the body later finds the "event" and "self" that EventNames
    // writes to it.
    PyObject* const names = global_namespace.get();
    const handle<> code(allow_null(Py_CompileString(function.CString(), source_name.CString(), Py_file_input)));
    if (!code || !handle<>(allow_null(PyEval_EvalCode(reinterpret_cast<PyCodeObject*>(code.get()), names, names)))) {
        Utilities::PrintError(true);
        return false;
    }
    callable = handle<>(borrowed(allow_null(PyDict_GetItemString(names, name.CString()))));
    return bool(callable);
}

bool EventListener::GetGlobalNamespace()
{
    if (global_namespace)
        return true;
    auto* document = element ? dynamic_cast<ElementDocumentWrapper*>(element->GetOwnerDocument()) : nullptr;
    if (!document) {
        Log::Message(Log::Error,
                     "Failed to find python accessible document for element %s, unable to create event. Did you create "
                     "a context/document before initialising FolioPython?",
                     element ? element->GetAddress().CString() : "");
        return false;
    }
    global_namespace = handle<>(borrowed(document->GetModuleNamespace()));
    return true;
}

int EventListener::Traverse(visitproc visit, void* arg) const
{
    Py_VISIT(callable.get());
    Py_VISIT(global_namespace.get());
    return 0;
}

void EventListener::Clear()
{
    // Without the source, a later event cannot compile the callable anew.
    source_code.Clear();
    // What dies with these may ask for the listener.
    const handle<> former_callable = std::exchange(callable, {}),
                   former_namespace = std::exchange(global_namespace, {});
}

} // namespace Folio::Core::Python
