/*
 * Checks the vertex data for lines, trapezoids and circles, and the arithmetic for segments and
 * vectors, without drawing anything. A Shape receives positions and colours from a calculate
 * function. Its pattern then shows which vertices are solid, and expectAt compares chosen places,
 * so the tests fix the order of the vertices as well as their positions.
 */
#include "ui/effects/MathOperations.h"
#include "ui/effects/Primitives.h"

#include <gtest/gtest.h>

namespace zu::Primitives {
namespace {

constexpr FloatColour white{1, 1, 1, 1};

/// Room for any of the shapes.
struct Shape {
    std::array<Vec2, circleVertexCount> positions;
    std::array<FloatColour, circleVertexCount> colours;

    /// One letter a vertex: solid or transparent.
    std::string pattern(size_t first, size_t count) const
    {
        std::string letters;
        for (size_t index = first; index < first + count; ++index)
            letters += colours[index].a != 0 ? '#' : '.';
        return letters;
    }

    void expectAt(size_t first, const std::vector<Vec2>& places, float tolerance) const
    {
        // Checks as many vertices as there are places, starting at first. The distance must stay
        // below the tolerance, so a tolerance of 0 would fail even an exact match.
        for (size_t index = 0; index < places.size(); ++index)
            EXPECT_LT(positions[first + index].distance(places[index]), tolerance) << "vertex " << first + index;
    }
};

TEST(Primitives, LinesHaveWholeWidthsAndMitredJoints)
{
    // The point (9, 9) is left out, as the line starts at (0, 0). On both sides the solid part
    // ends 3 units from the middle and the fringe at 5, although the widths passed in are broken
    // numbers. At the joint these distances run along the diagonal: 100 + 3 / √2 = 102.1 and 100 +
    // 5 / √2 = 103.5.
    const Vec2 points[] = {{9, 9}, {0, 0}, {100, 0}, {100, 100}};
    Shape line;
    calculateLineData(line.positions.data(), line.colours.data(), -3.7f, 2.5f, 1, 3, points, white);
    EXPECT_EQ(line.pattern(18, 19), ".###..######.###...");
    line.expectAt(0, {{0, -5}, {0, -3}, {102.1f, -2.1f}, {102.1f, -2.1f}, {103.5f, -3.5f}}, 0.25f);
    line.expectAt(33, {{97, 100}, {95, 100}, {96.5f, 3.5f}}, 0.25f);
}

TEST(Primitives, TrapezoidsAndCirclesAreFeatheredAllAround)
{
    // Six vertices fill the box, four sides of six follow from vertex 6, and four corners of three
    // from vertex 30. A side pairs solid vertices on the box with transparent ones 10 units
    // outside, and a corner has one solid vertex and two transparent ones.
    Shape box;
    calculateTrapezoidData({{{0, 0}, {50, 0}, {0, 50}, {50, 50}}}, white, 10, box.positions.data(), box.colours.data());
    EXPECT_EQ(box.pattern(0, 43), "#######.#.#.#.#.#.#.#.#.#.#.#.#..#..#..#...");
    box.expectAt(6, {{50, 0}, {60, 0}, {50, 50}, {60, 0}, {50, 50}, {60, 50}, {0, 0}, {-10, 0}, {0, 50}}, 4);
    box.expectAt(18, {{0, 0}, {0, -10}, {50, 0}, {0, -10}, {50, 0}, {50, -10}, {0, 50}, {0, 60}, {50, 50}}, 4);
    box.expectAt(30, {{50, 0}, {60, 0}, {50, -10}, {50, 50}, {60, 50}, {50, 60}, {0, 0}, {0, -10}, {-10, 0}}, 4);

    // Vertex 2 lies 18 degrees on from vertex 1: x is 5 + 100 * cos 18° = 100.1. The last vertices
    // are back at angle 0, which closes the ring.
    Shape disc;
    calculateCircleData({5, 0}, 100, 10, white, disc.positions.data(), disc.colours.data());
    EXPECT_EQ(disc.pattern(171, 9), "####...##");
    disc.expectAt(0, {{5, 0}, {105, 0}, {100.1f, -30.9f}}, 0.1f);
    disc.expectAt(177, {{115, 0}, {105, 0}}, 0.1f);
}

TEST(MathOperations, SegmentsCrossWithinOneUnitOfTheirEnds)
{
    constexpr float none = MathOperations::Collision::noCrossing;
    // The second row starts half a unit beyond the first segment and still counts as crossing. The
    // third would meet four units past the end, and the fourth lies along the same line, so
    // neither has a crossing.
    const Vec2 rows[][5] = {{{0, 0}, {10, 10}, {0, 10}, {10, 0}, {5, 5}},
                            {{0, 0}, {10, 0}, {5, 0.5f}, {5, 20}, {5, 0}},
                            {{0, 0}, {1, 0}, {5, -1}, {5, 1}, {none, none}},
                            {{0, 0}, {9, 0}, {0, 0}, {5, 0}, {none, none}}};
    for (const auto& [a, b, c, d, wanted] : rows) {
        const Vec2 point = MathOperations::getLineIntersection(a, b, c, d).point;
        EXPECT_EQ(std::pair(point.x, point.y), std::pair(wanted.x, wanted.y));
    }

    MathOperations::XY vector(3, 4);
    // The length is returned and the vector itself is shortened to 1, so y becomes 4 / 5. The
    // tolerances allow for an approximate root.
    EXPECT_NEAR(MathOperations::Vector::normalizeAndGetLen(&vector), 5, 0.01);
    EXPECT_NEAR(vector.y, 0.8, 0.002);
}

} // namespace
} // namespace zu::Primitives
