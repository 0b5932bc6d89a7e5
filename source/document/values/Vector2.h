#pragma once

#include "document/values/Math.h"

namespace Folio::Core {

/// A position or a size. A new one holds nothing sensible until it is assigned.
template <typename T>
class Vector2 {
public:
    Vector2() = default;
    Vector2(T x, T y) : x(x), y(y) {}

    Vector2 operator+(const Vector2& other) const { return {x + other.x, y + other.y}; }
    Vector2 operator-(const Vector2& other) const { return {x - other.x, y - other.y}; }
    Vector2 operator*(T factor) const { return {x * factor, y * factor}; }
    Vector2 operator/(T divisor) const { return {x / divisor, y / divisor}; }
    Vector2& operator+=(const Vector2& other) { return *this = *this + other; }
    Vector2& operator-=(const Vector2& other) { return *this = *this - other; }
    Vector2& operator*=(T factor) { return *this = *this * factor; }

    bool operator==(const Vector2& other) const { return x == other.x && y == other.y; }
    bool operator!=(const Vector2& other) const { return !(*this == other); }

    T DotProduct(const Vector2& other) const { return x * other.x + y * other.y; }
    T SquaredMagnitude() const { return DotProduct(*this); }
    /// 0 for a vector that is next to nothing.
    T Magnitude() const { return Math::IsZero(SquaredMagnitude()) ? 0 : Math::SquareRoot(SquaredMagnitude()); }
    Vector2 Normalise() const { return Math::IsZero(Magnitude()) ? *this : *this / Magnitude(); }
    Vector2 Rotate(float angle) const
    {
        const float cosine = Math::Cos(angle), sine = Math::Sin(angle);
        return {x * cosine - y * sine, x * sine + y * cosine};
    }

    operator T*() { return &x; }
    operator const T*() const { return &x; }

    T x;
    T y;
};

using Vector2f = Vector2<float>;
using Vector2i = Vector2<int>;

} // namespace Folio::Core
