/*
 * Finds where a mark goes on its letter, from the font's anchors or else by centring, and then
 * moves it clear of the marks already there. SetLetter has to come before Place, which remembers
 * each mark's area for the next.
 */
#include "document/text/MarkPlacer.h"

#include "document/text/Font.h"
#include "document/text/FontGlyph.h"
#include "document/text/OpenType.h"

#include <cmath>

namespace Folio::Core {
namespace {

constexpr float gap = 1;

Vector2f ToFloat(const Vector2i& vector)
{
    return Vector2f(static_cast<float>(vector.x), static_cast<float>(vector.y));
}

} // namespace

// Scaled to pixels of the screen, as a bitmap may have fewer. The end is computed from begin,
// which must stay declared before it.
MarkPlacer::Area::Area(const FontGlyph& glyph, const Vector2f& pen)
    : begin(pen +
            ToFloat(Vector2i(glyph.bitmap_offset.x, -glyph.bitmap_offset.y)) * (Font::resolution / glyph.resolution)),
      end(begin + ToFloat(glyph.bitmap_size) * (Font::resolution / glyph.resolution))
{
}

bool MarkPlacer::Area::Covers(const Area& other) const
{
    return begin.x < other.end.x && other.begin.x < end.x && begin.y < other.end.y && other.begin.y < end.y;
}

Vector2f MarkPlacer::Place(const FontGlyph& mark)
{
    const Area letter_area(*letter, Vector2f(0, 0));
    const Vector2f middle = letter_area.GetMiddle();
    Vector2f pen(0, 0);
    // Anchors come in 64ths of a pixel: base_x 640 and mark_x 128 put the mark 8 pixels to the
    // right.
    const auto anchors = open_type.LookupBaseMark(letter->character, mark.character, size);
    // Fonts count upwards, pages downwards.
    if (anchors)
        pen = ToFloat(Vector2i(anchors->base_x - anchors->mark_x, anchors->mark_y - anchors->base_y)) / 64;
    else
        pen.x = std::round(middle.x - Area(mark, pen).GetMiddle().x);

    // Decided once, before any move, so that each step pushes the same way. A mark ending at -18
    // over an area beginning at -20 moves by -3.
    const bool is_above = Area(mark, pen).GetMiddle().y < middle.y;
    const auto avoid = [&](const Area& other) {
        const Area area(mark, pen);
        if (area.Covers(other))
            pen.y += is_above ? other.begin.y - gap - area.end.y : other.end.y + gap - area.begin.y;
    };
    // Where the font gives a place, a mark may stand inside its letter.
    if (!anchors)
        avoid(letter_area);
    for (const Area& other : taken)
        avoid(other);
    taken.push_back(Area(mark, pen));
    return pen;
}

} // namespace Folio::Core
