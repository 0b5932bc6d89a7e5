/*
 * Lays out nine textured tiles over the padding area of an element. CompleteTiles settles which
 * tiles there are, pairing opposite edges and demanding a centre. ArrangeTiles then measures the
 * tiles, shrinks corners that don't fit, and places the pieces, with the edges and the centre
 * taking what the corners and edges leave over.
 */
#include "document/render/DecoratorTiledBox.h"

#include "document/elements/Element.h"

namespace Folio::Core {
namespace {

// The values index tiles, so their order must match the order in which DecoratorTiledBoxInstancer
// registers its names.
enum TileIndex { TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT, LEFT, RIGHT, TOP, BOTTOM, CENTRE, TILE_COUNT };

/// Two corners that share a side of the element, and the edge that leaves each of them at a right angle.
struct Side {
    int axis;
    int corners[2];
    int edges[2];
};

constexpr Side SIDES[] = {
    {0, {TOP_LEFT, TOP_RIGHT}, {LEFT, RIGHT}},
    {0, {BOTTOM_LEFT, BOTTOM_RIGHT}, {LEFT, RIGHT}},
    {1, {TOP_LEFT, BOTTOM_LEFT}, {TOP, BOTTOM}},
    {1, {TOP_RIGHT, BOTTOM_RIGHT}, {TOP, BOTTOM}},
};

} // namespace

bool DecoratorTiledBox::CompleteTiles()
{
    return CompletePair(LEFT, RIGHT, Tile::MIRRORED_HORIZONTALLY) &&
           CompletePair(TOP, BOTTOM, Tile::MIRRORED_VERTICALLY) && tiles[CENTRE].HasTexture();
}

void DecoratorTiledBox::ArrangeTiles(Element* element, Pieces& pieces) const
{
    const Vector2f surface = element->GetBox().GetSize(Box::PADDING);
    // The unscaled dimensions stay in own. An edge may already have shrunk for one side when the
    // opposite side asks whether it was as broad as its corner.
    Vector2f own[TILE_COUNT], size[TILE_COUNT];
    for (int tile = 0; tile < TILE_COUNT; ++tile)
        size[tile] = own[tile] = tiles[tile].GetDimensions(element);

    for (const auto& [axis, corners, edges] : SIDES) {
        const float both = size[corners[0]][axis] + size[corners[1]][axis];
        if (surface[axis] >= both)
            continue;
        for (int i : {0, 1}) {
            // Corners of 30 and 30 on a surface of 40 are scaled by 40 / 60 to 20 each. The
            // division is never by zero for a surface of zero or more, as that case has been
            // skipped above.
            size[corners[i]][axis] *= surface[axis] / both;
            if (own[corners[i]][axis] == own[edges[i]][axis])
                size[edges[i]][axis] = size[corners[i]][axis];
        }
    }

    const auto place = [&](TileIndex tile, const Vector2f& origin, const Vector2f& tile_surface) {
        PlaceTile(tile, element, pieces, origin, tile_surface, size[tile]);
    };
    const auto [width, height] = std::pair(surface.x, surface.y);
    place(TOP_LEFT, {0, 0}, size[TOP_LEFT]);
    place(TOP, {size[TOP_LEFT].x, 0}, {width - size[TOP_LEFT].x - size[TOP_RIGHT].x, size[TOP].y});
    place(TOP_RIGHT, {width - size[TOP_RIGHT].x, 0}, size[TOP_RIGHT]);
    place(LEFT, {0, size[TOP_LEFT].y}, {size[LEFT].x, height - size[TOP_LEFT].y - size[BOTTOM_LEFT].y});
    place(RIGHT, {width - size[RIGHT].x, size[TOP_RIGHT].y},
          {size[RIGHT].x, height - size[TOP_RIGHT].y - size[BOTTOM_RIGHT].y});
    place(BOTTOM_LEFT, {0, height - size[BOTTOM_LEFT].y}, size[BOTTOM_LEFT]);
    place(BOTTOM, {size[BOTTOM_LEFT].x, height - size[BOTTOM].y},
          {width - size[BOTTOM_LEFT].x - size[BOTTOM_RIGHT].x, size[BOTTOM].y});
    place(BOTTOM_RIGHT, surface - size[BOTTOM_RIGHT], size[BOTTOM_RIGHT]);
    place(CENTRE, {size[LEFT].x, size[TOP].y},
          {width - size[LEFT].x - size[RIGHT].x, height - size[TOP].y - size[BOTTOM].y});
}

} // namespace Folio::Core
