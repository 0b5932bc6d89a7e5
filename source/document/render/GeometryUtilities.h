#pragma once

#include "document/values/Vertex.h"

namespace Folio::Core {

/// Writes the quads that almost everything on a page is made of.
class GeometryUtilities {
public:
    /// Writes four vertices, clockwise from the top left, and six indices. `index_offset` is the
    /// number of vertices that stand before them in the caller's list.
    static void GenerateQuad(Vertex* vertices, unsigned short* indices, const Vector2f& origin,
                             const Vector2f& dimensions, const Colourb& colour, int index_offset = 0);
    static void GenerateQuad(Vertex* vertices, unsigned short* indices, const Vector2f& origin,
                             const Vector2f& dimensions, const Colourb& colour, const Vector2f& top_left_texcoord,
                             const Vector2f& bottom_right_texcoord, int index_offset = 0);
};

} // namespace Folio::Core
