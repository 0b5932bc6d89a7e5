#include "scripting/document/Wrapper.h"

#include "document/values/Assert.h"
#include "scripting/document/Release.h"

namespace Folio::Core::Python {

Wrapper::Wrapper(PyObject* instance, const String& name) : Context(name)
{
    // A new context counts its creator, who holds the script object instead.
    ReferenceCountable::RemoveReference();
    for (int i = ReferenceCountable::GetReferenceCount(); i > 0; --i)
        Py_INCREF(instance);
    script_object = instance;
}

Wrapper::~Wrapper() noexcept
{
    FOLIO_ASSERTMSG(Py_REFCNT(script_object) == 0,
                    "Python object being cleared up prematurely, reference count not 0.");
    FOLIO_ASSERTMSG(ReferenceCountable::GetReferenceCount() == 0, "FOLIO_ASSERT(this->T::GetReferenceCount() == 0)");
    script_object = nullptr;
    while (ReferenceCountable::GetReferenceCount() > 0)
        ReferenceCountable::RemoveReference();
}

int Wrapper::GetReferenceCount()
{
    return int(Py_REFCNT(script_object));
}

void Wrapper::AddReference()
{
    Py_INCREF(script_object);
    Context::AddReference();
}

void Wrapper::RemoveReference()
{
    PyObject* const held = script_object;
    Context::RemoveReference();
    ReleaseScriptObject(held);
}

void Wrapper::OnReferenceDeactivate()
{
    if (script_object)
        Context::OnReferenceDeactivate();
}

} // namespace Folio::Core::Python
