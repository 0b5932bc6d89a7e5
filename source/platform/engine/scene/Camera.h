#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Object.h"

#include <optional>

namespace pelio2d {

/// Where a scene is looked at from. Moving it shifts the whole picture, as the keyboard does over a login field.
class Camera : public Object {
public:
    void setPosition(const Vec2& worldPoint) { position = worldPoint; }
    void setPosition(float x, float y) { position = Vec2(x, y); }
    /// The world point in the middle of the screen; at first the centre of the visible area.
    Vec2 getPosition() const;

private:
    std::optional<Vec2> position;
};

} // namespace pelio2d
