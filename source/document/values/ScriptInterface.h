#pragma once

#include "document/values/ReferenceCountable.h"

namespace Folio::Core {

/// What scripts can hold: elements, contexts and events.
class ScriptInterface : public ReferenceCountable {
public:
    ScriptInterface() : ReferenceCountable(1) {}

    /// The script object that stands for this one already, or null.
    virtual void* GetScriptObject() const { return nullptr; }
};

} // namespace Folio::Core
