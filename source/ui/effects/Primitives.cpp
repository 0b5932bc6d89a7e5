/*
 * Turns trapezoids, circles and polylines into plain triangle lists with soft edges. Each shape
 * has a solid core and a rim whose outer vertices are transparent, so the interpolation of vertex
 * colours makes the feather. Positions and colours go into two parallel arrays that must stay in
 * step. `Trapezoid` and `Circle` fill theirs once in the constructor and can be drawn repeatedly,
 * while `drawLine` computes its arrays at each call.
 */
#include "ui/effects/Primitives.h"

#include "platform/package/Log.h"
#include "ui/effects/MathOperations.h"

#include <GLES2/gl2.h>
#include <vector>

namespace zu::Primitives {

namespace {

constexpr FloatColour transparent;

/// Appends to the two arrays of a shape.
struct Writer {
    Vec2* positions;
    FloatColour* colours;

    void add(const Vec2& position, const FloatColour& colour)
    {
        *positions++ = position;
        *colours++ = colour;
    }

    void addQuad(const FourPoints& corners, const std::array<FloatColour, 4>& cornerColours)
    {
        // The two triangles share the side from 1 to 2, so corners come in zigzag order, with 0
        // opposite 3, and not around the outline.
        for (const int index : {0, 1, 2, 1, 2, 3})
            add(corners[index], cornerColours[index]);
    }
};

void drawTriangles(const Vec2* positions, const FloatColour* colours, size_t count)
{
    // The pointers lead to client memory, so no array buffer may be bound. The caller also has to
    // have a program in use and the attribute arrays 0 and 1 enabled.
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, positions);
    glVertexAttribPointer(1, 4, GL_FLOAT, GL_FALSE, 0, colours);
    glDrawArrays(GL_TRIANGLES, 0, GLsizei(count));
}

Vec2 normalized(Vec2 vector)
{
    normalizeVector(&vector);
    return vector;
}

float wholeWidth(float width)
{
    return std::trunc(std::clamp<float>(width, INT16_MIN, INT16_MAX));
}

} // namespace

float fast_invSqrt(float x)
{
    return MathOperations::t_fast_invSqrt(x);
}

float normalizeVector(float* pair)
{
    Vec2 vector(pair[0], pair[1]);
    const float factor = normalizeVector(&vector);
    pair[0] = vector.x;
    pair[1] = vector.y;
    return factor;
}

float normalizeVector(Vec2* vector)
{
    return MathOperations::t_normalizeVector(vector);
}

Vec2 getCirclePointByAngleAndRadius(float angle, float radius)
{
    // The sine is negated: a quarter turn at radius 10 leads to (0, -10).
    return {float(radius * std::cos(double(angle))), float(-radius * std::sin(double(angle)))};
}

Vec2 getGlowPoint(const Vec2& a, const Vec2& b, float width)
{
    Vec2 direction = b - a;
    // `normalizeVector` returns a factor of about 1 / length. Dividing by that same factor cancels
    // its error, so the way to `b` comes out right and only `width` carries the estimate's few
    // percent. From (0, 0) over (10, 0) with width 2 the result is about (12, 0).
    const float length = 1 / normalizeVector(&direction);
    return a + direction * (length + width);
}

void drawTrapezoidBasic(const FourPoints& corners, const std::array<FloatColour, 4>& cornerColours, Vec2* positions,
                        FloatColour* colours)
{
    Writer{positions, colours}.addQuad(corners, cornerColours);
}

void calculateTrapezoidData(const FourPoints& corners, const FloatColour& colour, float feather, Vec2* positions,
                            FloatColour* colours)
{
    const auto beyond = [&](int from, int corner) { return getGlowPoint(corners[from], corners[corner], feather); };
    Writer writer{positions, colours};
    writer.addQuad(corners, {colour, colour, colour, colour});

    // The two corners of an edge, each with the corner opposite it along the neighbouring edge.
    constexpr int edges[4][4] = {{1, 0, 3, 2}, {0, 1, 2, 3}, {0, 2, 1, 3}, {2, 0, 3, 1}};
    // Each edge gets a quad that fades outward. Its outer points extend the neighbouring edges
    // beyond the corners, so the rim follows the slant of the shape.
    for (const auto& [a, behindA, b, behindB] : edges)
        writer.addQuad({corners[a], beyond(behindA, a), corners[b], beyond(behindB, b)},
                       {colour, transparent, colour, transparent});

    // A corner and its two neighbours.
    constexpr int gaps[4][3] = {{1, 0, 3}, {3, 2, 1}, {0, 2, 1}, {2, 3, 0}};
    // The quads of two edges meeting at a corner end at different outer points; this triangle
    // closes the wedge between them. Core, edges and wedges take 6 + 24 + 12 = 42 vertices in all.
    for (const auto& [corner, one, other] : gaps) {
        writer.add(corners[corner], colour);
        writer.add(beyond(one, corner), transparent);
        writer.add(beyond(other, corner), transparent);
    }
}

