#pragma once

#include "document/values/Types.h"
#include "document/values/Vector2.h"

#include <memory>

namespace Folio::Core {

/// The picture of one character at one size, and its place on the line.
class FontGlyph {
public:
    /// 0 while the character has no glyph.
    word character = 0;
    /// Of the outline, in document units.
    Vector2i size{0, 0};
    /// Pixels of the bitmap in a document unit: those of the screen, or fewer where a texture has no room for them.
    float resolution = 1;
    /// From the pen to the left edge and from the baseline up to the top edge, in pixels of the bitmap.
    Vector2i bitmap_offset{0, 0};
    /// In document units.
    int advance = 0;
    /// A byte of coverage for each pixel, row by row without gaps; null when there is nothing to see, or when
    /// the glyph is too large to be drawn. Shared with the handles of other faces that lack the character.
    std::shared_ptr<byte[]> bitmap;
    Vector2i bitmap_size{0, 0};

    bool is_mark = false;
    /// The font joins the character with others that follow it, and has a glyph for the result.
    bool begins_ligature = false;
};

} // namespace Folio::Core
