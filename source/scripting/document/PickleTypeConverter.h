/*
 * Lets Boost.Python pickle a type that TypeConverter can turn into a String and back; unpickling
 * makes a default value first, which setstate then fills from the text.
 */
#pragma once

#include "document/values/TypeConverter.h"

#include <boost/python/extract.hpp>
#include <boost/python/object/pickle_support.hpp>
#include <boost/python/str.hpp>
#include <boost/python/tuple.hpp>

namespace Folio::Core::Python {

/// Pickles a value as its text.
template <typename T>
struct PickleTypeConverter : boost::python::pickle_suite {
    static boost::python::tuple getstate(const T& value)
    {
        String text;
        TypeConverter<T, String>::Convert(value, text);
        return boost::python::make_tuple(text);
    }

    static void setstate(T& value, boost::python::tuple state)
    {
        if (boost::python::len(state) != 1) {
            // The state is wrapped in a tuple of its own, since "%" would otherwise take its items
            // as separate arguments.
            const boost::python::object message =
                boost::python::str("expected 1-item tuple in call to __setstate__; got %s") %
                boost::python::make_tuple(state);
            PyErr_SetObject(PyExc_ValueError, message.ptr());
            throw boost::python::error_already_set();
        }
        TypeConverter<String, T>::Convert(boost::python::extract<String>(state[0]), value);
    }

    // Without this, Boost.Python refuses to pickle an instance whose __dict__ is not empty.
    static bool getstate_manages_dict() { return true; }
};

} // namespace Folio::Core::Python
