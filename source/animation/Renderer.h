#pragma once

#include "animation/DrawBuffer.h"
#include "animation/gl/GLState.h"
#include "animation/gl/RenderTexture.h"
#include "animation/programs/ShaderState.h"

#include <array>
#include <cstdint>
#include <memory>

namespace DUD {

/// Draws one frame of an animation into its render texture, with as few GL calls as possible.
///
/// What is pushed collects in the draw buffer until something changes that a vertex cannot carry: the texture, its
/// placement, the kind of drawing, or a mask. Masks nest through the stencil buffer, which counts for every pixel how
/// many open masks cover it: the shapes of a mask raise it where all outer masks cover, and content passes where it
/// equals the number of open masks.
class Renderer {
public:
    /// Kinds of drawing, in terms of what is written.
    static constexpr uint32_t contentMode = GLState::Colour | GLState::Depth, maskMode = GLState::Stencil;
    /// Where a picture's texture coordinates come from: s = m0 x + m2 y + m4, t = m1 x + m3 y + m5.
    using TexturePart = std::array<float, 6>;

    Renderer(float width, float height);
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    void clearGLResources();
    void initializeGLResources();

    void begin();
    void end();
    /// Leaves a frame that cannot be finished, and GL as `end` would.
    void abandon();

    void setProjectionMatrix(const mat4& projection);
    void setTexture(Texture* texture);
    /// Of the present texture. Polygons that wait for another placement are drawn first.
    void setTexturePartMatrix(const TexturePart& part);
    const TexturePart& getTexturePartMatrix() const { return _texturePart; }
    /// Back from pictures to plain colours.
    void setColor();
    void setAttachment(uint32_t attachment);
    void maskBegin();
    void maskEnd();
    void renderBuffer();

    DrawBuffer* getBuffer() { return &_buffer; }
    /// Null while the GL resources are dropped.
    RenderTexture* getTexture() { return _renderTexture.get(); }

private:
    void initializeShaders();
    void incStencilDepth();
    void decStencilDepth();
    bool useProgram();
    void useContentProgram();
    void leaveTexture();
    static void bindFillQuad();

    /// The quad that closes a mask, shared by all renderers; -1 until it is needed.
    static int32_t m_fillVbo;
    static constexpr int textureUnit = 1;

    const float _width, _height;
    mat4 _projection;
    TexturePart _texturePart{};
    uint32_t _stencilDepth = 0, _attachment = 0;
    int _unit = textureUnit;
    ShaderState* _program = nullptr;
    Texture* _texture = nullptr;
    std::unique_ptr<RenderTexture> _renderTexture;
    DrawBuffer _buffer;
    std::unique_ptr<ShaderState> _textureState, _mainState, _stencilState, _fillState;
};

} // namespace DUD
