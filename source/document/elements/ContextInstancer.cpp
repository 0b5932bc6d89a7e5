/*
 * Creates contexts with new and deletes them when they are handed back. Release deletes the
 * instancer itself, so that too must come from new.
 */
#include "document/elements/ContextInstancer.h"

#include "document/elements/Context.h"

namespace Folio::Core {

Context* ContextInstancerDefault::InstanceContext(const String& name)
{
    return new Context(name);
}

void ContextInstancerDefault::ReleaseContext(Context* context)
{
    delete context;
}

void ContextInstancerDefault::Release()
{
    delete this;
}

} // namespace Folio::Core
