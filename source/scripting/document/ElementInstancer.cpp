#include "scripting/document/ElementInstancer.h"

#include "document/elements/Element.h"
#include "document/elements/Factory.h"

#include <boost/python/extract.hpp>

namespace python = boost::python;

namespace Folio::Core::Python {

ElementInstancer::ElementInstancer(PyObject* script_class) : script_class(python::borrowed(script_class)) {}

Element* ElementInstancer::InstanceElement(Element*, const String& tag, const Dictionary&)
{
    try {
        const python::handle<> instance(
            PyObject_CallFunction(script_class.get(), const_cast<char*>("s"), tag.CString()));
        Element* element = &python::extract<Element&>(instance.get())();
        element->AddReference(); // the caller's
        return element;
    } catch (const python::error_already_set&) {
        PyErr_Print();
        return nullptr;
    }
}

void ElementInstancer::Register(const String& tag, PyObject* script_class)
{
    Factory::RegisterElementInstancer(tag, new ElementInstancer(script_class))->RemoveReference();
}

} // namespace Folio::Core::Python
