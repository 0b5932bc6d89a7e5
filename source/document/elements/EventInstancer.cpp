/*
 * Pairs new with delete for plain events; the instancer deletes itself too, so it must be made
 * with new and not touched after Release.
 */
#include "document/elements/EventInstancer.h"

#include "document/elements/Event.h"

namespace Folio::Core {

Event* EventInstancerDefault::InstanceEvent(Element* target, const String& name, const Dictionary& parameters,
                                            bool interruptible)
{
    return new Event(target, name, parameters, interruptible);
}

void EventInstancerDefault::ReleaseEvent(Event* event)
{
    delete event;
}

void EventInstancerDefault::Release()
{
    delete this;
}

} // namespace Folio::Core
