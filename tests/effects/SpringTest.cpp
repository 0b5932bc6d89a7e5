/*
 * Checks the motion of points, the joins that hold them at a distance, and the World that updates
 * both. A point's speed is the difference between its present and previous place, so moving it
 * with setX or setY also pushes it. Tests set up points, move one, update and compare the places.
 * A weight of none pins a point.
 */
#include "ui/effects/Springs.h"

#include <gtest/gtest.h>

namespace PPe {
namespace {

TEST(Springs, PointsKeepTheirMotionWithinDragAndLimits)
{
    // A push of 4 carries on by another 4 to reach 8. Drag 1 leaves 3 of it, and a limit of 1
    // turns -4 into -5 and not -8. A very small motion is dropped, and a pinned point stays where
    // it was put.
    const struct {
        float weight, drag, push, limit, next;
    } rows[] = {
        {1, 0, 4, 100, 8}, {3, 1, 4, 100, 7}, {1, 0, -4, 1, -5}, {1, 0, 0.0005f, 100, 0.0005f}, {none, 0, 4, 100, 4}};
    for (const auto& row : rows) {
        Point point(0, 0, row.weight, row.drag);
        point.maxVelocityX = row.limit;
        point.setX(row.push);
        point.update();
        EXPECT_FLOAT_EQ(point.getX(), row.next);
    }
}

TEST(Springs, AJoinSharesItsCorrectionByWeightPinAndPassivity)
{
    // A join of length 10 between 0 and 18.
    const struct {
        float weightA, weightB;
        bool passiveA, passiveB;
        float a, b;
    } rows[] = {{3, 1, false, false, 2, 12},   {none, 1, false, false, 0, 10}, {1, none, false, false, 8, 18},
                {1, 1, false, true, 0, 10},    {1, 1, true, false, 8, 18},     {1, 1, true, true, 0, 18},
                {none, 1, true, false, 0, 18}, {1, none, false, true, 8, 18},  {none, none, false, false, 0, 18}};
    // The stretch is 8, and each point moves by the other's share of the weight: with 3 and 1, a
    // moves 2 and b moves 6. A single passive point takes the whole correction. If that point is
    // pinned, or both are passive, nothing moves.
    for (const auto& row : rows) {
        Point a(0, 0, row.weightA), b(10, 0, row.weightB);
        a.pasive = row.passiveA;
        b.pasive = row.passiveB;
        Join join(a, b);
        // The join takes its length from the places at its creation, so b may move away only
        // afterwards.
        b.setX(18);
        join.update();
        EXPECT_NEAR(a.x, row.a, 1e-4) << "row " << &row - rows;
        EXPECT_NEAR(b.x, row.b, 1e-4) << "row " << &row - rows;
    }
}

TEST(Springs, AnOverstretchedJoinDeformsOrBreaks)
{
    // A stretch of 1 is pulled back to 10. A stretch of 4 is over the plastic limit, so 14 becomes
    // the new length. A stretch of 7 breaks the join, which sets its length to none and leaves b
    // at 17. The second update shows that each outcome lasts.
    for (const auto& [distance, length] : {std::pair(11.f, 10.f), {14, 14}, {17, none}}) {
        Point a(0, 0, none), b(0, 10);
        Join join(a, b);
        join.plasticLimit = 2;
        join.breakLimit = 6;
        b.setY(distance);
        join.update();
        join.update();
        EXPECT_EQ(join.length, length);
        EXPECT_NEAR(b.y, length == none ? distance : length, 1e-4);
    }
}

TEST(Springs, AWorldPullsConfinesPausesAndStops)
{
    World world;
    world.gravity = 100;
    world.minY = 80;
    Point& point = world.add(Point(0, 100, 2));
    const auto after = [&](int steps) {
        while (steps--)
            world.update(float(steps));
        return point.y;
    };
    // The fall grows by 2 a step: 2 and 4 lead from 100 to 94. A pause keeps this motion, so the
    // next step is 6. Stopping clears it, and the step after that is 2 again.
    EXPECT_FLOAT_EQ(after(2), 94);
    world.pause();
    EXPECT_FLOAT_EQ(after(1), 94);
    world.setRunning(true);
    EXPECT_FLOAT_EQ(after(1), 88);
    world.stop();
    world.setRunning(true);
    EXPECT_FLOAT_EQ(after(1), 86);
    // Steps of 4 and 6 would reach 76, but the floor holds the point at 80. The previous place is
    // set to the floor as well, so no motion is left.
    EXPECT_FLOAT_EQ(after(2), 80);
    EXPECT_FLOAT_EQ(point.prevY, 80);
}

TEST(Springs, RelaxingUpdatesAllJoinsAfterEach)
{
    World world;
    world.relax = true;
    Point &hook = world.add(Point(0, 0, none)), &end = world.add(Point(74, 0));
    // The joins would have taken 74 as their length, so it is set afterwards. Each of the two is
    // updated once and is followed by an update of both, which makes 2 + 2 * 2 = 6.
    for (int count = 0; count < 2; ++count)
        world.add(Join(hook, end, 2)).length = 10;
    world.update();
    // Six updates, each of which halves the stretch of 64.
    EXPECT_NEAR(end.x, 11, 1e-4);
}

} // namespace
} // namespace PPe
