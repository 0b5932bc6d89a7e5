#pragma once

#include "document/elements/Element.h"
#include "scripting/HeldObject.h"
#include "scripting/document/Release.h"

#include <Python.h>

namespace Folio::Core::Python {

/// An element that lives inside its script object, and exactly as long as somebody holds either of them.
///
/// Every reference that the engine takes is one more reference to the script object, whose reference count decides. So
/// the last RemoveReference may destroy the element before it returns: nobody touches it afterwards.
///
/// `T` is the element class; Boost.Python builds the wrapper in the place of `T` (its "held type") and passes the
/// script object first.
template <typename T>
class ElementWrapper : public T {
public:
    ElementWrapper(PyObject* script_object, const String& tag) : T(tag), script_object(script_object)
    {
        // A new element counts its creator, who holds the script object instead.
        ReferenceCountable::RemoveReference();
        for (int i = ReferenceCountable::GetReferenceCount(); i > 0; --i)
            Py_INCREF(script_object);
    }
    ~ElementWrapper() noexcept override {}

    int GetReferenceCount() override { return int(Py_REFCNT(script_object)); }
    void AddReference() override
    {
        Py_INCREF(script_object);
        ReferenceCountable::AddReference();
    }
    void RemoveReference() override
    {
        PyObject* const held = script_object;
        ReferenceCountable::RemoveReference();
        ReleaseScriptObject(held);
    }
    /// The script object's count decides.
    void OnReferenceDeactivate() override {}
    void* GetScriptObject() const override { return script_object; }

private:
    PyObject* const script_object; // contains this element
    tessel::python::HeldObject held_object;
};

} // namespace Folio::Core::Python
