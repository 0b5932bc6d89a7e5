#include "platform/engine/scene/ShapeNode.h"

#include <algorithm>

namespace pelio2d {

void ShapeNode::drawDot(const Vec2& centre, float radius, const FloatColour& colour)
{
    drawSegment(centre, centre, radius, colour);
}

void ShapeNode::drawSegment(const Vec2& from, const Vec2& to, float radius, const FloatColour& colour)
{
    constexpr int stepsOfAnEnd = 16;
    float angle = std::atan2(to.y - from.y, to.x - from.x) - float(M_PI_2);
    std::vector<Vec2> outline;
    for (const Vec2& end : {to, from}) {
        for (int step = 0; step <= stepsOfAnEnd; ++step) {
            const float at = angle + float(M_PI) * float(step) / stepsOfAnEnd;
            outline.push_back(end + Vec2(std::cos(at), std::sin(at)) * radius);
        }
        angle += float(M_PI);
    }
    drawPolygon(outline, colour);
}

void ShapeNode::drawPolygon(const std::vector<Vec2>& points, const FloatColour& colour)
{
    const auto byte = [](float part) { return uint8_t(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
    const ByteColour bytes(byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a));
    const auto vertex = [&](size_t index) { return Vertex{{points[index].x, points[index].y, 0}, bytes, {}}; };
    for (size_t index = 2; index < points.size(); ++index)
        _quads.push_back(triangle(vertex(0), vertex(index - 1), vertex(index)));
}

void ShapeNode::drawSolidRect(const Vec2& from, const Vec2& to, const FloatColour& colour)
{
    drawPolygon({from, {to.x, from.y}, to, {from.x, to.y}}, colour);
}

void ShapeNode::drawRect(const Vec2& from, const Vec2& to, const FloatColour& colour)
{
    const auto [left, right] = std::minmax(from.x, to.x);
    const auto [bottom, top] = std::minmax(from.y, to.y);
    const float half = _lineWidth / 2;
    for (const float y : {bottom, top})
        drawSolidRect({left - half, y - half}, {right + half, y + half}, colour);
    for (const float x : {left, right})
        drawSolidRect({x - half, bottom + half}, {x + half, top - half}, colour);
}

void ShapeNode::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    drawQuads(renderer, _quads, nullptr, _blend, transform, flags);
}

} // namespace pelio2d
