/*
 * Fits the slider of the base class to a form control by adding keys, looks for focus and
 * disabling, and its own listeners. Initialise makes the parts and then listens; Dismantle undoes
 * both. Mouse events go on to the base class, while arrow keys take the same line steps and place
 * the bar by the answer.
 */
#include "controls/forms/WidgetSlider.h"

#include "controls/forms/ElementFormControl.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/Input.h"

namespace Folio::Controls {

using namespace Core;

namespace {

struct {
    const char* event;
    bool capture;
} constexpr CONTROL_EVENTS[] = {{"blur", false}, {"focus", false}, {"keydown", true}};

} // namespace

WidgetSlider::WidgetSlider(ElementFormControl* control) : Core::WidgetSlider(control), control(control) {}

WidgetSlider::~WidgetSlider() noexcept
{
    StopListening();
}

bool WidgetSlider::Initialise()
{
    if (!Core::WidgetSlider::Initialise(HORIZONTAL))
        return false;
    // Only after the base class has made its parts, so that a failed start adds none of these
    // listeners.
    for (const auto& [event, capture] : CONTROL_EVENTS)
        control->AddEventListener(event, this, capture);
    return true;
}

void WidgetSlider::Dismantle()
{
    StopListening();
    for (Element* part : GetParts())
        control->RemoveChild(part);
}

void WidgetSlider::StopListening()
{
    for (const auto& [event, capture] : CONTROL_EVENTS)
        control->RemoveEventListener(event, this, capture);
}

void WidgetSlider::GetDimensions(Vector2f& dimensions) const
{
    dimensions = GetOrientation() == VERTICAL ? Vector2f(16, 256) : Vector2f(256, 16);
}

void WidgetSlider::FormatElements()
{
    const Vector2f content = control->GetBox().GetSize();
    // The base class takes a length that includes the control's own edges.
    Box box;
    // Built only for its edges: a content length of 200 and edges of 10 in all make a length of
    // 210.
    ElementUtilities::BuildBox(box, {content.x, content.x}, control);
    Core::WidgetSlider::FormatElements(content, false, content[GetAxis()] + GetEdges(box));
    UpdateDisabledLook();
}

void WidgetSlider::UpdateDisabledLook()
{
    for (Element* part : GetParts()) {
        if (part)
            part->SetPseudoClass("disabled", control->IsDisabled());
    }
}

void WidgetSlider::ProcessEvent(Event& event)
{
    // What ends a state counts even when disabled: an arrow that is held would repeat for ever.
    const bool ends_state = event == "mouseup" || event == "mouseout" || event == "blur";
    if (control->IsDisabled() && !ends_state)
        return;

    // Focus and blur are kept from the base class. They only change the look of the bar, and only
    // when they are the control's own.
    if (event == "keydown")
        PressKey(event.GetParameter<int>("key_identifier", 0));
    else if (event != "focus" && event != "blur")
        Core::WidgetSlider::ProcessEvent(event);
    else if (event.GetTargetElement() == control)
        GetBar()->SetPseudoClass("focus", event == "focus");
}

void WidgetSlider::PressKey(int key)
{
    // The steps are virtual, so a derived slider such as WidgetSliderInput moves by its own step.
    const bool vertical = GetOrientation() == VERTICAL;
    if (key == (vertical ? Input::KI_UP : Input::KI_LEFT))
        SetBarPosition(OnLineDecrement());
    else if (key == (vertical ? Input::KI_DOWN : Input::KI_RIGHT))
        SetBarPosition(OnLineIncrement());
}

} // namespace Folio::Controls
