/*
 * Draws a pie-shaped part of a sprite's picture as a fan of triangles around its middle. Points
 * are worked out in a unit square with y up, then mapped both to the node's size and to the
 * sprite's region of the texture. The sprite supplies the picture at each draw, while the node's
 * size is taken once, at construction.
 */
#include "platform/engine/scene/ProgressRing.h"

#include <algorithm>
#include <limits>

namespace pelio2d {

namespace {

constexpr float fullTurn = 2 * float(M_PI);
/// The tip of the sector, as a fraction of the size.
constexpr Vec2 middle{0.5f, 0.5f};

/// Where a ray from the point, clockwise from the top, leaves the unit square.
Vec2 edgeAt(const Vec2& from, float angle)
{
    const Vec2 way(std::sin(angle), std::cos(angle));
    // Distance along the ray to the side it heads for on one axis. A ray almost parallel to that
    // side gets the largest float, so the other axis decides. From the middle at 45 degrees both
    // distances are about 0.707, which ends in the corner (1, 1).
    const auto reach = [](float start, float step) {
        return std::abs(step) < 1e-6f ? std::numeric_limits<float>::max() : ((step > 0) - start) / step;
    };
    return from + way * std::min(reach(from.x, way.x), reach(from.y, way.y));
}

} // namespace

ProgressRing* ProgressRing::create(Sprite* sprite)
{
    return sprite ? pooled(new ProgressRing(*sprite)) : nullptr;
}

ProgressRing::ProgressRing(Sprite& sprite) : _sprite(&sprite)
{
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(sprite.getContentSize());
}

void ProgressRing::setPercentage(float percentage)
{
    _percentage = std::clamp(percentage, 0.f, 100.f);
}

void ProgressRing::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    const Texture* texture = _sprite->getTexture();
    if (!texture || _percentage <= 0)
        return;
    const Rect& region = _sprite->textureRect();
    const Size &size = getContentSize(), &whole = texture->contentSize();
    // Texture rows run downwards, hence 1 - y. A rotated region lies in the texture a quarter turn
    // clockwise, so its width and height change places.
    const auto vertex = [&](const Vec2& at) {
        const Vec2 inside = _sprite->isTextureRectRotated()
                                ? Vec2(at.y * region.size.height, at.x * region.size.width)
                                : Vec2(at.x * region.size.width, (1 - at.y) * region.size.height);
        const Vec2 texel = region.origin + inside;
        return Vertex{{at.x * size.width, at.y * size.height, 0},
                      tint(*texture),
                      {texel.x / whole.width, texel.y / whole.height}};
    };

    const float angle = fullTurn * _percentage / 100;
    Vec2 last = edgeAt(middle, 0);
    _quads.clear();
    // Adds the triangle between the previous edge point and `next`, and makes `next` the previous
    // one.
    const auto fanTo = [&](const Vec2& next) {
        _quads.push_back(triangle(vertex(middle), vertex(std::exchange(last, next)), vertex(next)));
    };
    // The corners must come in clockwise order, at 45, 135, 225 and 315 degrees. At 30 percent the
    // angle is 108 degrees, so one corner is passed and two triangles are drawn.
    for (const Vec2 corner : {Vec2(1, 1), Vec2(1, 0), Vec2(0, 0), Vec2(0, 1)})
        if (std::fmod(std::atan2(corner.x - middle.x, corner.y - middle.y) + fullTurn, fullTurn) < angle)
            fanTo(corner);
    fanTo(edgeAt(middle, angle));
    drawQuads(renderer, _quads, *texture, transform, flags);
}

} // namespace pelio2d
