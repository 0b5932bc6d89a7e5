#pragma once

#include "platform/engine/base/Geometry.h"

#include <limits>
#include <vector>

class TriSprite;

/// The 2-D values and geometric tests of triangle meshes.
namespace MathOperations {

struct XY {
    XY() = default;
    XY(float x, float y) : x(x), y(y) {}

    float x, y;
};

/// Each part from 0 to 1.
struct RGBA {
    float r, g, b, a;
};

/// Where a line crosses the outline of a mesh.
struct Collision {
    /// Both coordinates of the point when there is no crossing.
    static constexpr float noCrossing = std::numeric_limits<float>::min();

    pelio2d::Vec2 point;
    /// The outline points at which the crossed edge starts and ends.
    int firstIndex = 0, secondIndex = 0;
    TriSprite* sprite = nullptr;
};

/// An estimate of 1 / sqrt(x) from the bits of x, up to 3.4% off.
float t_fast_invSqrt(float x);
/// By that estimate. Returns the factor, about 1 / length.
float t_normalizeVector(pelio2d::Vec2* vector);
/// The estimate after one Newton step, up to 0.2% off.
float invertSqrt(float x);

namespace Vector {

XY* normalize(XY* vector);
/// Returns the length that it had.
float normalizeAndGetLen(XY* vector);
XY* multiply(XY* vector, float factor);

} // namespace Vector

/// Any two opposite corners. The border is inside.
bool isInRect(const pelio2d::Vec2& point, const pelio2d::Vec2& a, const pelio2d::Vec2& b, float tolerance);
/// The edges are inside. False for fewer than three corners.
bool isInPolygon(const pelio2d::Vec2& point, const std::vector<XY>& corners);
/// Where the segments p1-p2 and p3-p4 cross, each taken up to one unit longer. Sets only the point.
Collision getLineIntersection(const pelio2d::Vec2& p1, const pelio2d::Vec2& p2, const pelio2d::Vec2& p3,
                              const pelio2d::Vec2& p4);

} // namespace MathOperations
