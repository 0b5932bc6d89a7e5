/*
 * Normalizes vectors with an approximate inverse square root and tests points and segments against
 * each other. The `Vec2` version settles for the raw estimate, while the `XY` versions add a
 * Newton step through `invertSqrt`. The polygon and segment tests both rely on `isInRect` to
 * confine a hit on an endless line to the piece between two points.
 */
#include "ui/effects/MathOperations.h"

#include <cstdint>
#include <cstring>

namespace MathOperations {

using pelio2d::Vec2;

float t_fast_invSqrt(float x)
{
    int32_t bits;
    std::memcpy(&bits, &x, sizeof bits);
    // Halving the bits halves the exponent, and subtracting negates it. For 4 the result is about
    // 0.483 instead of 0.5; `invertSqrt` brings that to 0.499.
    const uint32_t estimate = 0x5F3759DFu - uint32_t(bits >> 1);
    std::memcpy(&x, &estimate, sizeof x);
    return x;
}

float t_normalizeVector(Vec2* vector)
{
    const float factor = t_fast_invSqrt(vector->x * vector->x + vector->y * vector->y);
    *vector = *vector * factor;
    return factor;
}

float invertSqrt(float x)
{
    const float estimate = t_fast_invSqrt(x);
    return (1.5f - estimate * (0.5f * x) * estimate) * estimate;
}

XY* Vector::normalize(XY* vector)
{
    normalizeAndGetLen(vector);
    return vector;
}

float Vector::normalizeAndGetLen(XY* vector)
{
    const float factor = invertSqrt(vector->x * vector->x + vector->y * vector->y);
    multiply(vector, factor);
    return 1 / factor;
}

XY* Vector::multiply(XY* vector, float factor)
{
    vector->x *= factor;
    vector->y *= factor;
    return vector;
}

bool isInRect(const Vec2& point, const Vec2& a, const Vec2& b, float tolerance)
{
    return point.x + tolerance >= std::min(a.x, b.x) && point.x - tolerance <= std::max(a.x, b.x) &&
           point.y + tolerance >= std::min(a.y, b.y) && point.y - tolerance <= std::max(a.y, b.y);
}

bool isInPolygon(const Vec2& point, const std::vector<XY>& corners)
{
    if (corners.size() < 3)
        return false;
    // Counts the edges that a ray to the right crosses. An edge includes only one of its ends, so that a corner at the
    // height of the point counts once.
    bool inside = false;
    Vec2 from(corners.back().x, corners.back().y);
    for (const XY& corner : corners) {
        const Vec2 to(corner.x, corner.y);
        const float turn = (point.y - from.y) * (to.x - point.x) - (point.x - from.x) * (to.y - point.y);
        // `turn` is twice the area of the triangle of point and edge, so the margin narrows with
        // length: about 0.01 units for an edge of 100.
        if (std::abs(turn) < 1 && isInRect(point, from, to, 0))
            return true;
        if ((from.y > point.y) != (to.y > point.y) && (turn > 0) == (to.y > from.y))
            inside = !inside;
        from = to;
    }
    return inside;
}

Collision getLineIntersection(const Vec2& p1, const Vec2& p2, const Vec2& p3, const Vec2& p4)
{
    const Vec2 first = p1 - p2, second = p3 - p4;
    const float a = p1.x * p2.y - p1.y * p2.x, b = p3.x * p4.y - p3.y * p4.x;
    const float divisor = first.x * second.y - first.y * second.x;
    // Zero means parallel, and lines that coincide also count as not crossing. The diagonals
    // (0,0)-(10,10) and (0,10)-(10,0) give -200 and the point (5, 5).
    if (divisor != 0) {
        const Vec2 point((a * second.x - first.x * b) / divisor, (a * second.y - first.y * b) / divisor);
        if (isInRect(point, p1, p2, 1) && isInRect(point, p3, p4, 1))
            return {point};
    }
    return {{Collision::noCrossing, Collision::noCrossing}};
}

} // namespace MathOperations
