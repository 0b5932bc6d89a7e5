#pragma once

#include "document/values/Colour.h"
#include "document/values/Vector2.h"

namespace Folio::Core {

/// One corner of a drawn triangle, in the very bytes that are uploaded into vertex buffers.
struct Vertex {
    Vector2f position;
    Colour<unsigned char, 255> colour;
    Vector2f tex_coord;
};

static_assert(sizeof(Vertex) == 20, "renderers upload vertices as they are");

} // namespace Folio::Core
