/*
 * Runs the scripts of a page and manages the namespace that they share. The constructor fills the
 * namespace from the main module, activation adds "document", and LoadScript then runs files as
 * modules and inline code in the namespace itself. Deactivation takes "document" away and swaps
 * stale main module names for present ones, so that ended pages don't hold each other. Inline code
 * is stored under a made-up name until the page is destroyed.
 */
#include "scripting/document/ElementDocumentWrapper.h"

#include "document/values/Log.h"
#include "document/values/Stream.h"
#include "scripting/document/Utilities.h"

#include <cinttypes>

namespace Folio::Core::Python {
namespace {

using boost::python::allow_null;
using boost::python::handle;

String ReadAll(Stream* stream)
{
    String text;
    stream->Read(text, stream->Length());
    return text;
}

// Gives an empty handle when the code doesn't compile, with the Python error left pending for the
// caller to report.
handle<> Compile(const String& code, const String& source_name)
{
    return handle<>(allow_null(Py_CompileString(code.CString(), source_name.CString(), Py_file_input)));
}

/// A source name without the page that it names.
std::string KeyOf(const String& source_name)
{
    return source_name.Substring(0, source_name.Find(" ")).CString();
}

// Set when a page ends and reset by the next page's constructor, so that several ended pages cost
// one collection.
bool pages_ended = false;

PyObject* GetMainNames()
{
    // Both calls return borrowed references, so nothing here is to be released.
    return PyModule_GetDict(PyImport_AddModule("__main__"));
}

} // namespace

std::map<std::string, std::string> ElementDocumentWrapper::sources;
int ElementDocumentWrapper::sourceId = 0;

ElementDocumentWrapper::ElementDocumentWrapper(PyObject* script_object, const String& tag)
    : ElementWrapper<ElementDocument>(script_object, tag), module_namespace(PyDict_New()),
      main_names(PyDict_Copy(GetMainNames()))
{
    const handle<> name(
        PyString_FromFormat("document_%s", String(32, "%" PRIxPTR, reinterpret_cast<uintptr_t>(this)).CString()));
    PyDict_SetItemString(module_namespace.get(), "__name__", name.get());
    PyDict_SetItemString(module_namespace.get(), "__doc__", Py_None);
    // The last argument keeps names that are already there. The page's own "__name__" and
    // "__doc__" must therefore be set before this, or the main module's would take their place.
    PyDict_Merge(module_namespace.get(), main_names.get(), 0);

    // What is left of former pages may hold large pictures, and the collector by itself would let dozens of pages
    // gather. It must not run while an error is pending.
    if (pages_ended && !PyErr_Occurred()) {
        pages_ended = false;
        PyGC_Collect();
    }
}

ElementDocumentWrapper::~ElementDocumentWrapper() noexcept
{
    for (const std::string& name : own_sources)
        sources.erase(name);
}

void ElementDocumentWrapper::OnReferenceActivate()
{
    PyDict_SetItemString(module_namespace.get(), "document", static_cast<PyObject*>(GetScriptObject()));
}

void ElementDocumentWrapper::OnReferenceDeactivate()
{
    // A script may have bound the name to something else, which is then left alone.
    if (PyDict_GetItemString(module_namespace.get(), "document") == GetScriptObject())
        PyDict_SetItemString(module_namespace.get(), "document", Py_None);
    RenewMainNames();
}

// A page that leaves something of itself in the main module would otherwise keep what the page before left there, and
// that one its own predecessor. Its functions may still run, and find what the main module holds now.
void ElementDocumentWrapper::RenewMainNames()
{
    // Emptying the member first makes a second call do nothing, while the local handle keeps the
    // old names and values alive through the loop.
    const handle<> copied = std::exchange(main_names, {});
    pages_ended = pages_ended || copied;
    PyObject *name, *value;
    for (Py_ssize_t position = 0; copied && PyDict_Next(copied.get(), &position, &name, &value);) {
        PyObject* const present = PyDict_GetItem(GetMainNames(), name);
        // Compares identities. If x was 1 at the start and the main module now holds 2, a page
        // that still has the 1 gets the 2; a page that set x to 5 keeps its 5. If the main module
        // has lost x, the page loses it too.
        if (present == value || PyDict_GetItem(module_namespace.get(), name) != value)
            continue;
        if (present)
            PyDict_SetItem(module_namespace.get(), name, present);
        else
            PyDict_DelItem(module_namespace.get(), name);
    }
}

int ElementDocumentWrapper::Traverse(visitproc visit, void* arg) const
{
    Py_VISIT(module_namespace.get());
    Py_VISIT(main_names.get());
    return 0;
}

void ElementDocumentWrapper::LoadScript(Stream* stream, const String& source_name)
{
    const bool done = source_name.Empty() ? LoadInlineScript(stream) : LoadScriptFile(stream, source_name);
    if (!done)
        Utilities::PrintError(true);
}

bool ElementDocumentWrapper::LoadScriptFile(Stream* stream, const String& source_name)
{
    // "scripts/menu.py" becomes "scripts_menu". Loading the same path again runs the code anew in
    // the module of that name that Python already has.
    const String module_name = source_name.Replace("/", "_").Replace("\\", "_").Replace(".py", "");
    String code_text;
    PreprocessCode(code_text, stream);
    const handle<> code = Compile(code_text, source_name);
    if (!code)
        return false;
    const handle<> file_module(
        allow_null(PyImport_ExecCodeModule(const_cast<char*>(module_name.CString()), code.get())));
    if (!file_module)
        return false;
    // Names that the page already has win, so a file can add to the namespace but not replace
    // anything in it.
    PyDict_Merge(module_namespace.get(), PyModule_GetDict(file_module.get()), 0);
    return true;
}

bool ElementDocumentWrapper::LoadInlineScript(Stream* stream)
{
    const String code_text = ReadAll(stream);
    const String source_name = NewSource();
    // Stored before compiling, so that the report of a syntax error can already find the text.
    AddSource(source_name, code_text);
    const handle<> code = Compile(code_text, source_name);
    if (!code) {
        Log::Message(Log::Warning, "Can't compile script:");
        return false;
    }
    // Only success matters: the result is released at once. One dict serves as globals and locals,
    // so functions defined by the script find its other top-level names.
    return bool(handle<>(allow_null(
        PyEval_EvalCode(reinterpret_cast<PyCodeObject*>(code.get()), module_namespace.get(), module_namespace.get()))));
}

String ElementDocumentWrapper::NewSource()
{
    const String name(32, "code://%d", sourceId++);
    return GetSourceURL().Empty() ? name : name + " in " + GetSourceURL();
}

void ElementDocumentWrapper::AddSource(const String& name, const String& code)
{
    own_sources.insert(KeyOf(name));
    // The first text stored under a name stays; emplace doesn't replace it.
    sources.emplace(KeyOf(name), code.CString());
}

String ElementDocumentWrapper::GetSource(const String& name)
{
    const auto source = sources.find(KeyOf(name));
    return source == sources.end() ? "" : source->second.c_str();
}

void ElementDocumentWrapper::PreprocessCode(String& code, Stream* stream)
{
    code = ReadAll(stream).Replace("\r", "");
}

} // namespace Folio::Core::Python
