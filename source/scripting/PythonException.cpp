/*
 * Empties the interpreter's error slot and renders type, value and traceback through the script
 * library's own `traceback.format_exception`, joined into one text.
 */
#include "scripting/PythonException.h"

#include <boost/python/extract.hpp>
#include <boost/python/handle.hpp>
#include <boost/python/import.hpp>
#include <boost/python/object.hpp>
#include <boost/python/str.hpp>

#include <stdexcept>

namespace python = boost::python;

std::string pythonException()
{
    PyObject *type, *value, *traceback;
    PyErr_Fetch(&type, &value, &traceback);
    PyErr_NormalizeException(&type, &value, &traceback);
    if (!type)
        throw std::runtime_error("Method processException() was called without exception");

    // PyErr_Fetch hands over its references, so each handle takes one without adding; a part that
    // is missing becomes None, with a reference of its own.
    const auto owned = [](PyObject* part) {
        return python::object(python::handle<>(part ? part : python::incref(Py_None)));
    };
    const python::object error = owned(value), kind = owned(type), trace = owned(traceback);
    if (!value)
        return python::extract<std::string>(python::str(kind));
    const python::object lines = python::import("traceback").attr("format_exception")(kind, error, trace);
    return python::extract<std::string>(python::str("").join(lines));
}
