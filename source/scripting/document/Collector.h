#pragma once

#include <boost/python/object/find_instance.hpp>
#include <boost/python/object/instance.hpp>
#include <boost/python/type_id.hpp>

#include <functional>

/// Shows the interpreter's garbage collector what script objects of the document engine hold.
///
/// Pages are full of reference cycles: an element's listener is a function that knows the element, an object kept as an
/// attribute of an element points back to it, a page's namespace holds the page. Many run through the engine, where the
/// collector can't look by itself, and a book that is read for an hour would keep every page it has shown.
///
/// Each visit stands for one reference that the object really owns: the collector takes what it has counted in full for
/// garbage. What is left out only lives longer.
namespace Folio::Core::Python {

/// The engine object inside a script object; null while that is being made.
template <typename T>
T* GetHeld(PyObject* script_object)
{
    return static_cast<T*>(boost::python::objects::find_instance_impl(script_object, boost::python::type_id<T>()));
}

/// Visits the script's own attributes, and then what `traverse` visits: a member of T, or a function that gets a T
/// first.
template <typename T, auto traverse>
int TraverseScriptObject(PyObject* self, visitproc visit, void* arg)
{
    Py_VISIT(reinterpret_cast<boost::python::objects::instance<>*>(self)->dict);
    const T* held = GetHeld<T>(self);
    return held ? std::invoke(traverse, *held, visit, arg) : 0;
}

/// For a class and all that derive from it. `clear` breaks the cycles that run through T alone.
template <typename T, auto traverse>
void ShowToCollector(PyObject* script_class, inquiry clear = nullptr)
{
    auto* type = reinterpret_cast<PyTypeObject*>(script_class);
    type->tp_traverse = &TraverseScriptObject<T, traverse>;
    type->tp_clear = clear;
}

} // namespace Folio::Core::Python
