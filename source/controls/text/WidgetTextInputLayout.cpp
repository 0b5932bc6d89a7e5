/*
 * Breaks the field's text into lines, places them in the two text elements, and works out where
 * the cursor, highlight and scroll offset belong. Formatting runs through FormatElement, reached
 * from OnLayout, or from OnResize when the size has changed or format_due is set. FormatText
 * breaks the lines and finds the cursor's place in them, then PlaceLines hands out the runs.
 * Horizontal places are kept as an advance from the line's start, and ToX alone turns that into an
 * x, so it needs the field_width of the latest formatting.
 */
#include "controls/text/WidgetTextInput.h"

#include "controls/forms/ElementFormControl.h"
#include "controls/text/ElementTextSelection.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/LayoutLock.h"
#include "document/layout/ElementScroll.h"
#include "document/style/Keywords.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/Math.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace Folio::Controls {

using namespace Core;

namespace {

// Not just drawn: FormatText also keeps this much free at the end of each line.
constexpr float CURSOR_WIDTH = 1;
/// How far below the top of the content area the text starts.
constexpr float TEXT_TOP = 2;
/// With four corners each, that is what the 16-bit indices of a geometry reach.
constexpr size_t MAXIMUM_VERTICES = 0x10000 - 4;

Colourb Invert(const Colourb& colour)
{
    return Colourb(255 - colour.red, 255 - colour.green, 255 - colour.blue, colour.alpha);
}

/// The nearest scroll offset at which a span lies inside the view.
float Reveal(float offset, float view_size, float begin, float size)
{
    // With a view of 100 and a span of 20 at 130, an offset of 0 becomes 50, 80 stays, and 160
    // becomes 130.
    return offset < begin + size - view_size ? begin + size - view_size : std::min(offset, begin);
}

} // namespace

// Layout

void WidgetTextInput::OnResize()
{
    const Box box = parent->GetBox();
    for (Element* element : {text_element.Get(), selected_text_element.Get()})
        element->SetOffset(box.GetPosition(Box::CONTENT) + Vector2f(0, TEXT_TOP), parent);
    // The exchange stands left of the "||", so the new size is stored even when format_due alone
    // would call for formatting.
    if (std::exchange(internal_dimensions, box.GetSize()) != box.GetSize() || format_due)
        FormatElement();
    format_due = false;
}

void WidgetTextInput::OnLayout()
{
    if (!working)
        return;
    // Put back only after FormatElement, when the content has its new size.
    const Vector2f offset = scroll_offset;
    FormatElement();
    parent->SetScrollLeft(offset.x);
    parent->SetScrollTop(offset.y);
}

void WidgetTextInput::OnPropertyChange(const PropertyNameList& changed_properties)
{
    static const PropertyNameList colours{"color", "background-color"};
    static const PropertyNameList text_layout{"font-family", "font-size", "font-style",   "font-weight",
                                              "line-height", "direction", "unicode-bidi", "white-space"};
    if (changed_properties.Intersects(colours))
        UpdateSelectionColours();
    // Only a note: the box may keep its size when these change, and OnResize would then see no
    // reason to format.
    if (changed_properties.Intersects(text_layout))
        format_due = true;
}

