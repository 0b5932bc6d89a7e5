/*
 * Builds the parts of a select as children of the form control, keeps its options with the current
 * selection and value, and turns events into changes of them. Clicks on options and arrow keys end
 * in SetSelection, which stores the new state before it sends "change". Changes of content only
 * raise dirty flags; OnLayout gives the parts their places and raises both flags, and OnRender
 * formats what is due. Whether the box is open is kept nowhere but in its "visibility" property.
 */
#include "controls/forms/WidgetDropDown.h"

#include "controls/ElementHelpers.h"
#include "controls/forms/ElementFormControl.h"
#include "document/elements/ElementText.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/Input.h"
#include "document/style/Keywords.h"

#include <algorithm>

namespace Folio::Controls {

using namespace Core;

namespace {

// Constructor and destructor share this table, so that each listener is removed with the event and
// the capture flag it was added with.
struct {
    const char* event;
    bool capture;
} constexpr SELECT_EVENTS[] = {{"click", true}, {"blur", false}, {"focus", false}, {"keydown", true}};

} // namespace

WidgetDropDown::WidgetDropDown(ElementFormControl* parent)
    : parent(parent), arrow(CreateElement(parent, "*", "selectarrow")), box(CreateElement(parent, "*", "selectbox")),
      value_element(CreateElement(parent, "*", "selectvalue"))
{
    // When a part can't be made, nothing is listened to or appended, and later calls that need the
    // parts return early on the same test.
    if (!HasParts())
        return;
    value_element->SetProperty("overflow", "hidden");
    box->SetProperty("visibility", "hidden");
    box->SetProperty("z-index", Property(1.0f, Property::NUMBER));
    box->SetProperty("clip", "none");
    for (const auto& [event, capture] : SELECT_EVENTS)
        parent->AddEventListener(event, this, capture);
    for (Element* part : {arrow.Get(), box.Get(), value_element.Get()})
        parent->AppendChild(part, false);
}

WidgetDropDown::~WidgetDropDown() noexcept
{
    // The option elements are shared and may outlive this object, so the listener is taken off
    // them as well as off the control.
    for (const SelectOption& option : options)
        option.GetElement()->RemoveEventListener("click", this);
    for (const auto& [event, capture] : SELECT_EVENTS)
        parent->RemoveEventListener(event, this, capture);
}

// Selection

void WidgetDropDown::SetValue(const String& new_value)
{
    if (const int index = FindOption(new_value); index >= 0)
        return SetSelection(index);
    // Stored before the test for parts, so that GetValue answers the new value even when nothing
    // can be shown.
    value = new_value;
    selection = -1;

    // Not as markup: the value may come from outside, and markup can carry code.
    const auto text = CreateElement<ElementText>(value_element, "#text", "#text");
    if (!HasParts() || !text)
        return;
    text->SetText(WString(value));
    RemoveAllChildren(*value_element);
    value_element->AppendChild(text);
    value_layout_dirty = true;
}

void WidgetDropDown::SetSelection(int index, Notify notify)
{
    const SelectOption* option = GetOption(index);
    const int new_selection = option ? index : -1;
    const String new_value = option ? option->GetValue() : "";
    // Both are compared, because the list can change under an unchanged selection: if option 0 "a"
    // was replaced by an option "b", index 0 is the same but the value still is "a", so
    // SetSelection(0) goes through.
    if (!HasParts() || (notify == Notify::IF_CHANGED && new_selection == selection && new_value == value))
        return;

    selection = new_selection;
    value = new_value;
    value_element->SetInnerRML(option ? option->GetElement()->GetInnerRML() : "");
    value_layout_dirty = true;
    // Comes last, so that handlers find the new selection and value in place. They may also change
    // the options, so `option` must not be used after this.
    Announce(*parent, "change", "value", new_value);
}

// Options

int WidgetDropDown::AddOption(const String& rml, const String& option_value, int before, bool select, bool selectable)
{
    const auto element = CreateElement(box, "*", "option");
    if (!HasParts() || !element)
        return -1;
    element->SetProperty("display", "block");
    element->SetProperty("clip", "auto");
    element->SetInnerRML(rml);
    element->AddEventListener("click", this);

    // Taken before the insertion, which may move the vector's entries and leave `following`
    // dangling; the element it leads to stays where it is.
    const SelectOption* following = GetOption(before);
    Element* const following_element = following ? following->GetElement() : nullptr;
    // With 3 options, `before` 1 inserts at 1, while -1 or 5 appends at 3.
    const int index = following ? before : GetNumOptions();
    options.emplace(options.begin() + index, element, option_value, selectable);
    if (following_element)
        box->InsertBefore(element, following_element);
    else
        box->AppendChild(element);

    box_layout_dirty = true;
    // Only now, since SetSelection looks the option up in the list and copies the markup of its
    // element.
    if (select)
        SetSelection(index);
    return index;
}

void WidgetDropDown::RemoveOption(int index)
{
    if (!GetOption(index))
        return;
    // Out of the list first: removing the element may run handlers that look at the options.
    const ElementReference element = options[index].GetElement();
    // The local reference keeps the element alive for the calls below, once its entry is gone.
    options.erase(options.begin() + index);
    element->RemoveEventListener("click", this);
    box->RemoveChild(*element);
    box_layout_dirty = true;
}

void WidgetDropDown::ClearOptions()
{
    // The count is read anew on each turn, so it stays right even if a handler changes the list
    // during a removal.
    while (!options.empty())
        RemoveOption(GetNumOptions() - 1);
}

const SelectOption* WidgetDropDown::GetOption(int index) const
{
    // Doubles as the range check of the methods above: -1 or the count itself gives null.
    return index >= 0 && index < GetNumOptions() ? &options[index] : nullptr;
}

int WidgetDropDown::FindOption(const String& option_value) const
{
    const auto found = std::find_if(options.begin(), options.end(),
                                    [&](const SelectOption& option) { return option.GetValue() == option_value; });
    return found == options.end() ? -1 : int(found - options.begin());
}

// Look

void WidgetDropDown::VisitParts(const PartVisitor& visit) const
{
    for (const Element* part : {arrow.Get(), box.Get(), value_element.Get()}) {
        if (part)
            visit(*part);
    }
    // These need no test for null, since AddOption takes in only elements that could be made.
    for (const SelectOption& option : options)
        visit(*option.GetElement());
}

void WidgetDropDown::ShowSelectBox(bool show)
{
    if (!HasParts())
        return;
    box->SetProperty("visibility", show ? "visible" : "hidden");
    SetPseudoClass("checked", show);
}

void WidgetDropDown::UpdateDisabledLook()
{
    if (HasParts())
        SetPseudoClass("disabled", parent->IsDisabled());
}

void WidgetDropDown::SetPseudoClass(const char* name, bool active)
{
    value_element->SetPseudoClass(name, active);
    arrow->SetPseudoClass(name, active);
}

void WidgetDropDown::OnLayout()
{
    if (!HasParts())
        return;
    ElementUtilities::PositionElement(arrow, {0, 0}, ElementUtilities::TOP_RIGHT);
    ElementUtilities::PositionElement(box, {0, 0}, ElementUtilities::TOP_LEFT);

    const Box select_box = parent->GetBox();
    value_element->SetOffset(select_box.GetPosition(Box::CONTENT), parent);
    // The arrow's width, margins included, is left free: a width of 200 and an arrow of 20 leave
    // 180 for the value.
    value_element->SetBox(Box(select_box.GetSize() - Vector2f(arrow->GetBox().GetSize(Box::MARGIN).x, 0)));
    box_layout_dirty = value_layout_dirty = true;
}

void WidgetDropDown::OnRender()
{
    if (!box_layout_dirty && !value_layout_dirty)
        return;
    const Box select_box = parent->GetBox();
    const Vector2f outer_size = select_box.GetSize(Box::BORDER);
    // The boxes that OnLayout gave the parts are not those that the layout engine remembers.
    const auto format = [&](Element* part) {
        LayoutMemory::NoteChange(part);
        ElementUtilities::FormatElement(part, outer_size);
    };

    // The flag is cleared before the formatting, so that a change raised meanwhile is kept for the
    // next render.
    if (std::exchange(box_layout_dirty, false)) {
        // Built only for its margins, which place the box below the control: an outer height of 30
        // and a top margin of 2 give an offset of 32.
        Box edges;
        ElementUtilities::BuildBox(edges, select_box.GetSize(), box);
        format(box);
        box->SetOffset({edges.GetEdge(Box::MARGIN, Box::LEFT), outer_size.y + edges.GetEdge(Box::MARGIN, Box::TOP)},
                       parent);
    }
    if (std::exchange(value_layout_dirty, false)) {
        format(value_element);
        value_element->SetOffset(select_box.GetPosition(Box::CONTENT), parent);
    }
}

// Input

void WidgetDropDown::ProcessEvent(Event& event)
{
    // Disabling takes the focus away, and must not leave the box open.
    if (parent->IsDisabled() && event != "blur")
        return;

    // This object listens on the control and on each option; the current element tells for which
    // of them it is called.
    if (event == "click" && event.GetCurrentElement() == parent) {
        ClickSelect(event);
    } else if (event == "click") {
        ClickOption(event);
    } else if (event == "keydown") {
        PressKey(event.GetParameter<int>("key_identifier", 0));
    } else if (event.GetTargetElement() == parent) {
        if (event == "blur")
            ShowSelectBox(false);
        SetPseudoClass("focus", event == "focus");
    }
}

void WidgetDropDown::ClickOption(Event& event)
{
    // Compared with the current element rather than the target, so that a click on something
    // nested in an option counts for the option.
    const auto clicked = std::find_if(options.begin(), options.end(), [&](const SelectOption& option) {
        return option.GetElement() == event.GetCurrentElement();
    });
    if (clicked == options.end() || !clicked->IsSelectable())
        return;
    SetSelection(int(clicked - options.begin()));
    event.StopPropagation();
    ShowSelectBox(false);

    // A handler of "change" may have removed the select, which still knows its parent then.
    const Element* container = parent->GetParentNode();
    // So the select is looked up among the children of its container, and gets the focus only if
    // it is still there.
    for (int i = 0; container && i < container->GetNumChildren(true); ++i) {
        if (container->GetChild(i) == parent)
            return void(parent->Focus());
    }
}

void WidgetDropDown::ClickSelect(const Event& event)
{
    // The control listens in the capture phase and sees a click in the box before the option does.
    // Without this walk up from the target, clicking an option that can't be selected would close
    // the box.
    for (const Element* element = event.GetTargetElement(); element && element != parent;
         element = element->GetParentNode()) {
        if (element == box)
            return;
    }
    ShowSelectBox(box->GetProperty<int>("visibility") == VISIBILITY_HIDDEN);
}

void WidgetDropDown::PressKey(int key)
{
    // The remainder wraps round at both ends: with 3 options, up from 0 gives (0 + 3 - 1) % 3 = 2
    // and down from 2 gives 0. Down from no selection (-1) gives 0 as well. An empty list is ruled
    // out first, as it would divide by zero.
    const int count = GetNumOptions();
    if (count > 0 && key == Input::KI_UP)
        SetSelection((selection + count - 1) % count);
    else if (count > 0 && key == Input::KI_DOWN)
        SetSelection((selection + 1) % count);
}

} // namespace Folio::Controls
