/*
 * Gives the camera's set position, or else the visible area's centre.
 */
#include "platform/engine/Camera.h"

#include "platform/engine/Director.h"

namespace pelio2d {

Vec2 Camera::getPosition() const
{
    return position ? *position : Director::shared().visibleArea().centre();
}

} // namespace pelio2d
