/*
 * Helpers that draw a rectangle as a node and spread points over an area in a loose grid.
 */
#include "ui/dialogs/DialogTools.h"

#include "platform/package/Log.h"

#include <cstdlib>

namespace zu::DialogTools {

using namespace pelio2d;

ColoredRect* ColoredRect::create(const Size& size, const FloatColour& colour, bool filled)
{
    auto* rect = pooled(new ColoredRect);
    if (filled) {
        logLine("size=(%f, %f), color=(%f, %f, %f, %f)", size.width, size.height, colour.r, colour.g, colour.b,
                colour.a);
        rect->drawSolidRect({}, {size.width, size.height}, colour);
    } else {
        rect->drawRect({}, {size.width, size.height}, colour);
    }
    rect->setContentSize(size);
    rect->setAnchorPoint({0.5f, 0.5f});
    return rect;
}

std::vector<Vec2> RandomGridGenerator::createGrid(const Size& area, const Size& cell, int jitter)
{
    std::vector<Vec2> points;
    // A cell size of zero or less would keep the loops below from ever reaching the edge of the
    // area.
    if (cell.width <= 0 || cell.height <= 0)
        return points;
    // A jitter of 10 gives whole shifts from -5 to 4. It is drawn separately for x and y.
    const auto shift = [jitter] { return float(jitter > 0 ? std::rand() % jitter - jitter / 2 : 0); };
    // The last column may overhang: a width of 250 with cells of 100 gives centres at 50, 150 and
    // 250 before the shift.
    for (float x = 0; x < area.width; x += cell.width)
        for (float y = 0; y < area.height; y += cell.height)
            points.push_back({x + cell.width / 2 + shift(), y + cell.height / 2 + shift()});
    return points;
}

} // namespace zu::DialogTools
