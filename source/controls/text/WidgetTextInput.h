#pragma once

#include "controls/text/TextLines.h"
#include "document/elements/EventListener.h"
#include "document/render/Geometry.h"

namespace Folio::Controls {

class ElementFormControl;
class ElementTextSelection;

/// The editing engine of text inputs and text areas: cursor, selection, line breaking, clipboard, and the requests for
/// the on-screen keyboard.
///
/// The value lives in the control's attribute "value" alone. An edit writes the attribute, the control hands it back
/// through SetValue, and the text is laid out again. The widget draws through two text elements of its own, one for
/// the selected characters and one for the rest. With "direction: rtl" the lines start at the right edge. With
/// "unicode-bidi: plaintext" the first letter decides that. Either way, each word and number runs in its own direction.
///
/// Between a word and one that runs the other way, the cursor stands at the edge of the one that follows the line. At
/// the start and the end of a line it stands there, whatever the letters beside it do.
///
/// Editing is in WidgetTextInput.cpp, layout and drawing in WidgetTextInputLayout.cpp.
class WidgetTextInput : public Core::EventListener {
public:
    explicit WidgetTextInput(ElementFormControl* parent);
    ~WidgetTextInput() noexcept override;

    /// Takes parts and listeners out of the control, and gives the keyboard back.
    void Dismantle();

    /// Shows the value that the control's attribute has now.
    void SetValue(const Core::String& value);
    /// Shown, with the pseudo-class "help", while the field is empty and not focused.
    void SetHelp(const Core::String& help);
    /// Cuts a longer value. Negative means no limit.
    void SetMaxLength(int length);
    int GetMaxLength() const { return max_length; }
    /// Where typed text goes, in UTF-16 units of the value.
    int GetCursorIndex() const { return cursor_index; }

    Core::ElementText* GetTextElement() const { return text_element.Get(); }
    const Core::Vector2f& GetTextDimensions() const { return internal_dimensions; }
    ElementFormControl* GetElement() const { return parent; }

    void VisitParts(const Core::PartVisitor& visit) const;
    void OnUpdate();
    void OnRender();
    void OnLayout();
    /// For the properties of the control and of its "selection" element.
    void OnPropertyChange(const Core::PropertyNameList& changed_properties);
    void UpdateSelectionColours();

    void ProcessEvent(Core::Event& event) override;
    bool IsEnginePart() const override { return true; }

protected:
    virtual bool IsCharacterValid(Core::word character) const = 0;
    /// The Enter key.
    virtual void LineBreak() = 0;
    /// The characters of a value that can be edited.
    virtual Core::WString Sanitise(const Core::WString& value) const { return value; }
    /// Whether the text is shown as stars, and kept from the clipboard.
    virtual bool IsObscured() const { return false; }

    enum class Change { EDIT, LINE_BREAK };
    void DispatchChangeEvent(Change change);

private:
    enum class Selecting { NO, YES };
    enum class Deletion { BACKWARD, FORWARD };
    enum class Revealing { CURSOR, LETTERS };

    void StopListening();
    void PressKey(Core::Event& event);
    void PressShortcut(int key);
    void TypeText(Core::Event& event);
    void PointAt(const Core::Event& event);
    void SetFocused(bool is_focused);

    Core::WString ReadValue() const;
    void WriteValue(const Core::WString& value);
    bool IsFull() const;
    bool AddCharacter(Core::word character);
    bool DeleteCharacter(Deletion deletion);
    /// Puts a text in the place of a range of the value, and the cursor behind it.
    void Replace(int begin, int length, const Core::WString& replacement);
    void CopySelection();

    void MoveCursorHorizontal(int distance, Selecting selecting);
    void MoveCursorVertical(int distance, Selecting selecting);
    void MoveCursorTo(const TextLines::Position& position, Selecting selecting);
    void UpdateSelection(Selecting selecting);

    /// Restarts the blinking and asks for the keyboard.
    void ShowCursor();
    void HideCursor();
    void SetKeyboardActive(bool active);
    void ScrollToCursor(Revealing revealing);

    void OnResize();
    void FormatElement();
    /// Breaks the text for the present client width; answers the size of the content.
    Core::Vector2f FormatText();
    /// Hands the lines to the two text elements, and makes the highlight.
    void PlaceLines();
    bool IsHelpShown() const { return shown_text.Empty() && !focused; }
    float GetLineHeight() const;
    /// From the top of the highest letter to the bottom of the lowest.
    float GetLetterHeight() const;
    bool BeginsAtRight(const Core::WString& text) const;
    float GetWidth(int line, int first, int end) const;
    /// How far a position is from the start of its line.
    float GetAdvance(const TextLines::Position& position) const;
    /// The x of the left end of something that is so far from the start of a line.
    float ToX(float advance, float width) const;
    Core::Vector2f GetCursorPosition() const;
    Core::Vector2f GetCursorSize() const;
    int CalculateLineIndex(float y) const;
    int CalculateCharacterIndex(int line, float advance) const;

    ElementFormControl* const parent;
    Core::SharedReference<Core::ElementText> text_element;
    Core::SharedReference<Core::ElementText> selected_text_element;
    Core::SharedReference<ElementTextSelection> selection_element;
    /// False when the text elements could not be made, and after Dismantle.
    bool working = false;
    bool focused = false;
    int max_length = -1;

    Core::WString shown_text;
    Core::WString help_text;
    TextLines lines;
    Core::Vector2f internal_dimensions{0, 0};
    /// The client width, or that of the longest line if it is more.
    float field_width = 0;
    /// Something that the lines depend on has changed without a layout of the control.
    bool format_due = false;
    Core::Vector2f scroll_offset{0, 0};

    int cursor_index = 0;
    TextLines::Position cursor;
    /// The distance from the line's start that the cursor tries to keep on its way up or down.
    float ideal_cursor_advance = 0;
    /// Seconds until the next blink; negative while there is no cursor.
    float cursor_timer = -1;
    float last_update_time = 0;
    bool cursor_visible = false;
    Core::Geometry cursor_geometry;
    bool keyboard_shown = false;
    bool keyboard_request_due = false;

    int selection_anchor = 0;
    int selection_begin = 0;
    int selection_length = 0;
    Core::Colourb selection_colour;
    Core::Geometry selection_geometry;
};

} // namespace Folio::Controls
