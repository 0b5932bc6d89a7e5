#pragma once

#include "platform/engine/base/Geometry.h"

#include <cstring>

namespace pelio2d {

/// 4 x 4 floats, column-major as GL wants them: m[12], m[13] and m[14] are the translation.
/// `a * b` applies b first.
struct alignas(16) Mat4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static const Mat4 identity;
    static Mat4 translation(float x, float y, float z = 0);
    static Mat4 scaling(float x, float y, float z = 1);
    /// Clockwise, in degrees.
    static Mat4 rotation(float degrees);

    Mat4 operator*(const Mat4& other) const;
    bool operator==(const Mat4& other) const { return std::memcmp(m, other.m, sizeof m) == 0; }
    bool operator!=(const Mat4& other) const { return !(*this == other); }

    Vec2 transform(Vec2 point) const;
    /// With the division by w, so it works for projections too.
    Vec3 transform(Vec3 point) const;
    /// The bounding box of the transformed rectangle.
    Rect transform(const Rect& rect) const;

    /// The identity when there is no inverse, as under a scale of 0.
    Mat4 inverse() const;
};

} // namespace pelio2d
