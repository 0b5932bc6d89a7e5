/*
 * Supplies the small float values that positions, extents and areas are computed with. The
 * operators return new values and leave their operands alone. A rectangle stores just origin and
 * size, and derives its edges, centre and corners from them on each call, so writing a public
 * field leaves nothing stale.
 */
#pragma once

#include <algorithm>
#include <cmath>

namespace pelio2d {

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}

    constexpr Vec2 operator+(Vec2 other) const { return {x + other.x, y + other.y}; }
    constexpr Vec2 operator-(Vec2 other) const { return {x - other.x, y - other.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float factor) const { return {x * factor, y * factor}; }
    // `std::hypot` keeps the squares from overflowing or vanishing on the way to the root.
    float length() const { return std::hypot(x, y); }
    float distance(Vec2 other) const { return (*this - other).length(); }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}

    constexpr Vec3 operator+(Vec3 other) const { return {x + other.x, y + other.y, z + other.z}; }
    constexpr Vec3 operator-(Vec3 other) const { return {x - other.x, y - other.y, z - other.z}; }
    constexpr Vec3 operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    float length() const { return std::hypot(x, y, z); }
    float distance(Vec3 other) const { return (*this - other).length(); }
};

struct Size {
    float width = 0, height = 0;

    constexpr Size() = default;
    constexpr Size(float width, float height) : width(width), height(height) {}
    // Implicit on purpose of use: the difference of two corners serves as a size, so (6, 8) - (2,
    // 3) becomes 4 wide and 5 high. It also means that `Rect(a, b)` with two points compiles, and
    // takes b as the extent, not as the opposite corner.
    constexpr Size(Vec2 point) : width(point.x), height(point.y) {}

    constexpr Size operator+(Size other) const { return {width + other.width, height + other.height}; }
    constexpr Size operator-(Size other) const { return {width - other.width, height - other.height}; }
    constexpr Size operator*(float factor) const { return {width * factor, height * factor}; }
    // The divisor is not checked; 0 yields infinities or NaN.
    constexpr Size operator/(float divisor) const { return {width / divisor, height / divisor}; }
};

/// A rectangle whose origin is its lower left corner. Points on its edges are inside, and so
/// rectangles that touch intersect.
struct Rect {
    Vec2 origin;
    Size size;

    // Defined in the source file, since `Rect` is still incomplete here.
    static const Rect ZERO;

    constexpr Rect() = default;
    constexpr Rect(float x, float y, float width, float height) : origin(x, y), size(width, height) {}
    constexpr Rect(Vec2 origin, Size size) : origin(origin), size(size) {}

    void setRect(float x, float y, float width, float height) { *this = {x, y, width, height}; }

    float getMinX() const { return origin.x; }
    float getMidX() const { return origin.x + size.width / 2; }
    // With a negative width this is less than `getMinX()`: x 10 and width -4 give 6. No
    // constructor or setter reorders the edges, so `containsPoint` would then find no point
    // inside.
    float getMaxX() const { return origin.x + size.width; }
    float getMinY() const { return origin.y; }
    float getMidY() const { return origin.y + size.height / 2; }
    float getMaxY() const { return origin.y + size.height; }

    Vec2 centre() const { return {getMidX(), getMidY()}; }
    Vec2 topLeft() const { return {getMinX(), getMaxY()}; }
    Vec2 topCentre() const { return {getMidX(), getMaxY()}; }
    Vec2 topRight() const { return {getMaxX(), getMaxY()}; }
    Vec2 bottomLeft() const { return origin; }
    Vec2 bottomRight() const { return {getMaxX(), getMinY()}; }

    bool equals(const Rect& other) const;
    bool containsPoint(const Vec2& point) const;
    bool intersectsRect(const Rect& other) const;
    bool intersectsCircle(const Vec2& centre, float radius) const;
    Rect unionWithRect(const Rect& other) const;
    // The union is complete before it is assigned, so a rectangle may be merged with itself. To
    // gather several, start from the first one: a start from `ZERO` would pull the point (0, 0)
    // into the result.
    void merge(const Rect& other) { *this = unionWithRect(other); }
};

} // namespace pelio2d
