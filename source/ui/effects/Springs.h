#pragma once

#include <memory>
#include <vector>

/// A small soft-body simulation: point masses with Verlet integration, joined by springs that can deform and break.
///
/// It draws nothing. Every `update` is one fixed step whatever time it is given, so the caller sets the pace by how
/// often it calls. Speeds are distances a step.
namespace PPe {

/// As a weight it pins a point, as a length it marks a broken join, and as a bound or limit it means that there is
/// none.
constexpr float none = -1;

class Point {
public:
    /// The weight is positive, or `none`.
    Point(float x, float y, float weight = 1, float drag = 0)
        : x(x), prevX(x), y(y), prevY(y), weight(weight), drag(drag)
    {
    }

    float getX() const { return x; }
    float getY() const { return y; }
    float getWeight() const { return weight; }
    bool getPasive() const { return pasive; }
    bool isPinned() const { return weight == none; }

    /// The jump counts as motion in the next step, unless `stop` follows.
    void setX(float value) { x = value; }
    void setY(float value) { y = value; }
    float incrementX(float distance) { return x += distance; }
    float incrementY(float distance) { return y += distance; }

    void stopX(float = 0) { prevX = x; }
    void stopY(float = 0) { prevY = y; }
    void stop();
    void update(float = 0);

    float x, prevX, y, prevY;
    float weight;
    /// Each step divides the motion by 1 + drag / weight.
    float drag;
    float velocityX = 0, velocityY = 0;
    float maxVelocityX = 1000, maxVelocityY = 1000;
    /// Is moved by its joins, but never pulls its partner.
    bool pasive = false;
};

class Join {
public:
    /// At rest at the present distance of its ends, which must outlive it.
    Join(Point& a, Point& b, float softness = 1);

    void update(float = 0);

    Point *a, *b;
    /// Divides the correction: at 1 an update restores the whole distance.
    float softness;
    float length;
    /// The join aims at length / tension.
    float tension = 1;
    /// The distance less the aim, at the last update.
    float stretch = 0;
    /// Stretched further, it takes the present distance as its length.
    float plasticLimit = none;
    float breakLimit = none;
    /// From b to a, in radians, at the last update.
    float angle = 0;
};

class World {
public:
    /// The world owns what is added, and updates it in this order.
    Point& add(const Point& point) { return *points.emplace_back(std::make_unique<Point>(point)); }
    Join& add(const Join& join) { return *joins.emplace_back(std::make_unique<Join>(join)); }

    void setRunning(bool on) { running = on; }
    /// Keeps all motion for later.
    void pause() { setRunning(false); }
    /// Pauses, and brings every point to rest.
    void stop();
    void update(float = 0);

    std::vector<std::unique_ptr<Point>> points;
    std::vector<std::unique_ptr<Join>> joins;
    /// Each step moves a point by gravity * weight / 100.
    float gravity = 0;
    /// Radians; downwards at first.
    float gravityAngle = -1.57079633f;
    float minX = none, maxX = none, minY = none, maxY = none;
    /// Updates all joins again after each one: stiffer, at a cost that grows with the square of their number.
    bool relax = false;
    bool running = true;

private:
    void pull(Point& point) const;
    void confine(Point& point) const;
};

} // namespace PPe
