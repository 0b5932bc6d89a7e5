#pragma once

#include "core/Shared.h"
#include "ui/widgets/Theme.h"

/// For layouts that are written from left to right and swap their sides in right-to-left languages.
namespace zu {

template <class T>
T ltrOrRtl(T leftToRight, T rightToLeft)
{
    return Shared::isRtlActive() ? rightToLeft : leftToRight;
}

/// A point in something of this width; with the width 1 an anchor, with 0 an offset.
inline pelio2d::Vec2 mirrored(const pelio2d::Vec2& point, float width = 0)
{
    return {ltrOrRtl(point.x, width - point.x), point.y};
}

inline pelio2d::Vec2 mirroredAnchor(const pelio2d::Vec2& anchor)
{
    return mirrored(anchor, 1);
}

/// As `place`, with an anchor. Nothing is mirrored here.
template <class T>
T* placeAnchored(pelio2d::Node& parent, T* child, const pelio2d::Vec2& anchor, const pelio2d::Vec2& position, int z = 0)
{
    if (child)
        child->setAnchorPoint(anchor);
    return place(parent, child, position, z);
}

} // namespace zu
