#pragma once

#include <boost/python/return_by_value.hpp>
#include <boost/python/return_value_policy.hpp>
#include <boost/python/to_python_converter.hpp>

namespace Folio::Core::Python {

/// An engine object reaches scripts as the script object that it has, or as None.
template <typename T>
struct ConverterScriptObject {
    static PyObject* convert(T* engine_object)
    {
        auto* object = engine_object ? static_cast<PyObject*>(engine_object->GetScriptObject()) : nullptr;
        return boost::python::incref(object ? object : Py_None);
    }
    static void Register() { boost::python::to_python_converter<T*, ConverterScriptObject>(); }
};

/// The result policy of everything that returns a pointer to an engine object.
using ScriptObjectResult = boost::python::return_value_policy<boost::python::return_by_value>;

/// Texts, variants and engine objects, to scripts and back.
void RegisterPythonConverters();

} // namespace Folio::Core::Python
