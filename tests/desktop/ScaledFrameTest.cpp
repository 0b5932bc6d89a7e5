#include "desktop/ScaledFrame.h"

#include <gtest/gtest.h>

using desktop::ScaledFrame;
using pelio2d::Rect;
using pelio2d::Size;

TEST(ScaledFrame, liesInTheMiddleAndIsStretchedOnlyWhereItIsWorthIt)
{
    const struct {
        Size window;
        Rect place;
    } cases[] = {
        {{1000, 500}, {0, 0, 1000, 500}}, {{1040, 510}, {20, 5, 1000, 500}},   {{2000, 1200}, {0, 100, 2000, 1000}},
        {{500, 400}, {0, 75, 500, 250}},  {{3000, 500}, {1000, 0, 1000, 500}},
    };
    for (const auto& [window, place] : cases) {
        const Rect placed = ScaledFrame::placeIn(window, {1000, 500});
        EXPECT_EQ(placed.origin.distance(place.origin), 0) << window.width << " x " << window.height;
        EXPECT_EQ(placed.size.width, place.size.width) << window.width << " x " << window.height;
        EXPECT_EQ(placed.size.height, place.size.height) << window.width << " x " << window.height;
    }
}