void calculateCircleData(const Vec2& centre, float radius, float feather, const FloatColour& colour, Vec2* positions,
                         FloatColour* colours)
{
    const auto at = [&](float angle, float distance) {
        return centre + getCirclePointByAngleAndRadius(angle, distance);
    };
    Writer writer{positions, colours};
    float angle = 0;
    // Nine vertices make a wedge of 18 degrees: one triangle from the centre to the rim and two
    // for the feather outside it. Twenty wedges close the circle, which takes a
    // `circleVertexCount` of 180.
    for (int wedge = 0; wedge < circleVertexCount / 9; ++wedge) {
        const Vec2 lastInner = at(angle, radius), lastOuter = at(angle, radius + feather);
        angle = float(angle + M_PI / 10);
        const Vec2 inner = at(angle, radius), outer = at(angle, radius + feather);
        for (const Vec2& point : {centre, lastInner, inner, lastInner})
            writer.add(point, colour);
        for (const Vec2& point : {lastOuter, outer, outer})
            writer.add(point, transparent);
        for (const Vec2& point : {inner, lastInner})
            writer.add(point, colour);
    }
    pelio2d::logLine("[CIRCLE] ver %lu", 2ul * circleVertexCount);
    pelio2d::logLine("[CIRCLE] col %lu", 4ul * circleVertexCount);
}

void writeLineSegment(Vec2* positions, const FourPoints& current, const FourPoints& previous)
{
    const FourPoints &a = previous, &b = current;
    // The right feather, the core, the left feather.
    const Vec2 vertices[segmentVertexCount] = {a[0], a[1], b[1], b[1], b[0], a[0], a[1], a[2], b[2],
                                               b[2], b[1], a[1], a[3], a[2], b[2], b[2], b[3], a[3]};
    // `PrimitiveLineGlowColorsPatern` colours these vertices by their position in the list, so a
    // change of order here needs the same change there.
    std::copy_n(vertices, segmentVertexCount, positions);
}

void calculateLineData(Vec2* positions, FloatColour* colours, float width, float feather, int first, int count,
                       const Vec2* points, const FloatColour& colour)
{
    if (count < 2)
        return;
    points += first;
    // Both widths are cut to whole numbers: width 2.5 with feather 1.5 gives 2 and then 3, a fade
    // over one unit. The core reaches this far to either side, so it is twice as wide.
    const float inner = wholeWidth(std::abs(width)), outer = wholeWidth(inner + feather);
    const auto directionOf = [&](int segment) { return normalized(points[segment + 1] - points[segment]); };
    const auto across = [&](const Vec2& point, const Vec2& direction) -> FourPoints {
        const Vec2 right(direction.y, -direction.x);
        return {point + right * outer, point + right * inner, point - right * inner, point - right * outer};
    };

    FourPoints previous = across(points[0], directionOf(0));
    for (int segment = 0; segment < count - 1; ++segment) {
        Vec2 direction = directionOf(segment);
        // At a joint the line is cut across the mean of both directions: after (1, 0) and before
        // (0, 1) that is about (0.7, 0.7). The next segment starts from the same four points, so
        // no gap opens at the bend. The last point has no successor and keeps its segment's own
        // direction.
        if (segment < count - 2)
            direction = normalized((direction + directionOf(segment + 1)) * 0.5f);
        const FourPoints current = across(points[segment + 1], direction);
        writeLineSegment(positions + segment * segmentVertexCount, current, previous);
        for (const uint8_t solid : PrimitiveLineGlowColorsPatern)
            *colours++ = solid ? colour : transparent;
        previous = current;
    }
}

void drawLine(float width, float feather, int first, int count, const Vec2* points, const FloatColour& colour)
{
    if (count < 2)
        return;
    // Three points make two segments and thus twice `segmentVertexCount` vertices. The check above
    // has to come first, as a count of 0 would turn into a huge size here.
    std::vector<Vec2> positions(size_t(count - 1) * segmentVertexCount);
    std::vector<FloatColour> colours(positions.size());
    calculateLineData(positions.data(), colours.data(), width, feather, first, count, points, colour);
    drawTriangles(positions.data(), colours.data(), positions.size());
}

Trapezoid::Trapezoid(const FourPoints& corners, const FloatColour& colour, float feather)
{
    calculateTrapezoidData(corners, colour, feather, positions.data(), colours.data());
}

void Trapezoid::draw() const
{
    drawTriangles(positions.data(), colours.data(), positions.size());
}

Circle::Circle(const Vec2& centre, float radius, float feather, const FloatColour& colour)
{
    calculateCircleData(centre, radius, feather, colour, positions.data(), colours.data());
}

void Circle::draw() const
{
    drawTriangles(positions.data(), colours.data(), positions.size());
}

} // namespace zu::Primitives
