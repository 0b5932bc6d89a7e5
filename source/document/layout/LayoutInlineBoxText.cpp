/*
 * Lays out a text line by line. The constructor measures the first word, by which the line box
 * judges whether the text may begin there; FlowContent then replaces that width with the width of
 * the characters that really fit. What is left over becomes a new box with a later line_begin, not
 * a chained one. Once the line closes, the pieces add their strings to the same text element, the
 * first one clearing the old lines.
 */
#include "document/layout/LayoutInlineBoxText.h"

#include "document/elements/ElementText.h"
#include "document/layout/LayoutEngine.h"
#include "document/layout/LayoutLineBox.h"
#include "document/style/StyleNames.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/Log.h"

namespace Folio::Core {
namespace {

// Explains a missing font face for the warning in BuildWordBox. The answer is empty when there is
// nothing to add, and otherwise starts with a space because it is put straight behind a full stop.
String DescribeMissingFace(const Element& element)
{
    const String family = element.GetProperty<String>(FONT_FAMILY);
    const bool italic = element.GetProperty<int>(FONT_STYLE) == Font::STYLE_ITALIC;
    // A face that can't be used says itself what is wrong with it.
    if (family.Empty() || FontDatabase::HasFace(family, italic ? Font::STYLE_ITALIC : Font::STYLE_NORMAL))
        return "";
    const bool has_other_style = FontDatabase::HasFace(family, italic ? Font::STYLE_NORMAL : Font::STYLE_ITALIC);
    // The style is named only if the family is loaded in the other one; otherwise the whole family
    // is missing.
    const char* const missing = !has_other_style ? "" : italic ? "italic " : "upright ";
    return String(" No ") + missing + "font face of the family '" + family + "' is loaded.";
}

} // namespace

LayoutInlineBoxText::LayoutInlineBoxText(ElementText* text_element, int line_begin)
    : LayoutInlineBox(text_element, Box()), text_element(text_element), line_begin(line_begin)
{
    BuildWordBox();
}

void LayoutInlineBoxText::BuildWordBox()
{
    if (!text_element->GetFontFaceHandle()) {
        height = 0;
        baseline = 0;
        Log::Message(Log::Warning, "No font face defined on element %s. Please specify a font-family in your RCSS.%s",
                     text_element->GetAddress().CString(), DescribeMissingFace(*text_element).CString());
        return;
    }

    float word_width = 0;
    // A false answer means that the text may be split between lines, which frees the first word
    // from the right spacing.
    can_overflow = !text_element->GenerateToken(word_width, line_begin);
    box.SetContent({word_width, height});
}

LayoutInlineBox* LayoutInlineBoxText::FlowContent(bool first_box, float available_width, float right_spacing_width)
{
    int line_length = 0;
    float line_width = 0;
    const bool text_ended = text_element->GenerateLine(line_text, line_length, line_width, line_begin, available_width,
                                                       right_spacing_width, first_box);
    box.SetContent({line_width, box.GetSize().y});
    LayoutInlineBox::FlowContent(first_box, available_width, right_spacing_width);

    // The caller takes ownership of the new box. If this piece began at 12 and took 20 characters,
    // the rest begins at 32.
    return text_ended ? nullptr : new LayoutInlineBoxText(text_element, line_begin + line_length);
}

void LayoutInlineBoxText::CalculateBaseline(float& ascender, float& descender)
{
    ascender = height - baseline;
    descender = baseline;
}

void LayoutInlineBoxText::OffsetBaseline(float ascender)
{
    position.y += ascender - (height - baseline);

    // Half of what the line height adds to the font's own goes above the letters.
    const FontFaceHandle* font = text_element->GetFontFaceHandle();
    // With height 20, baseline 6, a font height of 16 and a line ascender of 14, the top is 0 and
    // the letters start at 0 + 4 / 2 = 2.
    const float leading = height - (font ? font->GetLineHeight() : 0);
    position.y = LayoutEngine::Round(position.y + leading * 0.5f);
}

bool LayoutInlineBoxText::CanOverflow() const
{
    return can_overflow;
}

void LayoutInlineBoxText::PositionElement()
{
    if (line_begin == 0) {
        LayoutInlineBox::PositionElement();
        text_element->ClearLines();
        text_element->AddLine({0, 0}, line_text);
    } else {
        // The element stands where its first piece put it, so that piece must be positioned before
        // the later lines are added relative to it.
        const Vector2f first_line = text_element->GetRelativeOffset(Box::BORDER);
        text_element->AddLine(line->GetRelativePosition() + position - first_line, line_text);
    }
}

void LayoutInlineBoxText::SizeElement(bool)
{
    // A text element has no box: its lines say where it is.
}

} // namespace Folio::Core
