#pragma once

#include "platform/skeleton/SkeletonData.h"

#include <optional>
#include <string>

namespace skeleton {

/// Reads the two JSON files of a skeleton. Nothing, after one log line, when either is missing or damaged.
///
/// The atlas:
///
///     picture       the PNG beside the atlas
///     regions       name -> [x, y, width, height], in pixels from the top left
///
/// The data. Y points up, angles are degrees counter-clockwise, times are seconds. A value left out is 0, a scale 1.
///
///     bones         list, parents first: name, parent (not for the first), at [x, y], turn, scale [x, y]
///     slots         list, in drawing order: name, bone, show (the attachment at rest, or "")
///     attachments   slot -> name -> kind, and with it
///       "region"      region, at, turn, size [w, h]: a picture centred on `at`
///       "box"         points [[x, y], ...], at least 3: touched, but not drawn
///       "mesh"        region, points, uv (0 to 1 in the region, v down), triangles (indexes), hull
///     animations    name -> length, and
///       bones         bone -> at, turn, scale: keys [time, value..., curve]; added to the rest pose, scale multiplied
///       slots         slot -> show [[time, attachment or ""], ...], colour [[time, "rrggbbaa"], ...]
///
/// Keys rise in time and lie within the length. A curve is "smooth" or "step"; without one the value moves evenly.
/// There are at most 256 bones, slots, regions and animations. `scale` multiplies all lengths.
std::optional<SkeletonData> readSkeleton(const std::string& dataFile, const std::string& atlasFile, float scale);

} // namespace skeleton
