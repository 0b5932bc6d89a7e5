/*
 * Asks the director afresh on each call until a position is set.
 */
#include "platform/engine/scene/Camera.h"

#include "platform/engine/base/Director.h"

namespace pelio2d {

Vec2 Camera::getPosition() const
{
    return position ? *position : Director::shared().visibleArea().centre();
}

} // namespace pelio2d
