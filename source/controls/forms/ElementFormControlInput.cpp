#include "controls/forms/ElementFormControlInput.h"

#include "controls/forms/InputTypes.h"
#include "document/values/DeferredRelease.h"

namespace Folio::Controls {

using namespace Core;

namespace {

std::unique_ptr<InputType> CreateType(const String& name, ElementFormControlInput* input)
{
    if (name == "radio")
        return std::make_unique<InputTypeRadio>(input);
    if (name == "checkbox")
        return std::make_unique<InputTypeCheckbox>(input);
    if (name == "range")
        return std::make_unique<InputTypeRange>(input);
    if (name == "submit")
        return std::make_unique<InputTypeSubmit>(input);
    if (name == "button")
        return std::make_unique<InputTypeButton>(input);
    return std::make_unique<InputTypeText>(input,
                                           name == "password" ? InputTypeText::OBSCURED : InputTypeText::VISIBLE);
}

AttributeNameList GetNames(const Dictionary& attributes)
{
    AttributeNameList names;
    String name;
    Variant* value;
    for (int position = 0; attributes.Iterate(position, name, value);)
        names.insert(name);
    return names;
}

} // namespace

ElementFormControlInput::ElementFormControlInput(const String& tag) : ElementFormControl(tag)
{
    type = CreateType(type_name, this);
    SetClass(type_name, true);
}

ElementFormControlInput::~ElementFormControlInput() noexcept = default;

String ElementFormControlInput::GetValue() const
{
    return type->GetValue();
}

bool ElementFormControlInput::IsSubmitted()
{
    return type->IsSubmitted();
}

int ElementFormControlInput::GetCursorIndex() const
{
    return type->GetCursorIndex();
}

bool ElementFormControlInput::GetIntrinsicDimensions(Vector2f& dimensions)
{
    return type->GetIntrinsicDimensions(dimensions);
}

void ElementFormControlInput::ProcessEvent(Event& event)
{
    // A finger in a text moves the cursor, and must not scroll the input or the page as well. Other types leave the
    // touch alone: the press has focused them already, and a stolen touch ends without the click that they need.
    if (event.GetType().Find("touch") != 0)
        ElementFormControl::ProcessEvent(event);
    else if (event == "touchbegan" && IsPseudoClassSet("focus") && type->EditsText())
        event.Steal();
    if (type)
        type->ProcessEvent(event);
}

void ElementFormControlInput::VisitParts(const PartVisitor& visit) const
{
    Element::VisitParts(visit);
    if (type)
        type->VisitParts(visit);
}

void ElementFormControlInput::OnUpdate()
{
    type->OnUpdate();
}

void ElementFormControlInput::OnRender()
{
    type->OnRender();
}

void ElementFormControlInput::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    ElementFormControl::OnAttributeChange(changed_attributes);
    const String name = changed_attributes.count("type") ? GetAttribute<String>("type", "text") : type_name;
    const bool is_new_type = name != type_name;
    if (is_new_type)
        ChangeType(name);
    if (is_new_type || changed_attributes.count("class"))
        SetClass(type_name, true);

    // A new behaviour has not seen any attribute yet.
    if (!type->OnAttributeChange(is_new_type ? GetNames(GetAttributes()) : changed_attributes))
        DirtyLayout();
}

void ElementFormControlInput::ChangeType(const String& name)
{
    SetClass(std::exchange(type_name, name), false);
    auto new_type = CreateType(name, this);
    const std::shared_ptr<InputType> former_type = std::exchange(type, std::move(new_type));
    former_type->Dismantle();
    // An event handler may change the type while the former behaviour still runs, and works with the element.
    DeferredRelease::Add(former_type);
    DeferredRelease::Add(Share(this));
    DirtyLayout();
}

void ElementFormControlInput::OnPropertyChange(const PropertyNameList& changed_properties)
{
    ElementFormControl::OnPropertyChange(changed_properties);
    // The first behaviour sets properties while it is being constructed.
    if (type)
        type->OnPropertyChange(changed_properties);
}

void ElementFormControlInput::OnChildAdd(Element* child)
{
    ElementFormControl::OnChildAdd(child);
    if (child == this)
        type->OnChildAdd();
}

} // namespace Folio::Controls