void WidgetTextInput::FormatElement()
{
    if (!working)
        return;
    // A layout that began in here would come back through "resize".
    const LayoutLock lock(*parent);
    const EventDispatcher::Formatting formatting;
    // Set before anything is measured, since a style rule for "help" may change the font.
    text_element->SetPseudoClass("help", IsHelpShown());
    TextLines::SetLiteralText(*text_element, IsHelpShown() ? help_text : shown_text);

    ElementScroll& scroll = *parent->GetElementScroll();
    const float width = parent->GetBox().GetSize(Box::PADDING).x;
    int overflow_x, overflow_y;
    parent->GetOverflow(&overflow_x, &overflow_y);
    // Each scrollbar starts from what the property alone demands. One that "auto" switched on last
    // time goes away first, so it can't narrow the text that no longer needs it.
    for (const auto& [orientation, overflow] :
         {std::pair(ElementScroll::HORIZONTAL, overflow_x), std::pair(ElementScroll::VERTICAL, overflow_y)}) {
        if (overflow == OVERFLOW_SCROLL)
            scroll.EnableScrollbar(orientation, width);
        else
            scroll.DisableScrollbar(orientation);
    }

    Vector2f content = FormatText();
    // Captures by reference, so that the second call sees the content of the second FormatText.
    const auto catch_horizontal_overflow = [&] {
        if (overflow_x == OVERFLOW_AUTO && parent->GetClientWidth() < content.x)
            scroll.EnableScrollbar(ElementScroll::HORIZONTAL, width);
    };
    catch_horizontal_overflow();
    if (overflow_y == OVERFLOW_AUTO && parent->GetClientHeight() < content.y) {
        // The vertical scrollbar takes client width, so the lines are broken again, and a line
        // that fitted before may now need the horizontal one.
        scroll.EnableScrollbar(ElementScroll::VERTICAL, width);
        content = FormatText();
        catch_horizontal_overflow();
    }

    // With a low "line-height", the letters of the last line reach below it.
    if (lines.GetCount() > 1 && parent->GetClientHeight() < content.y)
        content.y += std::max(TEXT_TOP + GetLetterHeight() - GetLineHeight(), 0.0f);
    // Has to follow the last scrollbar decision and precede PlaceLines, because ToX counts from
    // this width when lines start at the right.
    field_width = std::max(content.x, parent->GetClientWidth());
    PlaceLines();
    parent->ForceContentBox({0, 0}, content);
    scroll.FormatScrollbars();
}

// The cursor's own pixel is taken off before breaking and added to the result: a client width of
// 200 allows lines of 199, and such a line reports 200, which is no overflow. The value's
// cursor_index is what counts; the line and column in "cursor" are derived from it anew unless the
// old pair still means the same index.
Vector2f WidgetTextInput::FormatText()
{
    const TextLines::Position former = cursor;
    const WString& text = IsHelpShown() ? help_text : shown_text;
    lines.Break(*text_element, text, std::max(parent->GetClientWidth() - CURSOR_WIDTH, 0.0f), BeginsAtRight(text));

    // A cursor at the end of a wrapped line stays there, although the next line starts at the same index.
    const bool still_fits = former.line < lines.GetCount() && former.column <= lines.GetLength(former.line) &&
                            lines.ToIndex(former) == cursor_index;
    cursor = still_fits ? former : lines.ToPosition(cursor_index);
    return {lines.GetWidth() + CURSOR_WIDTH, lines.GetCount() * GetLineHeight()};
}

void WidgetTextInput::PlaceLines()
{
    text_element->ClearLines();
    selected_text_element->ClearLines();
    selection_geometry.Release(true);
    cursor_geometry.Release(true);
    // With "font-charset: auto" an element's font holds the characters of its text only.
    if (selection_length > 0)
        TextLines::SetLiteralText(*selected_text_element, shown_text);

    const float line_height = GetLineHeight();
    for (int line = 0; line < lines.GetCount(); ++line) {
        float advance = 0;
        // Each call moves "advance" on by the width it placed, so the parts must come in their
        // order from the line's start. Empty parts are skipped.
        const auto place = [&](ElementText& element, int first, int end, bool right_to_left) {
            if (first == end)
                return;
            const float width = GetWidth(line, first, end);
            const Vector2f position(ToX(advance, width), line * line_height);
            element.AddRun(position, lines.GetGlyphs(line, first, end), right_to_left);
            // At 65532 vertices one more quad still fits and makes 65536, with 65535 as the
            // highest index. Beyond that, selected text is still placed, but without a highlight.
            if (&element == selected_text_element && selection_geometry.GetVertices().size() <= MAXIMUM_VERTICES)
                selection_geometry.AddQuad(position, {width, line_height}, selection_colour);
            advance += width;
        };
        // Relative to the line, and negative if the selection began on an earlier one. For a line
        // that begins at 10, a selection of 8 from 7 gives -3, and a run from 0 to 12 is cut into
        // 0 to 5 selected and 5 to 12 not. Without a selection, the line's length makes both cuts
        // fall on each run's end, so all of it goes to text_element.
        const int first_selected = selection_length > 0 ? selection_begin - lines[line].begin : lines.GetLength(line);
        for (const fribidixx::Run& run : lines[line].runs) {
            const int first = std::clamp(first_selected, run.begin, run.end);
            const int end = std::clamp(first_selected + selection_length, run.begin, run.end);
            std::tuple<ElementText*, int, int> parts[] = {
                {text_element, run.begin, first}, {selected_text_element, first, end}, {text_element, end, run.end}};
            // In a run against the line, the last characters lie nearest to the line's start.
            if (run.IsRightToLeft() != lines.IsRightToLeft())
                std::reverse(std::begin(parts), std::end(parts));
            for (const auto& [element, part_begin, part_end] : parts)
                place(*element, part_begin, part_end, run.IsRightToLeft());
        }
    }
}

