#pragma once

#include "document/elements/ElementInstancer.h"

#include <boost/python/handle.hpp>

namespace Folio::Core::Python {

/// Makes elements by calling a script class with the tag: one of ours, or one that a script derived from them.
///
/// A class that fails costs the element, never the page: its error is printed.
class ElementInstancer : public Core::ElementInstancer {
public:
    explicit ElementInstancer(PyObject* script_class);

    Element* InstanceElement(Element* parent, const String& tag, const Dictionary& attributes) override;
    /// The element dies with its script object.
    void ReleaseElement(Element*) override {}
    void Release() override { delete this; }

    /// Leaves the factory as the only owner of a new instancer.
    static void Register(const String& tag, PyObject* script_class);

private:
    boost::python::handle<> script_class;
};

} // namespace Folio::Core::Python
