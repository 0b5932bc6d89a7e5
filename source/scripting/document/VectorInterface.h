#pragma once

#include "scripting/document/Utilities.h"

#include <boost/python/class.hpp>

#include <algorithm>
#include <limits>
#include <vector>

namespace Folio::Core::Python {

/// Registers a list class. Negative indexes count from the end; writing past the end makes the list longer.
///
/// Scripts pass items as `Argument`, and see them through the converter registered for `Item`.
template <typename Item, typename Argument>
class VectorInterface {
public:
    using Vector = std::vector<Item>;

    explicit VectorInterface(const char* class_name) : definition(class_name)
    {
        definition.def("__len__", &Len)
            .def("__setitem__", &SetItem)
            .def("__delitem__", &DelItem)
            .def("__getitem__", &GetItem)
            .def("__contains__", &Contains);
    }

    PyObject* GetClass() const { return definition.ptr(); }

private:
    static int Len(const Vector& items) { return int(items.size()); }

    static boost::python::object GetItem(const Vector& items, int index)
    {
        return boost::python::object(items[CheckedPlace(items, index, Len(items))]);
    }

    static void SetItem(Vector& items, int index, Argument item)
    {
        const int place = CheckedPlace(items, index, std::numeric_limits<int>::max());
        if (place >= Len(items))
            items.resize(size_t(place) + 1);
        items[place] = item;
    }

    static void DelItem(Vector& items, int index)
    {
        items.erase(items.begin() + CheckedPlace(items, index, Len(items)));
    }

    static bool Contains(const Vector& items, Argument item)
    {
        return std::find(items.begin(), items.end(), Item(item)) != items.end();
    }

    static int CheckedPlace(const Vector& items, int index, int end)
    {
        const int place = index < 0 ? index + Len(items) : index;
        if (place < 0 || place >= end)
            Throw(PyExc_IndexError, String(32, "Invalid index %d", place).CString());
        return place;
    }

    boost::python::class_<Vector> definition;
};

} // namespace Folio::Core::Python
