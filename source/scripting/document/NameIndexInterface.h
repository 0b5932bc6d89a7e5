#pragma once

#include "scripting/document/Utilities.h"

#include <boost/python/class.hpp>
#include <boost/python/extract.hpp>

namespace Folio::Core::Python {

/// Registers a proxy class whose items scripts find by name or by number; a negative number counts from the end. An
/// unknown name gives None.
template <typename Proxy, int (*GetLength)(const Proxy&), boost::python::object (*GetByIndex)(const Proxy&, int),
          boost::python::object (*GetByName)(const Proxy&, const String&)>
class NameIndexInterface {
public:
    static void InitialisePythonInterface(const char* class_name)
    {
        boost::python::class_<Proxy>(class_name, boost::python::no_init)
            .def("__getitem__", &GetItem)
            .def("__len__", GetLength);
    }

private:
    static boost::python::object GetItem(const Proxy& proxy, const boost::python::object& key)
    {
        if (PyString_Check(key.ptr()))
            return GetByName(proxy, PyString_AS_STRING(key.ptr()));
        if (!PyInt_Check(key.ptr()))
            Throw(PyExc_KeyError, "Invalid key.");

        const long length = GetLength(proxy), given = PyInt_AS_LONG(key.ptr());
        const long index = given < 0 ? given + length : given;
        if (index < 0 || index >= length)
            Throw(PyExc_IndexError, "Index out of range.");
        return GetByIndex(proxy, int(index));
    }
};

} // namespace Folio::Core::Python
