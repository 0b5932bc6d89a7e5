#pragma once

#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"

namespace Folio::Core {

class Context;

/// Makes contexts, and takes them back when their last reference goes.
class ContextInstancer : public ReferenceCountable {
public:
    virtual Context* InstanceContext(const String& name) = 0;
    virtual void ReleaseContext(Context* context) = 0;
    virtual void Release() = 0;

    void OnReferenceDeactivate() override { Release(); }
};

class ContextInstancerDefault : public ContextInstancer {
public:
    Context* InstanceContext(const String& name) override;
    void ReleaseContext(Context* context) override;
    void Release() override;
};

} // namespace Folio::Core
