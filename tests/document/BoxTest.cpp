/*
 * Checks how the sizes, positions and edge sums of a box's nested areas follow from its edges, and
 * what counts as equality.
 */
#include "document/layout/Box.h"

#include <gtest/gtest.h>

using namespace Folio::Core;

namespace {

TEST(Box, NestsItsAreas)
{
    Box box(Vector2f(100, 50));
    for (const auto edge : {Box::TOP, Box::RIGHT, Box::BOTTOM, Box::LEFT}) {
        box.SetEdge(Box::MARGIN, edge, 10);
        box.SetEdge(Box::BORDER, edge, 2);
        box.SetEdge(Box::PADDING, edge, 5);
    }
    // One uneven edge tells left from right: the padding area is 6 + 100 + 5 = 111 wide, and the
    // content starts at 2 + 6 = 8 from the border's corner.
    box.SetEdge(Box::PADDING, Box::LEFT, 6);

    const struct {
        Box::Area area;
        Vector2f size, position;
        float left;
    } cases[] = {
        {Box::CONTENT, {100, 50}, {8, 7}, 18},
        {Box::PADDING, {111, 60}, {2, 2}, 18},
        {Box::BORDER, {115, 64}, {0, 0}, 12},
        {Box::MARGIN, {135, 84}, {-10, -10}, 10},
    };
    const Box unmoved = box;
    box.SetOffset({3, 4});
    for (const auto& [area, size, position, left] : cases) {
        EXPECT_TRUE(box.GetSize(area) == size) << area;
        EXPECT_TRUE(box.GetPosition(area) == position + Vector2f(3, 4)) << area;
        EXPECT_EQ(box.GetCumulativeEdge(area, Box::LEFT), left) << area;
    }
    // The offset moves the positions but does not count in the comparison.
    EXPECT_TRUE(box == unmoved);
    box.SetEdge(Box::MARGIN, Box::TOP, 11);
    EXPECT_TRUE(box != unmoved);
}

} // namespace
