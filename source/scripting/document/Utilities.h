#pragma once

#include "document/values/String.h"

#include <boost/python/object.hpp>

namespace Folio::Core {
class Variant;
}

/// The document engine in scripts. Everything in here expects the GIL to be held by the caller.
namespace Folio::Core::Python {

/// The script object that stands for an engine object, or None.
template <typename T>
boost::python::object MakeObject(const T* engine_object)
{
    auto* object = engine_object ? static_cast<PyObject*>(engine_object->GetScriptObject()) : nullptr;
    return boost::python::object(boost::python::handle<>(boost::python::borrowed(object ? object : Py_None)));
}

/// Takes a reference of its own.
inline boost::python::object MakeObject(PyObject* object)
{
    return boost::python::object(boost::python::handle<>(boost::python::borrowed(object)));
}

/// Raises an error in the script that called.
[[noreturn]] void Throw(PyObject* type, const char* message);

/// Calls into scripts, and the error report when one fails.
class Utilities {
public:
    // Members of a dict are its entries, those of any other object its attributes.

    static bool IsCallable(PyObject* object, const char* method_name);
    /// A new reference, or null after the error was logged. The error stays pending for the caller.
    static PyObject* PythonCall(PyObject* object, const char* method_name, PyObject* arguments);
    /// Drops the result; false when the call failed.
    static bool Call(PyObject* object, const char* method_name, PyObject* arguments);

    /// Takes the pending error and returns its text. Throws when there is none.
    static String PythonException();
    /// Takes the pending error to the engine's log, line by line.
    static void LogPythonException();
    /// Logs the pending error, and clears it or leaves it to the caller.
    static void PrintError(bool clear);

    /// False, with the variant as it was, for anything but a float, an int or a str.
    static bool ConvertToVariant(Variant& variant, PyObject* object);
};

} // namespace Folio::Core::Python
