#pragma once

#include "scripting/document/Utilities.h"

namespace Folio::Core::Python {

/// An engine object that a script holds, kept alive by its script object. One without a script object counts as
/// none: nobody would keep it.
template <typename T>
class KeptObject {
public:
    KeptObject(T* engine_object = nullptr)
        : script_object(MakeObject(engine_object)), engine_object(script_object.is_none() ? nullptr : engine_object)
    {
    }

    T* operator->() const { return engine_object; }
    T* Get() const { return engine_object; }
    const boost::python::object& GetScriptObject() const { return script_object; }
    /// For the collector.
    int Traverse(visitproc visit, void* arg) const
    {
        Py_VISIT(script_object.ptr());
        return 0;
    }

    bool operator==(const KeptObject& other) const { return engine_object == other.engine_object; }

private:
    boost::python::object script_object;
    T* engine_object;
};

} // namespace Folio::Core::Python
