#pragma once

#include "platform/engine/render/BlendFactors.h"

#include <GLES2/gl2.h>
#include <array>
#include <cstdint>

namespace pelio2d {

/// A cache of the GL state.
///
/// All drawing of the platform changes GL through this record, which calls GL only for a difference. Code that
/// draws with calls of its own reads the fields before, and writes back what it left: neither calls GL. Buffers,
/// stencil, scissor, masks, culling and framebuffers are not in it.
class GlRecord {
public:
    static GlRecord& shared();

    GLuint vertexArray = 0;
    GLuint program = 0;
    /// Bit i = array i is enabled, in the vertex array that is bound.
    uint32_t attributes = 0;
    std::array<GLuint, 16> textures{};
    /// GL's own value, GL_TEXTURE0 and up.
    GLenum activeUnit = GL_TEXTURE0;
    /// (one, zero) stands for blending off.
    BlendFactors blend{GL_ONE, GL_ZERO};

    void useProgram(GLuint name);
    void setBlend(const BlendFactors& factors);
    void enableAttributes(uint32_t mask);
    void bindTexture(GLuint name, int unit = 0);
    /// A new name. The record may still know it from a texture that others deleted, and would not bind it.
    GLuint makeTexture();
    /// Does nothing where the driver has no vertex array objects.
    void bindVertexArray(GLuint name);

    /// Brings both GL and the record back to where a new context starts: after a lost context, and before each frame,
    /// since not everyone says what they changed.
    void forget();

private:
    void readAttributes();
};

} // namespace pelio2d
