/*
 * Gives an input element its behaviour for each value of "type". The element owns one such object
 * and forwards its hooks to it; text and range pass them on to a widget, while check boxes and
 * radio buttons keep their state in the attribute "checked". A click there only edits the
 * attribute, and OnAttributeChange does the rest: the pseudo-class, the radio set and the "change"
 * event. A submit button passes a click to its form, and a plain button relies on a listener at
 * the document to stop clicks while it is disabled.
 */
#include "controls/forms/InputTypes.h"

#include "controls/ElementHelpers.h"
#include "controls/forms/ElementForm.h"
#include "controls/forms/ElementFormControlInput.h"
#include "controls/text/WidgetTextInputs.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementUtilities.h"

namespace Folio::Controls {

using namespace Core;

namespace {

bool IsInputOfType(const Element* element, const char* type)
{
    // The cast gives null for a null element too, so the attribute is read from real inputs only.
    // A missing "type" counts as "text".
    return dynamic_cast<const ElementFormControlInput*>(element) &&
           element->GetAttribute<String>("type", "text") == type;
}

/// One listener without state serves all buttons, so that neither a button nor a document has to outlive the other.
class DisabledButtonFilter : public EventListener {
public:
    static DisabledButtonFilter& Shared()
    {
        static auto* const filter = new DisabledButtonFilter; // documents may live until the process ends
        return *filter;
    }

    void ProcessEvent(Event& event) override
    {
        const Element* target = event.GetTargetElement();
        if ((event == "click" || event == "dblclick") && IsInputOfType(target, "button") &&
            target->HasAttribute("disabled"))
            event.StopPropagation();
    }
};

} // namespace

String InputType::GetValue() const
{
    return element->GetAttribute<String>("value", "");
}

bool InputType::IsEnabledClick(const Event& event) const
{
    // Check box, radio and submit button ask this before they act on an event.
    return event == "click" && !element->IsDisabled();
}

// Text and password

InputTypeText::InputTypeText(ElementFormControlInput* element, Visibility visibility) : InputType(element)
{
    if (visibility == VISIBLE)
        widget = std::make_unique<WidgetTextInputSingleLine>(element);
    else
        widget = std::make_unique<WidgetTextInputSingleLinePassword>(element);
}

InputTypeText::~InputTypeText() = default;

int InputTypeText::GetCursorIndex() const
{
    return widget->GetCursorIndex();
}

bool InputTypeText::GetIntrinsicDimensions(Vector2f& dimensions)
{
    dimensions.x = element->GetWidthOfColumns(element->GetAttribute<int>("size", 20));
    dimensions.y = ElementUtilities::GetFontSize(element) + 2.0f;
    return true;
}

void InputTypeText::VisitParts(const PartVisitor& visit) const
{
    widget->VisitParts(visit);
}

void InputTypeText::OnUpdate()
{
    widget->OnUpdate();
}

void InputTypeText::OnRender()
{
    widget->OnRender();
}

bool InputTypeText::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    if (changed_attributes.count("maxlength"))
        widget->SetMaxLength(element->GetAttribute<int>("maxlength", -1));
    if (changed_attributes.count("help"))
        widget->SetHelp(element->GetAttribute<String>("help", ""));
    if (changed_attributes.count("value"))
        widget->SetValue(GetValue());
    // GetIntrinsicDimensions reads "size", so a new one needs a layout.
    return !changed_attributes.count("size") && !changed_attributes.count("help");
}

void InputTypeText::OnPropertyChange(const PropertyNameList& changed_properties)
{
    widget->OnPropertyChange(changed_properties);
}

void InputTypeText::Dismantle()
{
    widget->Dismantle();
}

// Check box and radio button

bool InputTypeCheckbox::IsChecked() const
{
    return element->HasAttribute("checked");
}

bool InputTypeCheckbox::GetIntrinsicDimensions(Vector2f& dimensions)
{
    dimensions = {16, 16};
    return true;
}

bool InputTypeCheckbox::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    if (!changed_attributes.count("checked"))
        return true;
    const bool checked = IsChecked();
    element->SetPseudoClass("checked", checked);
    // A radio button unchecks the others here, so that handlers of its own "change" find the set
    // already settled.
    if (checked)
        OnCheck();
    // The event carries the value when checked and an empty string when unchecked.
    Announce(*element, "change", "value", checked ? GetValue() : String());
    return true;
}

