#pragma once

#include "document/values/Vector3.h"

namespace Folio::Core {

/// A point in homogeneous coordinates, or a row or column of a matrix.
template <typename T>
class Vector4 {
public:
    Vector4() = default;
    Vector4(T x, T y, T z, T w) : x(x), y(y), z(z), w(w) {}
    Vector4(const Vector3<T>& vector, T w) : x(vector.x), y(vector.y), z(vector.z), w(w) {}

    Vector4 operator*(T factor) const { return {x * factor, y * factor, z * factor, w * factor}; }
    friend Vector4 operator*(T factor, const Vector4& vector) { return vector * factor; }
    Vector4 operator/(T divisor) const { return {x / divisor, y / divisor, z / divisor, w / divisor}; }
    Vector4& operator*=(const T& factor) { return *this = *this * T(factor); }

    T DotProduct(const Vector4& other) const { return x * other.x + y * other.y + z * other.z + w * other.w; }
    T SquaredMagnitude() const { return DotProduct(*this); }
    T Magnitude() const { return Math::IsZero(SquaredMagnitude()) ? 0 : Math::SquareRoot(SquaredMagnitude()); }
    Vector4 Normalise() const { return Math::IsZero(Magnitude()) ? *this : *this / Magnitude(); }

    operator T*() { return &x; }
    operator const T*() const { return &x; }
    /// The perspective divide; a `w` of 0 gives infinities.
    operator Vector3<T>() const { return {x / w, y / w, z / w}; }

    T x;
    T y;
    T z;
    T w;
};

using Vector4f = Vector4<float>;
using Vector4i = Vector4<int>;

} // namespace Folio::Core
