#pragma once

#include "document/elements/Context.h"
#include "scripting/HeldObject.h"

#include <Python.h>

namespace Folio::Core::Python {

/// A context that lives inside its script object. As with elements, each reference of the engine is one more reference
/// to that object, whose reference count decides.
class Wrapper : public Context {
public:
    Wrapper(PyObject* script_object, const String& name);
    ~Wrapper() noexcept override;

    /// That of the script object.
    int GetReferenceCount() override;
    void AddReference() override;
    /// May destroy the context before it returns.
    void RemoveReference() override;
    void OnReferenceDeactivate() override;
    void* GetScriptObject() const override { return script_object; }

private:
    PyObject* script_object = nullptr; // contains this context
    tessel::python::HeldObject held_object;
};

} // namespace Folio::Core::Python