void InputTypeCheckbox::ProcessEvent(Event& event)
{
    if (!IsEnabledClick(event))
        return;
    if (IsChecked())
        element->RemoveAttribute("checked");
    else
        element->SetAttribute("checked", String());
}

void InputTypeRadio::OnChildAdd()
{
    // A button that was checked before it had a parent found no form then, so its set is settled
    // now.
    if (IsChecked())
        PopRadioSet();
}

void InputTypeRadio::ProcessEvent(Event& event)
{
    if (IsEnabledClick(event))
        element->SetAttribute("checked", String());
}

void InputTypeRadio::PopRadioSet()
{
    // Without a form the buttons do not affect each other.
    auto* form = FindAncestor<ElementForm>(*element);
    if (!form)
        return;
    ElementList inputs;
    form->GetElementsByTagName(inputs, "input");
    // Each "change" runs handlers, which may remove the others.
    for (const ElementReference& input : std::vector<ElementReference>(inputs.begin(), inputs.end())) {
        // Unchecking the others does not lead back here, since OnCheck runs for checked buttons
        // only. Radio buttons without a name share the empty name and so form a set.
        if (input != element && IsInputOfType(*input, "radio") &&
            input->GetAttribute<String>("name", "") == element->GetName())
            input->RemoveAttribute("checked");
    }
}

// Range

InputTypeRange::InputTypeRange(ElementFormControlInput* element) : InputType(element), widget(element)
{
    widget.Initialise();
}

String InputTypeRange::GetValue() const
{
    // Taken from the slider and not from the attribute; 2.5 becomes "2.500000".
    return String(64, "%f", widget.GetValue());
}

bool InputTypeRange::GetIntrinsicDimensions(Vector2f& dimensions)
{
    widget.GetDimensions(dimensions);
    return true;
}

void InputTypeRange::OnUpdate()
{
    // The flag starts as true, so the first update lays the parts out; later only a change of
    // "orientation" asks for it.
    if (std::exchange(format_due, false))
        widget.FormatElements();
    widget.Update();
}

bool InputTypeRange::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    const bool turned = changed_attributes.count("orientation");
    if (turned) {
        const bool horizontal = element->GetAttribute<String>("orientation", "horizontal") == "horizontal";
        widget.SetOrientation(horizontal ? WidgetSlider::HORIZONTAL : WidgetSlider::VERTICAL);
        format_due = true;
    }
    if (changed_attributes.count("disabled"))
        widget.UpdateDisabledLook();
    if (changed_attributes.count("step"))
        widget.SetStep(element->GetAttribute<float>("step", 1));
    if (changed_attributes.count("min"))
        widget.SetMinValue(element->GetAttribute<float>("min", 0));
    if (changed_attributes.count("max"))
        widget.SetMaxValue(element->GetAttribute<float>("max", 100));
    // Last, so that the value meets the new range: with "max" 200 and "value" 150 set together, it
    // would otherwise arrive while the limit is still the old one.
    if (changed_attributes.count("value"))
        widget.SetValue(element->GetAttribute<float>("value", 0));
    return !turned;
}

void InputTypeRange::ProcessEvent(Event& event)
{
    if (event == "resize" && event.GetTargetElement() == element)
        widget.FormatElements();
}

// Buttons

void InputTypeSubmit::ProcessEvent(Event& event)
{
    // IsSubmitted is false for this type, so the pressed button hands its name and value to the
    // form itself. Outside a form the click does nothing.
    if (auto* form = IsEnabledClick(event) ? FindAncestor<ElementForm>(*element) : nullptr)
        form->Submit(element->GetName(), GetValue());
}

InputTypeButton::InputTypeButton(ElementFormControlInput* element) : InputType(element)
{
    // The element may have no document yet; OnUpdate and OnChildAdd try again.
    WatchDocument();
}

void InputTypeButton::ProcessEvent(Event& event)
{
    // At the element itself, this keeps the click of a disabled button from going on to its
    // ancestors.
    DisabledButtonFilter::Shared().ProcessEvent(event);
}

void InputTypeButton::WatchDocument()
{
    Element* document = element->GetOwnerDocument();
    // The document is stored even when it is null, so a button seen without one registers again
    // when it comes back.
    if (std::exchange(watched_document, document) == document || !document)
        return;
    for (const char* event : {"click", "dblclick"}) {
        // Another button may have added it already.
        document->RemoveEventListener(event, &DisabledButtonFilter::Shared(), true);
        document->AddEventListener(event, &DisabledButtonFilter::Shared(), true);
    }
}

} // namespace Folio::Controls
