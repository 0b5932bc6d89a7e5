#pragma once

#include "document/values/Math.h"

namespace Folio::Core {

/// A point or a direction in space. A new one holds nothing sensible until it is assigned.
template <typename T>
class Vector3 {
public:
    Vector3() = default;
    Vector3(T x, T y, T z) : x(x), y(y), z(z) {}

    Vector3 operator+(const Vector3& other) const { return {x + other.x, y + other.y, z + other.z}; }
    Vector3 operator-(const Vector3& other) const { return {x - other.x, y - other.y, z - other.z}; }
    Vector3 operator-() const { return {-x, -y, -z}; }
    Vector3 operator*(T factor) const { return {x * factor, y * factor, z * factor}; }
    friend Vector3 operator*(T factor, const Vector3& vector) { return vector * factor; }
    Vector3 operator/(T divisor) const { return {x / divisor, y / divisor, z / divisor}; }

    T SquaredMagnitude() const { return x * x + y * y + z * z; }
    T Magnitude() const { return Math::IsZero(SquaredMagnitude()) ? 0 : Math::SquareRoot(SquaredMagnitude()); }
    Vector3 Normalise() const { return Math::IsZero(Magnitude()) ? *this : *this / Magnitude(); }

    operator T*() { return &x; }
    operator const T*() const { return &x; }

    T x;
    T y;
    T z;
};

using Vector3f = Vector3<float>;
using Vector3i = Vector3<int>;

} // namespace Folio::Core
