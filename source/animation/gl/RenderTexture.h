#pragma once

#include "animation/gl/Texture.h"

namespace DUD {

/// What every frame of an animation is drawn into: a texture with depth and stencil. Its first row is the top.
class RenderTexture : public Texture {
public:
    RenderTexture(float width, float height);
    ~RenderTexture();

    /// Gives the picture and its buffers this size, and empties them.
    void generate(float width, float height);
    void begin();
    /// Back to the host's framebuffer.
    void end();
    /// Every channel of the colour gets this value; stencil and depth become 0.
    void clear(float value);

private:
    void drop();
    void attach(int32_t& name, uint32_t format, uint32_t attachment, uint32_t secondAttachment, int width, int height);

    int32_t _framebuffer = -1;
    /// Depth and stencil in one, or the stencil alone where the driver cannot pack them.
    int32_t _firstBuffer = -1;
    int32_t _depthBuffer = -1;
};

} // namespace DUD
