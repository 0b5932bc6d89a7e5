#pragma once

#include "platform/engine/Geometry.h"
#include "platform/engine/Quad.h"

#include <cstdint>

namespace DUD {

class Core;

/// Where sprites show the frames of an animation: the texture holds only a frame's bounding rectangle, which lies
/// elsewhere on the stage in every frame. Node space has y up, the stage y down.
void placeFrame(pelio2d::Quad& quad, Core& core, uint32_t frame, bool flippedX, bool flippedY);

/// Half a pixel of the stage as it is shown, in texture coordinates: how far the smoothing programs look around.
pelio2d::Vec2 blurSize(Core& core, float scaleX, float scaleY);

} // namespace DUD