// Measures

float WidgetTextInput::GetLineHeight() const
{
    return ElementUtilities::GetLineHeight(text_element);
}

// The font's own height, independent of the property "line-height", or 0 without a font.
float WidgetTextInput::GetLetterHeight() const
{
    const FontFaceHandle* font = text_element->GetFontFaceHandle();
    return font ? static_cast<float>(font->GetLineHeight()) : 0;
}

bool WidgetTextInput::BeginsAtRight(const WString& text) const
{
    const bool is_right_to_left = parent->GetDirection() == DIRECTION_RTL;
    return parent->GetProperty<int>("unicode-bidi") == UNICODE_BIDI_PLAINTEXT
               ? fribidixx::startsRightToLeft(text, is_right_to_left)
               : is_right_to_left;
}

// Selected characters are measured with text_element too, so that widths do not depend on what is
// selected.
float WidgetTextInput::GetWidth(int line, int first, int end) const
{
    return ElementUtilities::GetStringWidth(text_element, lines.GetGlyphs(line, first, end));
}

// Adds up the runs before the position, then the part of its own run that lies nearer to the
// line's start. With letters 10 wide, a run 0 to 4 along the line and one 4 to 7 against it,
// column 5 is at 40 + 20 = 60. The line's end is the sum of all runs.
float WidgetTextInput::GetAdvance(const TextLines::Position& position) const
{
    const auto [line, column] = position;
    if (column == 0)
        return 0;
    // Compared by address in the loop, so GetRun must refer to an element of this line's own runs,
    // not to a copy.
    const fribidixx::Run* const target = column < lines.GetLength(line) ? &lines.GetRun(position) : nullptr;
    float advance = 0;
    for (const fribidixx::Run& run : lines[line].runs) {
        if (&run == target)
            return advance + (run.IsRightToLeft() == lines.IsRightToLeft() ? GetWidth(line, run.begin, column)
                                                                           : GetWidth(line, column, run.end));
        advance += GetWidth(line, run.begin, run.end);
    }
    return advance;
}

float WidgetTextInput::ToX(float advance, float width) const
{
    // In a field 200 wide, something 50 wide at advance 30 has its left end at 120 when lines
    // start at the right.
    return lines.IsRightToLeft() ? field_width - advance - width : advance;
}

Vector2f WidgetTextInput::GetCursorPosition() const
{
    // Spaces that hang at the end of a wrapped line may reach beyond the field.
    const float advance = std::min(GetAdvance(cursor), field_width - CURSOR_WIDTH);
    return {ToX(advance, CURSOR_WIDTH), cursor.line * GetLineHeight() + TEXT_TOP};
}

Vector2f WidgetTextInput::GetCursorSize() const
{
    return {CURSOR_WIDTH, ElementUtilities::GetFontSize(text_element) + 4.0f};
}

int WidgetTextInput::CalculateLineIndex(float y) const
{
    // The lower limit of 1 keeps a zero line height out of the division. Points above or below the
    // text give the first or last line; there must be at least one line.
    return std::clamp(Math::RealToInteger(y / std::max(GetLineHeight(), 1.0f)), 0, lines.GetCount() - 1);
}

