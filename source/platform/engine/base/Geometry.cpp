/*
 * Tests and joins rectangles by their edges, which are taken as they come, so width and height
 * must not be negative.
 */
#include "platform/engine/base/Geometry.h"

namespace pelio2d {

const Rect Rect::ZERO;

bool Rect::equals(const Rect& other) const
{
    return origin.x == other.origin.x && origin.y == other.origin.y && size.width == other.size.width &&
           size.height == other.size.height;
}

bool Rect::containsPoint(const Vec2& point) const
{
    return point.x >= getMinX() && point.x <= getMaxX() && point.y >= getMinY() && point.y <= getMaxY();
}

bool Rect::intersectsRect(const Rect& other) const
{
    return getMinX() <= other.getMaxX() && other.getMinX() <= getMaxX() && getMinY() <= other.getMaxY() &&
           other.getMinY() <= getMaxY();
}

bool Rect::intersectsCircle(const Vec2& centre, float radius) const
{
    // The nearest point is the centre itself when that lies inside, which gives distance 0.
    // `std::clamp` requires that the minimum does not exceed the maximum.
    const Vec2 nearest(std::clamp(centre.x, getMinX(), getMaxX()), std::clamp(centre.y, getMinY(), getMaxY()));
    return nearest.distance(centre) <= radius;
}

Rect Rect::unionWithRect(const Rect& other) const
{
    // An empty rectangle still counts: `ZERO` joined with {5, 5, 1, 1} gives {0, 0, 6, 6}.
    const float x = std::min(getMinX(), other.getMinX());
    const float y = std::min(getMinY(), other.getMinY());
    return {x, y, std::max(getMaxX(), other.getMaxX()) - x, std::max(getMaxY(), other.getMaxY()) - y};
}

} // namespace pelio2d
