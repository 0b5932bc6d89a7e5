#pragma once

#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"

namespace Folio::Core {

class Dictionary;
class Element;
class Event;
class EventListener;

/// Makes events, and takes them back when their last reference goes.
class EventInstancer : public ReferenceCountable {
public:
    virtual Event* InstanceEvent(Element* target, const String& name, const Dictionary& parameters,
                                 bool interruptible) = 0;
    virtual void ReleaseEvent(Event* event) = 0;
    virtual void Release() = 0;

    void OnReferenceDeactivate() override { Release(); }
};

class EventInstancerDefault : public EventInstancer {
public:
    Event* InstanceEvent(Element* target, const String& name, const Dictionary& parameters,
                         bool interruptible) override;
    void ReleaseEvent(Event* event) override;
    void Release() override;
};

/// Makes the listeners of event attributes ("onclick" and the like) from their text. Only a script layer has one.
class EventListenerInstancer : public ReferenceCountable {
public:
    virtual EventListener* InstanceEventListener(const String& value, Element* element) = 0;
    virtual void Release() = 0;

    void OnReferenceDeactivate() override { Release(); }
};

} // namespace Folio::Core
