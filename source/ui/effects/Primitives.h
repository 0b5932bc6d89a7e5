#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"

#include <array>
#include <cstdint>

namespace zu {

/// What the colour is multiplied by at each vertex of a line segment.
inline constexpr std::array<uint8_t, 18> PrimitiveLineGlowColorsPatern{0, 1, 1, 1, 0, 0, 1, 1, 1,
                                                                       1, 1, 1, 0, 1, 1, 1, 0, 0};

/// Shapes with soft edges as coloured triangles: a solid core, and a feather around it that fades to (0, 0, 0, 0).
///
/// They are drawn from client memory, inside a render command. The caller sets the program, enables attributes 0
/// (position) and 1 (colour), unbinds the array buffer and chooses the blending, as `pelio2d::useVertexColours` does.
/// Directions are normalised by an estimate, so widths may be 3.4% off.
namespace Primitives {

using pelio2d::FloatColour;
using pelio2d::Vec2;

constexpr int segmentVertexCount = 18, trapezoidVertexCount = 42, circleVertexCount = 180;

/// Four corners in the order of a triangle strip, or the four points across a line from right to left.
using FourPoints = std::array<Vec2, 4>;

float fast_invSqrt(float x);
/// Both return about 1 / length.
float normalizeVector(float* pair);
float normalizeVector(Vec2* vector);
/// Radians, clockwise from the x axis.
Vec2 getCirclePointByAngleAndRadius(float angle, float radius);
/// The point so far beyond b, on the line from a through b.
Vec2 getGlowPoint(const Vec2& a, const Vec2& b, float width);

/// Writes two triangles; it draws nothing.
void drawTrapezoidBasic(const FourPoints& corners, const std::array<FloatColour, 4>& cornerColours, Vec2* positions,
                        FloatColour* colours);
void calculateTrapezoidData(const FourPoints& corners, const FloatColour& colour, float feather, Vec2* positions,
                            FloatColour* colours);
void calculateCircleData(const Vec2& centre, float radius, float feather, const FloatColour& colour, Vec2* positions,
                         FloatColour* colours);

void writeLineSegment(Vec2* positions, const FourPoints& current, const FourPoints& previous);
/// Writes count - 1 segments. The core reaches `width` to each side; it and the feather's reach are whole numbers.
void calculateLineData(Vec2* positions, FloatColour* colours, float width, float feather, int first, int count,
                       const Vec2* points, const FloatColour& colour);
void drawLine(float width, float feather, int first, int count, const Vec2* points, const FloatColour& colour);

class Trapezoid {
public:
    Trapezoid(const FourPoints& corners, const FloatColour& colour, float feather);
    void draw() const;

private:
    std::array<Vec2, trapezoidVertexCount> positions;
    std::array<FloatColour, trapezoidVertexCount> colours;
};

class Circle {
public:
    Circle(const Vec2& centre, float radius, float feather, const FloatColour& colour);
    void draw() const;

private:
    std::array<Vec2, circleVertexCount> positions;
    std::array<FloatColour, circleVertexCount> colours;
};

} // namespace Primitives

} // namespace zu
