#pragma once

#include "platform/engine/scene/ShapeNode.h"

#include <vector>

namespace zu::DialogTools {

/// A filled or outlined rectangle, anchored at its centre.
class ColoredRect : public pelio2d::ShapeNode {
public:
    static ColoredRect* create(const pelio2d::Size& size, const pelio2d::FloatColour& colour, bool filled = true);
};

struct RandomGridGenerator {
    /// The centres of the cells that cover the area, column by column, each shifted by up to half the jitter.
    static std::vector<pelio2d::Vec2> createGrid(const pelio2d::Size& area, const pelio2d::Size& cell, int jitter);
};

} // namespace zu::DialogTools