int WidgetTextInput::CalculateCharacterIndex(int line, float advance) const
{
    int column = 0;
    // A single run against the line belongs here too, as its advance does not grow with the
    // column. Each line needs at least one run for this test.
    if (const auto& runs = lines[line].runs; runs.size() > 1 || runs[0].IsRightToLeft() != lines.IsRightToLeft()) {
        // On its way along the text, the cursor goes back and forth.
        float nearest = advance;
        // "nearest" begins as the distance to column 0, whose advance is 0. A point before the
        // line's start makes it negative, and column 0 stays.
        for (int next = 1; next <= lines.GetLength(line); ++next) {
            const float distance = std::abs(GetAdvance({line, next}) - advance);
            if (distance < nearest) {
                nearest = distance;
                column = next;
            }
        }
        return column;
    }
    // Binary search for the first column beyond the point, or the line's end.
    for (int end = lines.GetLength(line); column < end;) {
        const int middle = column + (end - column) / 2;
        if (GetAdvance({line, middle}) > advance)
            end = middle;
        else
            column = middle + 1;
    }
    // With letters 10 wide, a point at 24 finds column 3 and goes back to 2; at 26 it stays at 3.
    // Halfway, the later column wins.
    const bool previous_is_nearer =
        column > 0 && GetAdvance({line, column}) - advance > advance - GetAdvance({line, column - 1});
    return previous_is_nearer ? column - 1 : column;
}

void WidgetTextInput::ScrollToCursor(Revealing revealing)
{
    if (!working)
        return;
    // The cursor's place and the client size are read below, so a pending layout has to be done
    // first.
    parent->UpdateLayout();
    const Vector2f position = GetCursorPosition();
    Vector2f size = GetCursorSize();
    // Letters reach below the cursor. They count where the view moves from line to line and has room for one.
    const bool moves = lines.GetCount() > 1 && parent->GetClientHeight() < parent->GetScrollHeight();
    if (revealing == Revealing::LETTERS && moves && GetLetterHeight() <= parent->GetClientHeight())
        size.y = std::max(size.y, GetLetterHeight());
    if (const float top = Reveal(parent->GetScrollTop(), parent->GetClientHeight(), position.y, size.y);
        top != parent->GetScrollTop())
        parent->SetScrollTop(top);
    if (const float left = Reveal(parent->GetScrollLeft(), parent->GetClientWidth(), position.x, size.x);
        left != parent->GetScrollLeft())
        parent->SetScrollLeft(left);
    // Read back from the control for OnLayout, which restores this offset after formatting.
    scroll_offset = {parent->GetScrollLeft(), parent->GetScrollTop()};
}

// Drawing

void WidgetTextInput::UpdateSelectionColours()
{
    if (!working)
        return;
    const auto own_colour = [&](const char* name, const Colourb& otherwise) {
        const Property* property = selection_element ? selection_element->GetLocalProperty(name) : nullptr;
        return property ? property->Get<Colourb>() : otherwise;
    };
    // Without a colour of its own, selected text inverts the control's colour, and the background
    // inverts the text colour chosen here. Red selected text alone thus gets a cyan background.
    const Colourb text_colour = own_colour("color", Invert(parent->GetProperty<Colourb>("color")));
    selected_text_element->SetProperty("color", Property(text_colour, Property::COLOUR));
    selection_colour = own_colour("background-color", Invert(text_colour));
    // The highlight's colour is stored in its vertices, so PlaceLines must build them again.
    format_due = true;
}

void WidgetTextInput::OnRender()
{
    const bool has_cursor = cursor_visible && !parent->IsDisabled();
    if (!working || (!has_cursor && selection_length == 0))
        return;
    ElementUtilities::SetClippingRegion(text_element);
    // The geometry is kept in content coordinates, so scrolling only shifts this origin.
    const Vector2f origin =
        parent->GetAbsoluteOffset(Box::CONTENT) - Vector2f(parent->GetScrollLeft(), parent->GetScrollTop());
    selection_geometry.Render(origin);
    if (!has_cursor)
        return;

    // Each layout and each change of colour passes through PlaceLines, which empties it.
    if (cursor_geometry.IsEmpty())
        cursor_geometry.AddQuad({0, 0}, GetCursorSize(), parent->GetProperty<Colourb>("color"));
    // Built at zero and shifted here, so a moved cursor needs no new geometry.
    cursor_geometry.Render(origin + GetCursorPosition());
}

} // namespace Folio::Controls
