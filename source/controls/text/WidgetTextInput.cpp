/*
 * Edits the value of a form control through its events and keeps a cursor and a selection over the
 * text. The "value" attribute holds the text itself: an edit reads it, writes it back changed and
 * then sends "change", while `shown_text` holds what is displayed. Movements go through
 * MoveCursorTo, which derives the index from the position, then the selection from the index.
 * OnUpdate does what has to wait: the formatting that is due, the request for the keyboard after a
 * focus event, and the blinking.
 */
#include "controls/text/WidgetTextInput.h"

#include "controls/ElementHelpers.h"
#include "controls/forms/ElementFormControl.h"
#include "controls/text/Clipboard.h"
#include "controls/text/ElementTextSelection.h"
#include "document/elements/Input.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/values/SystemInterface.h"

#include <algorithm>

namespace Folio::Controls {

using namespace Core;

namespace {

constexpr float BLINK_TIME = 0.7f;

// The constructor adds and StopListening removes just these, both for the capture phase.
constexpr const char* PARENT_EVENTS[] = {"resize", "keydown", "textinput", "focus", "blur", "mousedown", "drag"};

/// What the keys of the keypad mean without Num Lock.
constexpr std::pair<int, int> KEYPAD_KEYS[] = {
    {Input::KI_NUMPAD4, Input::KI_LEFT},   {Input::KI_NUMPAD6, Input::KI_RIGHT}, {Input::KI_NUMPAD8, Input::KI_UP},
    {Input::KI_NUMPAD2, Input::KI_DOWN},   {Input::KI_NUMPAD7, Input::KI_HOME},  {Input::KI_NUMPAD1, Input::KI_END},
    {Input::KI_DECIMAL, Input::KI_DELETE},
};

bool IsPressed(const Event& event, const char* modifier)
{
    return event.GetParameter<int>(modifier, 0) > 0;
}

int GetKey(const Event& event)
{
    const int key = event.GetParameter<int>("key_identifier", 0);
    // With Num Lock on, the keypad key itself is returned, which PressKey does not take for a
    // movement.
    for (const auto& [keypad_key, meaning] : KEYPAD_KEYS) {
        if (key == keypad_key && !IsPressed(event, "num_lock_key"))
            return meaning;
    }
    return key;
}

/// The conversion to UTF-8 stops at a zero or a surrogate, which loses the rest of the value. It drops a byte order
/// mark, which would leave the cursor one character too far on.
bool IsLostInUTF8(word character)
{
    return character == 0 || character == 0xFEFF || (character >= 0xD800 && character <= 0xDFFF);
}

} // namespace

WidgetTextInput::WidgetTextInput(ElementFormControl* parent)
    : parent(parent), text_element(CreateElement<ElementText>(parent, "#text", "text")),
      selected_text_element(CreateElement<ElementText>(parent, "#text", "text")),
      selection_element(CreateElement<ElementTextSelection>(parent, "#selection", "selection")),
      focused(parent->IsPseudoClassSet("focus")), cursor_geometry(parent), selection_geometry(parent)
{
    parent->SetProperty("white-space", "pre");
    parent->SetProperty("overflow", "hidden");
    parent->SetProperty("drag", "drag");
    parent->SetClientArea(Box::CONTENT);
    if (!text_element || !selected_text_element)
        return;

    for (const char* event : PARENT_EVENTS)
        parent->AddEventListener(event, this, true);
    for (ElementText* element : {text_element.Get(), selected_text_element.Get()}) {
        element->SuppressAutoLayout();
        element->SetProperty("unicode-bidi", "plaintext");
        parent->AppendChild(element, false);
    }
    // Only the two text elements are required; a field can do without this one, so it is tested
    // wherever it is used directly.
    if (selection_element) {
        parent->AppendChild(selection_element, false);
        selection_element->SetWidget(this);
    }
    // Leaves the first formatting to OnUpdate.
    working = format_due = true;
    UpdateSelectionColours();
}

WidgetTextInput::~WidgetTextInput() noexcept
{
    StopListening();
}

void WidgetTextInput::Dismantle()
{
    // Cleared first, so that OnUpdate formats nothing more and a paste under way in PressShortcut
    // ends.
    working = false;
    StopListening();
    HideCursor();
    for (Element* part : std::initializer_list<Element*>{text_element, selected_text_element, selection_element})
        parent->RemoveChild(part);
    // The size of the text would let the control clip what it holds next.
    parent->ForceContentBox({0, 0}, {0, 0});
}

void WidgetTextInput::StopListening()
{
    for (const char* event : PARENT_EVENTS)
        parent->RemoveEventListener(event, this, true);
    // The element is shared and may outlive the widget, so its plain pointer back must not stay.
    if (selection_element)
        selection_element->SetWidget(nullptr);
}

// The value

void WidgetTextInput::VisitParts(const PartVisitor& visit) const
{
    for (const Element* part : std::initializer_list<const Element*>{text_element.Get(), selected_text_element.Get(),
                                                                     selection_element.Get()}) {
        if (part)
            visit(*part);
    }
}

void WidgetTextInput::SetValue(const String& value)
{
    const WString text = Sanitise(value);
    const int length = int(text.Length());
    // One asterisk for each unit, so that cursor and selection indices fit both the value and what
    // is shown.
    shown_text = IsObscured() ? WString(length, '*') : text;

    // A script may have set a shorter value.
    cursor_index = std::min(cursor_index, length);
    selection_anchor = std::min(selection_anchor, length);
    // The beginning is cut before the length, which depends on it: a selection of 5 from index 4
    // becomes one of 2 in a text of length 6, and an empty one at 3 in a text of length 3.
    selection_begin = std::min(selection_begin, length);
    selection_length = std::min(selection_length, length - selection_begin);
    FormatElement();
}

void WidgetTextInput::SetHelp(const String& help)
{
    help_text = WString(help);
    FormatElement();
}

void WidgetTextInput::SetMaxLength(int length)
{
    // A negative length means no limit. An unchanged one is passed over, and a cut below sends no
    // "change", since it goes straight to WriteValue.
    if (std::exchange(max_length, length) == length || length < 0)
        return;
    if (const WString value = ReadValue(); int(value.Length()) > length)
        WriteValue(value.Substring(0, length));
}

WString WidgetTextInput::ReadValue() const
{
    // Sanitised as in SetValue, so that an index into `shown_text` also fits the value.
    return Sanitise(parent->GetAttribute<String>("value", ""));
}

void WidgetTextInput::WriteValue(const WString& value)
{
    String utf8;
    parent->SetAttribute("value", value.ToUTF8(utf8));
}

void WidgetTextInput::DispatchChangeEvent(Change change)
{
    Dictionary parameters;
    parameters.Set("value", parent->GetAttribute<String>("value", ""));
    parameters.Set("linebreak", change == Change::LINE_BREAK);
    parent->DispatchEvent("change", parameters);
}

// Events

void WidgetTextInput::ProcessEvent(Event& event)
{
    // Keys and typed text also count when they are aimed at a child of the control; the other
    // events must have the control itself as their target.
    const bool is_own = event.GetTargetElement() == parent;
    // Disabling a control takes its focus away, and the keyboard has to go with it.
    if (parent->IsDisabled() && event != "resize" && event != "blur")
        return;

    if (event == "keydown")
        PressKey(event);
    else if (event == "textinput")
        TypeText(event);
    else if (is_own && event == "resize")
        OnResize();
    else if (is_own && (event == "focus" || event == "blur"))
        SetFocused(event == "focus");
    else if (is_own)
        PointAt(event);
}

void WidgetTextInput::PressKey(Event& event)
{
    const Selecting selecting = IsPressed(event, "shift_key") ? Selecting::YES : Selecting::NO;
    switch (const int key = GetKey(event)) {
    // Returns before StopPropagation, so that Tab still reaches those who handle it further on.
    case Input::KI_TAB:
        return;
    case Input::KI_LEFT:
    case Input::KI_RIGHT:
        MoveCursorHorizontal(key == Input::KI_LEFT ? -1 : 1, selecting);
        break;
    case Input::KI_UP:
    case Input::KI_DOWN:
        MoveCursorVertical(key == Input::KI_UP ? -1 : 1, selecting);
        break;
    // Home and End stay in the display line: at column 5 of a line of length 8 they move by -5 and
    // by 3.
    case Input::KI_HOME:
        MoveCursorHorizontal(-cursor.column, selecting);
        break;
    case Input::KI_END:
        MoveCursorHorizontal(lines.GetLength(cursor.line) - cursor.column, selecting);
        break;
    case Input::KI_RETURN:
    case Input::KI_NUMPADENTER:
        LineBreak();
        break;
    case Input::KI_BACK:
    case Input::KI_DELETE:
        // Before the deletion, as in TypeText: a handler of "change" may take the focus away, and
        // showing the cursor afterwards would call the keyboard back.
        ShowCursor();
        DeleteCharacter(key == Input::KI_BACK ? Deletion::BACKWARD : Deletion::FORWARD);
        ScrollToCursor(Revealing::LETTERS);
        break;
    default:
        if (IsPressed(event, "ctrl_key"))
            PressShortcut(key);
    }
    event.StopPropagation();
}

void WidgetTextInput::PressShortcut(int key)
{
    // CopySelection reads the real value, not the asterisks, so an obscured field must not get
    // this far.
    if ((key == Input::KI_C || key == Input::KI_X) && !IsObscured())
        CopySelection();
    // Without the test for a selection, this would delete the character after the cursor.
    if (key == Input::KI_X && !IsObscured() && selection_length > 0)
        DeleteCharacter(Deletion::FORWARD);
    if (key == Input::KI_V) {
        // Each character is an edit with a "change" of its own. Its handlers may dismantle the
        // widget or alter the value, so both conditions are asked again on each turn.
        const WString pasted = Clipboard::Get();
        for (WString::size_type i = 0; i < pasted.Length() && working && !IsFull(); ++i)
            AddCharacter(pasted[i]);
        ScrollToCursor(Revealing::LETTERS);
    }
}

void WidgetTextInput::TypeText(Event& event)
{
    // Before the edit, whose handlers may take the focus away and the keyboard with it.
    ShowCursor();
    const auto is_held = [&](const char* modifier) { return event.GetParameter<int>(modifier, 0) != 0; };
    if (!is_held("ctrl_key") && !is_held("alt_key") && !is_held("meta_key") && !IsFull())
        AddCharacter(event.GetParameter<word>("data", 0));
    ScrollToCursor(Revealing::LETTERS);
    event.StopPropagation();
}

void WidgetTextInput::PointAt(const Event& event)
{
    const Vector2f mouse(event.GetParameter<int>("mouse_x", 0), event.GetParameter<int>("mouse_y", 0));
    const Vector2f point = mouse - text_element->GetAbsoluteOffset(Box::CONTENT);
    const int line = CalculateLineIndex(point.y);
    // A drag extends the selection from the anchor that the mouse press set.
    const bool selects = event == "drag" || IsPressed(event, "shift_key");
    // Mirroring is its own inverse, so ToX also turns an x into an advance.
    MoveCursorTo({line, CalculateCharacterIndex(line, ToX(point.x, 0))}, selects ? Selecting::YES : Selecting::NO);
    ideal_cursor_advance = GetAdvance(cursor);
}

void WidgetTextInput::SetFocused(bool is_focused)
{
    focused = is_focused;
    // The selection is dropped on focus as well as on blur, and the anchor joins the cursor, so
    // that the next selection starts there.
    selection_anchor = cursor_index;
    selection_length = 0;
    FormatElement();
    if (focused)
        ShowCursor();
    else
        HideCursor();
    // The context names its new focus element only after this event, and the host picks the keyboard by that element.
    keyboard_request_due = focused;
}

// Editing

bool WidgetTextInput::IsFull() const
{
    // Selected text doesn't count, as typing replaces it: with a limit of 5, a full field with 2
    // units selected counts as 3 and takes another character.
    return max_length >= 0 && int(shown_text.Length()) - selection_length >= max_length;
}

bool WidgetTextInput::AddCharacter(word character)
{
    if (IsLostInUTF8(character) || !IsCharacterValid(character))
        return false;
    // Without a selection the length is 0, which makes this a plain insertion at the cursor.
    Replace(selection_length > 0 ? selection_begin : cursor_index, selection_length, WString(1, character));
    return true;
}

bool WidgetTextInput::DeleteCharacter(Deletion deletion)
{
    // Any selection is deleted whatever the direction. Otherwise, with the cursor at 3 in a text
    // of length 3, backward removes index 2, while forward finds nothing at 3 and answers false.
    // Backward at the start gives -1 and fails too.
    const int index = deletion == Deletion::BACKWARD ? cursor_index - 1 : cursor_index;
    if (selection_length > 0)
        Replace(selection_begin, selection_length, WString());
    else if (index >= 0 && index < int(shown_text.Length()))
        Replace(index, 1, WString());
    else
        return false;
    return true;
}

void WidgetTextInput::Replace(int begin, int length, const WString& replacement)
{
    // Works on the value, since `shown_text` may be asterisks. Replacing 2 units from index 1 of
    // "abcd" by "x" gives "axd" with the cursor at 2. The indices are set before the value is
    // written and the event is sent last, so that handlers find text and cursor in step.
    const WString value = ReadValue();
    selection_anchor = cursor_index = begin + int(replacement.Length());
    selection_length = 0;
    WriteValue(value.Substring(0, begin) + replacement + value.Substring(begin + length));
    ideal_cursor_advance = GetAdvance(cursor);
    DispatchChangeEvent(Change::EDIT);
}

void WidgetTextInput::CopySelection()
{
    Clipboard::Set(ReadValue().Substring(selection_begin, selection_length));
}

// Cursor and selection

void WidgetTextInput::MoveCursorHorizontal(int distance, Selecting selecting)
{
    MoveCursorTo(lines.Advance(cursor, distance), selecting);
    ideal_cursor_advance = GetAdvance(cursor);
}

void WidgetTextInput::MoveCursorVertical(int distance, Selecting selecting)
{
    const int line = cursor.line + distance, last_line = lines.GetCount() - 1;
    // A move between lines leaves `ideal_cursor_advance` alone, so that the cursor finds its way
    // back to its old place after crossing a shorter line.
    if (line >= 0 && line <= last_line)
        return MoveCursorTo({line, CalculateCharacterIndex(line, ideal_cursor_advance)}, selecting);
    // Up from the first line goes to the start of the text and down from the last line to its end,
    // and the ideal advance is taken anew from there.
    MoveCursorTo(line < 0 ? TextLines::Position() : TextLines::Position{last_line, lines.GetLength(last_line)},
                 selecting);
    ideal_cursor_advance = GetAdvance(cursor);
}

void WidgetTextInput::MoveCursorTo(const TextLines::Position& position, Selecting selecting)
{
    // While the help is shown, the cursor stays at the start, whatever position is asked for.
    cursor = IsHelpShown() ? TextLines::Position() : position;
    cursor_index = lines.ToIndex(cursor);
    UpdateSelection(selecting);
    ShowCursor();
    // Had the view moved further, the next line could come under the finger, which would select up to there.
    ScrollToCursor(Revealing::CURSOR);
}

void WidgetTextInput::UpdateSelection(Selecting selecting)
{
    if (selecting == Selecting::NO)
        selection_anchor = cursor_index;
    // The lines are also placed anew when a selection has just vanished, or its look would stay.
    // With none before or after, that work is saved.
    const bool had_selection = selection_length > 0;
    // The cursor may stand on either side of the anchor: anchor 7 and cursor 4 give a selection of
    // 3 from index 4.
    selection_begin = std::min(selection_anchor, cursor_index);
    selection_length = std::abs(cursor_index - selection_anchor);
    if (had_selection || selection_length > 0)
        PlaceLines();
}

// Blinking and the keyboard

void WidgetTextInput::ShowCursor()
{
    // Such a field is clicked all the same, and would keep the keyboard for ever.
    if (parent->GetProperty<int>(FOCUS) == FOCUS_NONE)
        return;
    cursor_visible = true;
    cursor_timer = BLINK_TIME;
    last_update_time = Clock::GetElapsedTime();
    SetKeyboardActive(true);
}

void WidgetTextInput::HideCursor()
{
    cursor_visible = false;
    // Stops the blinking, since OnUpdate returns early unless the timer is above 0.
    cursor_timer = -1;
    SetKeyboardActive(false);
}

void WidgetTextInput::SetKeyboardActive(bool active)
{
    // Only a widget that has asked for the keyboard sends it away, so that hiding the cursor of
    // one field doesn't take it from another.
    const bool was_shown = std::exchange(keyboard_shown, active);
    SystemInterface* system = GetSystemInterface();
    if (system && active)
        system->ActivateKeyboard();
    else if (system && was_shown)
        system->DeactivateKeyboard();
}

void WidgetTextInput::OnUpdate()
{
    if (format_due && working)
        OnResize();
    if (std::exchange(keyboard_request_due, false))
        SetKeyboardActive(true);
    if (cursor_timer <= 0)
        return;

    const float now = Clock::GetElapsedTime();
    // The time since the last update is taken off, and the loop makes up for a long pause: 0.1
    // left and 1.0 gone give -0.9, then -0.2 and 0.5, so the cursor flips twice and the rhythm is
    // kept.
    cursor_timer -= now - std::exchange(last_update_time, now);
    for (; cursor_timer <= 0; cursor_timer += BLINK_TIME)
        cursor_visible = !cursor_visible;
}

} // namespace Folio::Controls
