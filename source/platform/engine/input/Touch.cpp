/*
 * Turns a finger's view coordinates into world coordinates at the moment of asking, so the result
 * follows the running scene's first camera.
 */
#include "platform/engine/input/Touch.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"

namespace pelio2d {

namespace {

Vec2 underFinger(const Vec2& viewLocation)
{
    const Director& director = Director::shared();
    const Size window = director.windowSize();
    const Vec2 world(viewLocation.x, window.height - viewLocation.y);
    const Scene* scene = director.runningScene();
    // The camera's position is the middle of the window: at 800 by 600 with the camera at (500,
    // 300), (100, 550) becomes (200, 550).
    return scene ? world + scene->cameras().front()->getPosition() - Rect({}, window).centre() : world;
}

} // namespace

Vec2 Touch::location() const
{
    return underFinger(now);
}

Vec2 Touch::previousLocation() const
{
    return underFinger(before);
}

} // namespace pelio2d
