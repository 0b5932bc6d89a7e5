#pragma once

#include "platform/engine/Node.h"
#include "platform/engine/RenderCommand.h"

#include <string>
#include <vector>

namespace pelio2d {

/// Sparks, smoke and snow: many small pictures that are born around a node and fly by themselves.
///
/// The description is a JSON object. A pair is [middle, spread], and each particle gets a value within middle ± spread.
/// Lengths are design units, times seconds; direction 0 is right, 90 up.
///
///     picture            required; from the package root
///     most, rate         alive at once, at most 2000 (100); born a second (20)
///     seconds            how long it gives; -1 without end (-1)
///     area [w, h]        born in this rectangle around the node ([0, 0])
///     life, direction, speed   pairs ([1, 0], [90, 0], [50, 0])
///     pull [x, y]        added to the speed each second ([0, 0])
///     size, size_end     pair and number: width at birth and at death ([16, 0], as at birth)
///     colour, colour_end rrggbbaa (ffffffff, as at birth)
///     glow               adds light instead of covering (false)
class ParticleSystem : public Node {
public:
    /// Null when the description or its picture is missing or damaged.
    static ParticleSystem* create(const std::string& descriptionFile);
};

} // namespace pelio2d
