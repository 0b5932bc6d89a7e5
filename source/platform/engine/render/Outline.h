#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Mat4.h"

namespace pelio2d {

/// Draws the outline of a rectangle at once. For debugging, from inside a render command.
void drawOutlineNow(const Rect& rect, const FloatColour& colour, const Mat4& transform = Mat4::identity,
                    float pixelsWide = 1);

/// Prepares drawing from client memory with a position at attribute 0 and a premultiplied colour at attribute 1.
void useVertexColours(const Mat4& transform);

} // namespace pelio2d
