#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/text/Font.h"

#include <string>
#include <vector>

namespace pelio2d {

struct PlacedGlyph {
    FT_Face face;
    unsigned index;
    /// From the beginning of the line and its baseline, y up.
    Vec2 position;
    /// Arabic letters touch each other.
    bool joins;
};

struct TextLine {
    std::vector<PlacedGlyph> glyphs;
    float width = 0;
    /// Whether marks stand above or below the letters, as vowels do in Arabic and Hebrew.
    bool hasMarks = false;
};

/// Breaks a text into lines, orders right-to-left parts and joins letters.
///
/// All measures are pixels at the size that the font has. A width of 0 breaks only where the text does. Lines break
/// after blanks and around Chinese characters, and inside a word only when it is wider than a line.
std::vector<TextLine> layOutText(Font& font, const std::string& text, float width);

} // namespace pelio2d
