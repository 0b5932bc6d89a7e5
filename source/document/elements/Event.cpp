/*
 * Keeps two sets of parameters: the dispatched ones, and the ones that listeners read, whose mouse
 * position is rewritten for an element's own plane.
 */
#include "document/elements/Event.h"

#include "document/elements/Element.h"
#include "document/elements/EventInstancer.h"

namespace Folio::Core {

Event::Event() = default;

Event::Event(Element* target, const String& type, const Dictionary& parameters, bool interruptible)
    : type(type), parameters(parameters), target_element(target), dispatched_parameters(parameters),
      interruptible(interruptible)
{
}

void Event::Steal()
{
    StopPropagation();
    // Runs even when the event is not interruptible and the stop above had no effect.
    if (on_steal)
        on_steal(this);
}

void Event::ProjectMouse(Element* element)
{
    if (!element) {
        parameters = dispatched_parameters;
        return;
    }
    const auto has_mouse = [](const Dictionary& values) { return values.Get("mouse_x") && values.Get("mouse_y"); };
    if (!has_mouse(parameters) || !has_mouse(dispatched_parameters))
        return;
    // Starts from the dispatched position, not the last projected one, so that projecting for one
    // element and then another does not apply both transforms.
    const Vector2f mouse(dispatched_parameters.Get<float>("mouse_x", 0),
                         dispatched_parameters.Get<float>("mouse_y", 0));
    const Vector2f projected = element->Project(mouse);
    parameters.Set("mouse_x", projected.x);
    parameters.Set("mouse_y", projected.y);
}

void Event::OnReferenceDeactivate()
{
    if (instancer)
        instancer->ReleaseEvent(this);
}

} // namespace Folio::Core
