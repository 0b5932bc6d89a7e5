#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"

namespace pelio2d {

/// One corner as GL reads it: 3 floats, 4 bytes, 2 floats.
struct Vertex {
    Vec3 position;
    ByteColour colour;
    Vec2 texCoord;
};
static_assert(sizeof(Vertex) == 24);

struct Quad {
    Vertex topLeft, bottomLeft, topRight, bottomRight;
};

} // namespace pelio2d
