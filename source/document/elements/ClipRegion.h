#pragma once

#include "document/values/Math.h"
#include "document/values/Vector2.h"

namespace Folio::Core {

/// Where an element may draw: everywhere, or in a rectangle of whole pixels of the screen.
struct ClipRegion {
    void Intersect(const ClipRegion& other)
    {
        if (!other.clipped)
            return;
        if (!clipped) {
            *this = other;
            return;
        }
        const Vector2i end(Math::Min(origin.x + size.x, other.origin.x + other.size.x),
                           Math::Min(origin.y + size.y, other.origin.y + other.size.y));
        origin = Vector2i(Math::Max(origin.x, other.origin.x), Math::Max(origin.y, other.origin.y));
        size = Vector2i(Math::Max(end.x - origin.x, 0), Math::Max(end.y - origin.y, 0));
    }

    bool clipped = false;
    Vector2i origin{-1, -1};
    Vector2i size{-1, -1};
};

} // namespace Folio::Core
