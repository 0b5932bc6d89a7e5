#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Object.h"

namespace pelio2d {

/// One finger, from its landing to its lifting. The same object all the way.
class Touch : public Object {
public:
    Touch(int id, Vec2 viewLocation) : number(id), now(viewLocation), before(viewLocation) {}

    /// 0 is the first finger, then the lowest free number.
    int id() const { return number; }
    /// The world point under the finger, with the scene's camera counted in.
    Vec2 location() const;
    Vec2 previousLocation() const;
    /// Design units from the top left of the design area, y down, without the camera.
    const Vec2& viewLocation() const { return now; }

    void moveTo(Vec2 viewLocation)
    {
        before = now;
        now = viewLocation;
    }

private:
    int number;
    Vec2 now, before;
};

} // namespace pelio2d
