#pragma once

#include "document/elements/ElementReference.h"
#include "document/values/Dictionary.h"
#include "document/values/ScriptInterface.h"
#include "document/values/String.h"

#include <functional>

namespace Folio::Core {

class Element;
class EventInstancer;

/// One event on its way through the tree: down to its target (capture), at it, and up again (bubble).
///
/// Scripts may keep an event long after its dispatch, so it holds counted references to its elements. Beyond
/// stopping an event, a listener can steal it: whoever dispatched it learns that, and the context takes it to mean
/// that a touch now belongs to one element alone.
class Event : public ScriptInterface {
public:
    enum EventPhase { PHASE_UNKNOWN, PHASE_CAPTURE, PHASE_TARGET, PHASE_BUBBLE };
    using StealAction = std::function<void(Event*)>;

    Event();
    Event(Element* target, const String& type, const Dictionary& parameters, bool interruptible);

    const String& GetType() const { return type; }
    bool operator==(const String& other) const { return type == other; }
    bool operator==(const char* other) const { return type == other; }
    bool operator!=(const String& other) const { return !(type == other); }
    bool operator!=(const char* other) const { return !(type == other); }

    Element* GetTargetElement() const { return *target_element; }
    Element* GetCurrentElement() const { return *current_element; }
    void SetCurrentElement(Element* element) { current_element = element; }
    EventPhase GetPhase() const { return phase; }
    void SetPhase(EventPhase new_phase) { phase = new_phase; }

    bool IsPropagating() const { return !stopped; }
    /// Without effect on an event that is not interruptible.
    void StopPropagation() { stopped = stopped || interruptible; }
    void Steal();
    void SetOnSteal(const StealAction& action) { on_steal = action; }

    const Dictionary& GetParameters() const { return parameters; }
    template <typename T>
    T GetParameter(const String& name, const T& default_value) const
    {
        return parameters.Get<T>(name, default_value);
    }

    /// Turns "mouse_x" and "mouse_y" into a point of the element's own plane; null gives back the dispatched ones.
    void ProjectMouse(Element* element);

    void SetInstancer(EventInstancer* new_instancer) { instancer = new_instancer; }
    void OnReferenceDeactivate() override;

protected:
    String type;
    Dictionary parameters;
    ElementReference target_element;
    ElementReference current_element;

private:
    Dictionary dispatched_parameters;
    bool interruptible = false;
    bool stopped = false;
    EventPhase phase = PHASE_UNKNOWN;
    EventInstancer* instancer = nullptr;
    StealAction on_steal;
};

} // namespace Folio::Core
