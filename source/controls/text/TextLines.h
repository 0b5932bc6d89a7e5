#pragma once

#include "document/elements/ElementText.h"
#include "document/text/Shape.h"

#include <vector>

namespace Folio::Controls {

/// The text of a field, broken into display lines.
///
/// An index counts the UTF-16 units of the text. A position is a line and a column, and says more than an index: where
/// a line is wrapped, its end and the start of the next line are two positions with one index.
///
/// Lines hold what is drawn, with one unit for each unit of the text. Where Arabic shaping joins two letters into one
/// glyph, a filler that is neither drawn nor measured keeps the count.
class TextLines {
public:
    struct Position {
        int line = 0;
        int column = 0;
    };
    struct Line {
        /// Without the line feed that ends it.
        Core::WString text;
        /// The index of its first character.
        int begin = 0;
        float width = 0;
        /// Its runs, from the side on which it begins.
        std::vector<fribidixx::Run> runs{{0, 0, 0}};
    };

    /// Gives the element a text so that it shows it literally, entities included.
    static void SetLiteralText(Core::ElementText& element, const Core::WString& text);

    /// Lets the element, which was given this text, break it. There is always one line at least.
    void Break(Core::ElementText& element, const Core::WString& text, float maximum_width, bool right_to_left);

    /// On which side lines begin.
    bool IsRightToLeft() const { return right_to_left; }
    int GetCount() const { return int(lines.size()); }
    const Line& operator[](int line) const { return lines[line]; }
    int GetLength(int line) const { return int(lines[line].text.Length()); }
    float GetWidth() const;
    /// What is drawn for the columns from `first` up to `end`.
    Core::WString GetGlyphs(int line, int first, int end) const;

    /// The run in which a cursor stands: between two, the one that belongs to the line or is nearer to it.
    const fribidixx::Run& GetRun(const Position& position) const;

    int ToIndex(const Position& position) const { return lines[position.line].begin + position.column; }
    /// At a wrap, the start of the next line. An index beyond the text gives its end.
    Position ToPosition(int index) const;
    /// So many positions on or back, within the text.
    Position Advance(Position position, int distance) const;

private:
    std::vector<Line> lines{1};
    bool right_to_left = false;
};

} // namespace Folio::Controls
