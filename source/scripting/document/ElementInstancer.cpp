/*
 * Creates elements for a tag by calling a script class with the tag's name. InstanceElement takes
 * the C++ element out of the new script object and passes a reference to the engine; if that
 * fails, it prints the error and returns null.
 */
#include "scripting/document/ElementInstancer.h"

#include "document/elements/Element.h"
#include "document/elements/Factory.h"
#include "scripting/document/Collector.h"
#include "scripting/document/Utilities.h"

namespace python = boost::python;

namespace Folio::Core::Python {

ElementInstancer::ElementInstancer(PyObject* script_class) : script_class(python::borrowed(script_class)) {}

Element* ElementInstancer::InstanceElement(Element*, const String& tag, const Dictionary&)
{
    const python::handle<> instance(
        python::allow_null(PyObject_CallFunction(script_class.get(), const_cast<char*>("s"), tag.CString())));
    Element* element = instance ? GetHeld<Element>(instance.get()) : nullptr;
    if (!element) {
        // A failed call has left its own error pending. An object without an element has not, so
        // one is set here for the code below to print.
        if (instance)
            PyErr_Format(PyExc_TypeError, "The class for \"%s\" made no element", tag.CString());
        // The interpreter's printer obeys a script that asks for the end of the program.
        if (PyErr_ExceptionMatches(PyExc_SystemExit))
            Utilities::PrintError(true);
        else
            PyErr_Print();
        return nullptr;
    }
    // The instance handle lets go when the function returns. The reference taken here outlives it
    // and passes to the caller; without it the new element would die on the way out.
    return Share(element).Release();
}

void ElementInstancer::Register(const String& tag, PyObject* script_class)
{
    Factory::RegisterElementInstancer(tag, Adopt(new ElementInstancer(script_class)).Get());
}

} // namespace Folio::Core::Python
