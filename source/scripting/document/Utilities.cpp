#include "scripting/document/Utilities.h"

#include "document/values/Log.h"
#include "document/values/Variant.h"
#include "scripting/PythonException.h"

namespace Folio::Core::Python {
namespace {

using boost::python::allow_null;
using boost::python::handle;

/// Empty without such a member. A missing attribute leaves its error pending.
handle<> FindMember(PyObject* object, const char* name)
{
    if (PyDict_Check(object)) {
        PyObject* entry = PyDict_GetItemString(object, name);
        return handle<>(allow_null(boost::python::xincref(entry)));
    }
    return handle<>(allow_null(PyObject_GetAttrString(object, name)));
}

} // namespace

void Throw(PyObject* type, const char* message)
{
    PyErr_SetString(type, message);
    throw boost::python::error_already_set();
}

bool Utilities::IsCallable(PyObject* object, const char* method_name)
{
    const handle<> member = FindMember(object, method_name);
    if (!member)
        PyErr_Clear();
    return member && PyCallable_Check(member.get());
}

PyObject* Utilities::PythonCall(PyObject* object, const char* method_name, PyObject* arguments)
{
    FOLIO_ASSERT(IsCallable(object, method_name));
    const handle<> member = FindMember(object, method_name);
    if (!member)
        return nullptr;
    PyObject* result = PyObject_CallObject(member.get(), arguments);
    if (!result)
        PrintError(false);
    return result;
}

bool Utilities::Call(PyObject* object, const char* method_name, PyObject* arguments)
{
    return bool(handle<>(allow_null(PythonCall(object, method_name, arguments))));
}

String Utilities::PythonException()
{
    return pythonException().c_str();
}

// One message holds about a thousand characters, a traceback more.
void Utilities::LogPythonException()
{
    const std::string text = pythonException();
    size_t begin = 0;
    while (begin != std::string::npos) {
        const size_t end = text.find('\n', begin);
        Log::Message(Log::Error, "%s", text.substr(begin, end - begin).c_str());
        begin = end == std::string::npos ? end : end + 1;
    }
}

void Utilities::PrintError(bool clear)
{
    PyObject *type, *value, *traceback;
    PyErr_Fetch(&type, &value, &traceback);
    const handle<> kept_type(allow_null(type)), kept_value(allow_null(value)), kept_traceback(allow_null(traceback));
    const auto put_back = [&] {
        PyErr_Restore(boost::python::xincref(type), boost::python::xincref(value), boost::python::xincref(traceback));
    };
    put_back();
    LogPythonException();
    if (!clear)
        put_back();
}

bool Utilities::ConvertToVariant(Variant& variant, PyObject* object)
{
    if (PyFloat_Check(object))
        variant.Set(float(PyFloat_AS_DOUBLE(object)));
    else if (PyInt_Check(object) && PyInt_AS_LONG(object) == int(PyInt_AS_LONG(object)))
        variant.Set(int(PyInt_AS_LONG(object)));
    else if (PyString_Check(object))
        variant.Set(PyString_AS_STRING(object));
    else
        return false;
    return true;
}

} // namespace Folio::Core::Python
