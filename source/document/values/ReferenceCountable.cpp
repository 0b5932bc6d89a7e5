/*
 * Counts the holders of each object and calls a virtual hook when the count leaves or reaches 0,
 * so a derived class decides what the last release means. Apart from the count in each object, a
 * tally shared by the whole program follows construction and destruction and feeds the leak
 * report.
 */
#include "document/values/ReferenceCountable.h"

#include "document/values/Log.h"

#include <exception>
#include <stdexcept>

namespace Folio::Core {

namespace {
int live_objects = 0;
}

ReferenceCountable::ReferenceCountable(int initial_count) : reference_count(initial_count)
{
    ++live_objects;
}

ReferenceCountable::ReferenceCountable(const ReferenceCountable&) : ReferenceCountable(1) {}

ReferenceCountable& ReferenceCountable::operator=(const ReferenceCountable&)
{
    FOLIO_ERRORMSG("Attempting to copy a reference counted object. This is not advisable.");
    return *this;
}

ReferenceCountable::~ReferenceCountable() noexcept(false)
{
    // Lowered before the check, so the tally stays right even when the destructor throws.
    --live_objects;
    // An object whose constructor failed still has its first count, and a second exception would end the program.
    if (reference_count != 0 && std::uncaught_exceptions() == 0)
        throw std::runtime_error("reference_count != 0");
}

int ReferenceCountable::GetReferenceCount()
{
    return reference_count;
}

void ReferenceCountable::AddReference()
{
    if (++reference_count == 1)
        OnReferenceActivate();
}

void ReferenceCountable::RemoveReference()
{
    FOLIO_ASSERT(reference_count > 0);
    // The hook may delete the object, as Stream's does, so nothing here may touch a member after
    // it.
    if (--reference_count == 0)
        OnReferenceDeactivate();
}

void ReferenceCountable::DumpLeakReport()
{
    if (live_objects > 0)
        Log::Message(Log::Warning, "%d %s still allocated.", live_objects, live_objects == 1 ? "object" : "objects");
}

void ReferenceCountable::OnReferenceActivate() {}
void ReferenceCountable::OnReferenceDeactivate() {}

} // namespace Folio::Core
