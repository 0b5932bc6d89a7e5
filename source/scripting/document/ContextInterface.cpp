/*
 * Makes an engine context and a script object of the class `Context` one and the same: when the
 * engine wants a context, the instancer calls the script class, and the engine gets the context
 * inside the new object. Around it stand two views that look up contexts and documents by number
 * or name on each access. The Python part has to be set up first, as it stores the class that the
 * instancer is made from.
 */
#include "scripting/document/ContextInterface.h"

#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/Factory.h"
#include "scripting/document/Collector.h"
#include "scripting/document/Converters.h"
#include "scripting/document/EventListener.h"
#include "scripting/document/KeptObject.h"
#include "scripting/document/NameIndexInterface.h"
#include "scripting/document/Wrapper.h"

namespace python = boost::python;

namespace Folio::Core::Python {
namespace {

// Set when the class is registered, and read when the engine starts; a bare pointer that owns
// nothing.
PyObject* context_definition = nullptr; // the module keeps it

/// The documents of one context, by id and by number.
struct ContextDocumentProxy {
    KeptObject<Context> context;

    static void InitialisePythonInterface();
};

// The proxy is empty: the list of contexts is the engine's own, and global.
int ContextLenAccessor(const ContextProxy&)
{
    return GetNumContexts();
}
python::object ContextIndexAccessor(const ContextProxy&, int index)
{
    return MakeObject(GetContext(index));
}
python::object ContextNameAccessor(const ContextProxy&, const String& name)
{
    return MakeObject(GetContext(name));
}

int ContextDocumentLenAccessor(const ContextDocumentProxy& proxy)
{
    return proxy.context->GetNumDocuments();
}
python::object ContextDocumentIndexAccessor(const ContextDocumentProxy& proxy, int index)
{
    return MakeObject(proxy.context->GetDocument(index));
}
python::object ContextDocumentNameAccessor(const ContextDocumentProxy& proxy, const String& id)
{
    return MakeObject(proxy.context->GetDocument(id));
}

void ContextDocumentProxy::InitialisePythonInterface()
{
    NameIndexInterface<ContextDocumentProxy, ContextDocumentLenAccessor, ContextDocumentIndexAccessor,
                       ContextDocumentNameAccessor>::InitialisePythonInterface("documentproxy");
}

// Code from a script is tied to the context's root element and gets the names of `__main__`.
void AddEventListener(Context& context, const String& event, const String& code, bool in_capture_phase)
{
    // The root belongs to no document.
    PyObject* names = PyModule_GetDict(PyImport_AddModule("__main__"));
    context.AddEventListener(event, new EventListener(code, context.GetRootElement(), names), in_capture_phase);
}

/// From a function that hands its caller a reference to a document: that one becomes the script's.
template <ElementDocument* (Context::*load)(const String&)>
python::object MakeDocument(Context& context, const String& text)
{
    // Adopt takes over the caller's reference without adding one, and gives it back at the end of
    // the statement, after MakeObject has made the script's. Without it the document would never
    // be freed.
    return MakeObject(Adopt((context.*load)(text)).Get());
}

ContextDocumentProxy GetDocuments(Context& context)
{
    return {&context};
}

int Traverse(const Context& context, visitproc visit, void* arg)
{
    int stop = 0;
    context.VisitParts([&](const Element& element) {
        // The walk over the parts can't be left early, so after the first nonzero result the
        // remaining elements are passed over and that result is returned.
        if (auto* const script_object = static_cast<PyObject*>(element.GetScriptObject()); script_object && !stop)
            stop = visit(script_object, arg);
    });
    return stop;
}

// Scripts can pass None for a pointer, but not for a reference.
template <void (Context::*function)(ElementDocument*)>
void WithDocument(Context& context, ElementDocument& document)
{
    (context.*function)(&document);
}

} // namespace

// Borrowed means that the handle adds a reference of its own, kept until Release deletes the
// instancer.
ContextInstancer::ContextInstancer(PyObject* context_class) : context_class(python::borrowed(context_class)) {}

Context* ContextInstancer::InstanceContext(const String& name)
{
    // A plain handle would throw on null; allow_null lets the failure be tested below.
    const python::handle<> instance(
        python::allow_null(PyObject_CallFunction(context_class.get(), const_cast<char*>("s"), name.CString())));
    if (!instance) {
        // The script error goes no further than this: the engine is told by the null.
        Utilities::PrintError(true);
        return nullptr;
    }
    // The new object has only the reference in `instance`, which ends with this function. Share
    // takes another, and Release passes it to the engine; otherwise the context would die on
    // return.
    return Share(GetHeld<Context>(instance.get())).Release();
}

void ContextProxy::InitialisePythonInterface()
{
    NameIndexInterface<ContextProxy, ContextLenAccessor, ContextIndexAccessor,
                       ContextNameAccessor>::InitialisePythonInterface("contextproxy");
}

void ContextInterface::InitialisePythonInterface()
{
    ContextDocumentProxy::InitialisePythonInterface();

    // Copies what a getter refers to, so that the script's value doesn't depend on the context.
    const auto by_value = python::return_value_policy<python::return_by_value>();
    const python::object definition =
        python::class_<Context, Wrapper, boost::noncopyable>("Context", python::init<String>())
            .def("AddEventListener", &AddEventListener)
            .def("AddMouseCursor", &WithDocument<&Context::AddMouseCursor>)
            .def("CreateDocument", &MakeDocument<&Context::CreateDocument>)
            .def("LoadDocument", &MakeDocument<&Context::LoadDocument>)
            .def("LoadDocumentFromMemory", &MakeDocument<&Context::LoadDocumentFromMemory>)
            .def("LoadMouseCursor", &MakeDocument<&Context::LoadMouseCursor>)
            .def("Render", &Context::Render)
            .def("ShowMouseCursor", &Context::ShowMouseCursor)
            .def("UnloadAllDocuments", &Context::UnloadAllDocuments)
            .def("UnloadAllMouseCursors", &Context::UnloadAllMouseCursors)
            .def("UnloadDocument", &WithDocument<&Context::UnloadDocument>)
            .def("UnloadMouseCursor", &Context::UnloadMouseCursor)
            .def("Update", &Context::Update)
            .add_property("dimensions", python::make_function(&Context::GetDimensions, by_value),
                          &Context::SetDimensions)
            .add_property("documents", &GetDocuments)
            .add_property("focus_element", python::make_function(&Context::GetFocusElement, ScriptObjectResult()))
            .add_property("hover_element", python::make_function(&Context::GetHoverElement, ScriptObjectResult()))
            .add_property("root_element", python::make_function(&Context::GetRootElement, ScriptObjectResult()))
            .add_property("name", python::make_function(&Context::GetName, by_value));
    context_definition = definition.ptr();
    ShowToCollector<Context, &Traverse>(context_definition);
}

void ContextInterface::InitialiseFolioInterface()
{
    // The instancer is born with a reference for its maker; Adopt gives that back after the
    // registration, which leaves it to the factory.
    Factory::RegisterContextInstancer(Adopt(new ContextInstancer(context_definition)).Get());
}

} // namespace Folio::Core::Python
