#pragma once

#include "platform/engine/render/Quad.h"
#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/render/Texture.h"
#include "platform/engine/scene/Node.h"

#include <vector>

namespace pelio2d {

/// Base of nodes that draw a list of quads, with one texture or none, batched with their neighbours like sprites.
class MeshNode : public Node {
protected:
    /// A triangle is a quad whose last corner is repeated.
    static Quad triangle(const Vertex& a, const Vertex& b, const Vertex& c) { return {a, b, c, c}; }
    /// The displayed colour and opacity, as the texture needs them.
    ByteColour tint(const Texture& texture) const;
    void drawQuads(Renderer& renderer, const std::vector<Quad>& quads, const Texture* texture,
                   const BlendFactors& blend, const Mat4& transform, uint32_t flags);
    /// With the blending that the texture needs.
    void drawQuads(Renderer& renderer, const std::vector<Quad>& quads, const Texture& texture, const Mat4& transform,
                   uint32_t flags);

private:
    QuadCommand _command;
};

} // namespace pelio2d
