#pragma once

#include "platform/engine/scene/MeshNode.h"

namespace pelio2d {

/// Keeps and draws plain shapes with hard edges. Their colours are their own; the node's colour and opacity don't
/// change them. It keeps any content size that is set, so it can be the image of a menu item.
class ShapeNode : public MeshNode {
public:
    static ShapeNode* create(float lineWidth = 2) { return pooled(new ShapeNode(lineWidth)); }
    explicit ShapeNode(float lineWidth = 2) : _lineWidth(lineWidth) {}

    void drawDot(const Vec2& centre, float radius, const FloatColour& colour);
    /// With round ends.
    void drawSegment(const Vec2& from, const Vec2& to, float radius, const FloatColour& colour);
    /// Filled; it must be convex.
    void drawPolygon(const std::vector<Vec2>& points, const FloatColour& colour);
    void drawSolidRect(const Vec2& from, const Vec2& to, const FloatColour& colour);
    /// The outline, as wide as the node's lines.
    void drawRect(const Vec2& from, const Vec2& to, const FloatColour& colour);
    void clear() { _quads.clear(); }
    void setBlend(const BlendFactors& factors) { _blend = factors; }

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    float _lineWidth;
    BlendFactors _blend = BlendFactors::premultiplied;
    std::vector<Quad> _quads;
};

} // namespace pelio2d
