/*
 * Works out a frame's quad and the blur distance from the animation's header and bounds, without
 * needing a sprite class. Flipping mirrors the rectangle within the stage, not within itself.
 */
#include "animation/Placement.h"

#include "animation/Core.h"

namespace DUD {

void placeFrame(pelio2d::Quad& quad, Core& core, uint32_t frame, bool flippedX, bool flippedY)
{
    const vec2 &offset = core.getDaoHandler()->getBoundingOffset(frame),
               &size = core.getDaoHandler()->getBoundingSize();
    const FileHeader& stage = core.getFileHeader();
    float x = flippedX ? stage.width - offset.x - size.x : offset.x;
    // With height 600, offset 50 and size 200, the bottom edge is 600 - 50 - 200 = 350, or 50 when
    // flipped.
    float y = flippedY ? offset.y : stage.height - offset.y - size.y;
    quad.bottomLeft.position = {x, y, 0};
    quad.bottomRight.position = {x + size.x, y, 0};
    quad.topLeft.position = {x, y + size.y, 0};
    quad.topRight.position = {x + size.x, y + size.y, 0};
}

pelio2d::Vec2 blurSize(Core& core, float scaleX, float scaleY)
{
    // Both scales are divisors and must not be zero.
    return {0.5f / (core.getFileHeader().width * scaleX), 0.5f / (core.getFileHeader().height * scaleY)};
}

} // namespace DUD
