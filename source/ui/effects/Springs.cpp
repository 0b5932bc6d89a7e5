/*
 * Moves point masses and then corrects the distances between them. A point stores no momentum of
 * its own: its next motion is the difference between its place and its previous place, so whatever
 * shifts a point between two steps, be it gravity, a join or a setter, also changes its speed.
 * World::update moves, pulls and confines each point in turn and runs the joins afterwards, which
 * therefore work on the new places.
 */
#include "ui/effects/Springs.h"

#include <algorithm>
#include <cmath>

namespace PPe {

namespace {

// Results under 0.001 become 0, so a slowing point comes to rest instead of creeping on. The rest
// is cut to the range from -limit to limit.
float damped(float motion, double divisor, float limit)
{
    const auto slower = float(motion / divisor);
    return std::max(-limit, std::min(std::abs(slower) < 0.001 ? 0 : slower, limit));
}

float distanceOf(const Point& a, const Point& b)
{
    return float(std::hypot(double(a.x - b.x), double(a.y - b.y)));
}

// Uses the absolute value, so a join that is pressed together passes its limit just as one that is
// pulled apart.
bool exceeds(float stretch, float limit)
{
    return limit != none && std::abs(stretch) > limit;
}

void moveAlong(Point& point, double direction, float distance)
{
    point.x = float(point.x + distance * std::cos(direction));
    point.y = float(point.y + distance * std::sin(direction));
}

} // namespace

void Point::stop()
{
    stopX();
    stopY();
}

void Point::update(float)
{
    // With weight 2 and drag 1 the divisor is 1.5, so a motion of 3 becomes a velocity of 2.
    const double divisor = drag == 0 ? 1 : 1.0 / (weight / drag) + 1;
    velocityX = damped(x - prevX, divisor, maxVelocityX);
    velocityY = damped(y - prevY, divisor, maxVelocityY);
    // Must come before the move: the previous place becomes the one this step starts from, so the
    // next step finds this velocity again in the difference.
    stop();
    if (isPinned())
        return;
    x += velocityX;
    y += velocityY;
}

Join::Join(Point& a, Point& b, float softness) : a(&a), b(&b), softness(softness), length(distanceOf(a, b)) {}

void Join::update(float)
{
    if (length == none)
        return;
    const float distance = distanceOf(*a, *b);
    angle = float(std::atan2(double(a->y - b->y), double(a->x - b->x)));
    stretch = distance - length / tension;
    // The stretch is not measured again after this, so one update can both deform a join and break
    // it. At tension 1 a deformed join has nothing left to correct.
    if (exceeds(stretch, plasticLimit))
        length = distance;
    if (exceeds(stretch, breakLimit)) {
        length = none;
        return;
    }
    if ((a->isPinned() && b->isPinned()) || (a->pasive && b->pasive))
        return;

    // Each end moves in proportion to the weight of the other. Where two rules apply, the first one here holds.
    const float correction = (distance - length / tension) / softness;
    float wayOfA = 0, wayOfB = 0;
    if (b->isPinned() || a->pasive) {
        wayOfA = correction;
    } else if (a->isPinned() || b->pasive) {
        wayOfB = correction;
    } else {
        // With weights 1 for a and 3 for b, a correction of 8 gives a share of 2: a moves by 6 and
        // b by 2, towards each other. A negative correction pushes them apart.
        const float share = correction / (a->weight + b->weight);
        wayOfA = b->weight * share;
        wayOfB = a->weight * share;
    }
    if (!a->isPinned())
        moveAlong(*a, angle, -wayOfA);
    if (!b->isPinned())
        moveAlong(*b, angle, wayOfB);
}

void World::stop()
{
    pause();
    for (const auto& point : points)
        point->stop();
}

// With relax, three joins make 3 + 9 = 12 join updates a step.
void World::update(float)
{
    if (!running)
        return;
    for (const auto& point : points) {
        point->update();
        pull(*point);
        confine(*point);
    }
    for (const auto& join : joins) {
        join->update();
        if (relax)
            for (const auto& other : joins)
                other->update();
    }
}

// Shifts the place but not the previous one, so the pull adds to the speed of the following steps.
void World::pull(Point& point) const
{
    if (point.isPinned())
        return;
    point.x = float(point.x + gravity * std::cos(double(gravityAngle)) * point.weight / 100);
    point.y = float(point.y + gravity * std::sin(double(gravityAngle)) * point.weight / 100);
}

// Setting the previous place too takes away the motion on that axis, so a point stops at a bound
// and does not bounce, while it can still slide along it. Pinned points are confined as well.
void World::confine(Point& point) const
{
    const auto keepBetween = [](float least, float most, float& place, float& previous) {
        if (most != none && place > most)
            place = previous = most;
        if (least != none && place < least)
            place = previous = least;
    };
    keepBetween(minX, maxX, point.x, point.prevX);
    keepBetween(minY, maxY, point.y, point.prevY);
}

} // namespace PPe
