/*
 * Breaks the text of a field into display lines and converts between indices and positions of line
 * and column. Break takes the glyphs of each line from the element, pads them with fillers to one
 * unit for each unit of the text, and splits them into runs. ToPosition and Advance rely on that
 * count; GetGlyphs takes the fillers out again.
 */
#include "controls/text/TextLines.h"

#include "document/elements/ElementUtilities.h"

#include <algorithm>

namespace Folio::Controls {

using namespace Core;

namespace {

constexpr word FILLER = 0xFEFF;

bool IsLamAlefLigature(word character)
{
    return character >= 0xFEF5 && character <= 0xFEFC;
}

WString ToWString(const std::vector<word>& units)
{
    return WString(units.data(), units.data() + units.size());
}

/// One or two spaces after a wrap stay at the end of the line, where they push no word in. More start the next line.
int CountHangingSpaces(const WString& text, WString::size_type begin)
{
    int count = 0;
    // Counting stops at 3, which is already too many: two spaces give 2, five give 0.
    while (count < 3 && begin + count < text.Length() && text[begin + count] == ' ')
        ++count;
    return count < 3 ? count : 0;
}

/// The glyphs of a line with one unit for each unit of the text that they stand for, from `begin` on.
std::vector<word> AlignWithText(const WString& glyphs, const WString& text, size_t begin)
{
    std::vector<word> aligned;
    // Answers 0 past the end of the text, which ends the loops below.
    const auto next = [&] { return begin + aligned.size() < text.Length() ? text[begin + aligned.size()] : 0; };
    for (WString::size_type i = 0; i < glyphs.Length() && next(); ++i) {
        // Shaping drops fillers that the text had already.
        while (next() == FILLER && glyphs[i] != FILLER)
            aligned.push_back(FILLER);
        // A ligature that the text holds itself counts once. One made by shaping covers two
        // letters and gets a filler after it.
        const bool stands_for_two = IsLamAlefLigature(glyphs[i]) && next() != glyphs[i];
        if (next())
            aligned.push_back(glyphs[i]);
        if (stands_for_two && next())
            aligned.push_back(FILLER);
    }
    return aligned;
}

} // namespace

void TextLines::SetLiteralText(ElementText& element, const WString& text)
{
    // A text of "&lt;" becomes "&amp;lt;", which the element shows as "&lt;" again.
    element.SetText(text.Replace(WString("&").CString(), WString("&amp;").CString()));
}

void TextLines::Break(ElementText& element, const WString& text, float maximum_width, bool from_right)
{
    right_to_left = from_right;
    lines.clear();
    // `index` counts in the field's text and `element_index` in the element's, where each "&"
    // takes five units, so the two can drift apart.
    int index = 0, element_index = 0;
    for (bool is_last = false; !is_last;) {
        WString glyphs;
        int element_length;
        float width;
        is_last = element.GenerateLine(glyphs, element_length, width, element_index, maximum_width, 0, false);
        element_index += element_length;

        const bool has_line_feed = !glyphs.Empty() && glyphs[glyphs.Length() - 1] == '\n';
        if (!is_last && !has_line_feed) {
            const WString spaces(CountHangingSpaces(element.GetText(), element_index), ' ');
            glyphs += spaces;
            element_index += spaces.Length();
        }

        std::vector<word> units = AlignWithText(glyphs, text, index);
        // Without a font, or where a style collapses white space, the element shows less than the text holds.
        if (is_last)
            units.resize(text.Length() - index, FILLER);
        // The line feed is counted here before it is dropped below, so that the next line begins
        // after it: "ab" and "cd" with a line feed between them begin at 0 and 3.
        const int begin = std::exchange(index, index + int(units.size()));
        if (has_line_feed && !units.empty())
            units.pop_back();
        const WString line = ToWString(units);
        std::vector<fribidixx::Run> runs = fribidixx::split(line, right_to_left);
        if (right_to_left)
            std::reverse(runs.begin(), runs.end());
        lines.push_back({line, begin, width, std::move(runs)});
    }
}

float TextLines::GetWidth() const
{
    return std::max_element(lines.begin(), lines.end(), [](const Line& a, const Line& b) { return a.width < b.width; })
        ->width;
}

WString TextLines::GetGlyphs(int line, int first, int end) const
{
    const word* text = lines[line].text.CString();
    std::vector<word> glyphs(text + first, text + end);
    glyphs.erase(std::remove(glyphs.begin(), glyphs.end(), FILLER), glyphs.end());
    return ToWString(glyphs);
}

const fribidixx::Run& TextLines::GetRun(const Position& position) const
{
    // Touching the column comes first, then the lower level: where runs of levels 0 and 1 meet,
    // both touch and level 0 wins.
    const auto rank = [&](const fribidixx::Run& run) {
        const bool touches = run.begin <= position.column && position.column <= run.end;
        return std::pair(!touches, run.level);
    };
    const std::vector<fribidixx::Run>& runs = lines[position.line].runs;
    return *std::min_element(runs.begin(), runs.end(), [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
}

TextLines::Position TextLines::ToPosition(int index) const
{
    const auto after =
        std::partition_point(lines.begin() + 1, lines.end(), [&](const Line& line) { return line.begin <= index; });
    const int line = int(after - lines.begin()) - 1;
    return {line, std::clamp(index - lines[line].begin, 0, GetLength(line))};
}

TextLines::Position TextLines::Advance(Position position, int distance) const
{
    position.column += distance;
    while (position.column < 0 && position.line > 0)
        position.column += GetLength(--position.line) + 1;
    while (position.column > GetLength(position.line) && position.line + 1 < GetCount())
        position.column -= GetLength(position.line++) + 1;
    return {position.line, std::clamp(position.column, 0, GetLength(position.line))};
}

} // namespace Folio::Controls
