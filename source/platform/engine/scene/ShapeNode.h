#pragma once

#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/render/VertexBuffer.h"
#include "platform/engine/scene/Node.h"

#include <deque>
#include <vector>

namespace pelio2d {

/// Keeps and draws plain shapes with hard edges. Their colours are their own, not premultiplied; the node's colour and
/// opacity don't change them. It keeps any content size that is set, so it can be the image of a menu item.
///
/// Shapes are triangles in one vertex buffer, and a frame uploads only those that are new, so a drawing may grow large.
/// Round ends are cut by the program, which a derived class may replace. It gets `a_position`, `a_color`, and at
/// attribute 2 the offset from a stroke's centre line in half widths: of length 1 at the edge, and 0 all over polygons.
class ShapeNode : public Node {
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
    void clear();
    void setBlend(const BlendFactors& factors) { _blend = factors; }

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    void reserve(size_t vertexCount) { _vertices.reserve(vertexCount); }

private:
    struct ShapeVertex {
        Vec2 position;
        ByteColour colour;
        Vec2 offset;
    };

    void addQuad(const ShapeVertex& a, const ShapeVertex& b, const ShapeVertex& c, const ShapeVertex& d);
    void upload();
    void drawNow(const Mat4& transform);

    float _lineWidth;
    BlendFactors _blend = BlendFactors::premultiplied;
    std::vector<ShapeVertex> _vertices;
    VertexBuffer _buffer;
    size_t _uploaded = 0;
    /// One for each visit of this frame, since each has its own transform.
    std::deque<FunctionCommand> _commands;
    uint64_t _frameOfCommands = 0;
};

} // namespace pelio2d
