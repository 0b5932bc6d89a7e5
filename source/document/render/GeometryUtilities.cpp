/*
 * Turns a rectangle into four corner vertices and two triangles that share the diagonal from top
 * right to bottom left.
 */
#include "document/render/GeometryUtilities.h"

#include <initializer_list>

namespace Folio::Core {

void GeometryUtilities::GenerateQuad(Vertex* vertices, unsigned short* indices, const Vector2f& origin,
                                     const Vector2f& dimensions, const Colourb& colour, int index_offset)
{
    GenerateQuad(vertices, indices, origin, dimensions, colour, Vector2f(0, 0), Vector2f(1, 1), index_offset);
}

void GeometryUtilities::GenerateQuad(Vertex* vertices, unsigned short* indices, const Vector2f& origin,
                                     const Vector2f& dimensions, const Colourb& colour, const Vector2f& top_left,
                                     const Vector2f& bottom_right, int index_offset)
{
    // Origin (10, 20) and dimensions (30, 40) give an end of (40, 60).
    const Vector2f end = origin + dimensions;
    vertices[0] = {origin, colour, top_left};
    vertices[1] = {Vector2f(end.x, origin.y), colour, Vector2f(bottom_right.x, top_left.y)};
    vertices[2] = {end, colour, bottom_right};
    vertices[3] = {Vector2f(origin.x, end.y), colour, Vector2f(top_left.x, bottom_right.y)};

    // Both triangles wind the same way. With an offset of 4 the indices are 4, 7, 5, 5, 7, 6. The
    // offset plus 3 must not exceed 65535, the largest unsigned short.
    for (int corner : {0, 3, 1, 1, 3, 2})
        *indices++ = static_cast<unsigned short>(index_offset + corner);
}

} // namespace Folio::Core
