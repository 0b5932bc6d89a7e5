/*
 * Queues a list of quads as one command. `tint` and the shorter `drawQuads` both go by whether the
 * texture is premultiplied, so vertex colours from the one suit the blending of the other.
 */
#include "platform/engine/scene/MeshNode.h"

#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"

namespace pelio2d {

ByteColour MeshNode::tint(const Texture& texture) const
{
    const ByteColour colour(displayedColor(), displayedOpacity());
    return texture.isPremultiplied() ? premultiplied(colour) : colour;
}

void MeshNode::drawQuads(Renderer& renderer, const std::vector<Quad>& quads, const Texture* texture,
                         const BlendFactors& blend, const Mat4& transform, uint32_t flags)
{
    if (quads.empty())
        return;
    // A state that was set beforehand is kept; otherwise the first draw with quads picks the
    // program, by whether there is a texture.
    if (!programState())
        setProgramState(
            ProgramState::standard(texture ? ShaderProgram::Standard::Quad : ShaderProgram::Standard::Coloured));
    // Texture name 0 stands for no texture.
    _command.init(getGlobalZ(), texture ? texture->glName() : 0, programState(), blend, quads.data(), quads.size(),
                  transform, flags);
    renderer.add(&_command);
}

void MeshNode::drawQuads(Renderer& renderer, const std::vector<Quad>& quads, const Texture& texture,
                         const Mat4& transform, uint32_t flags)
{
    const BlendFactors blend = texture.isPremultiplied() ? BlendFactors::premultiplied : BlendFactors::straight;
    drawQuads(renderer, quads, &texture, blend, transform, flags);
}

} // namespace pelio2d
