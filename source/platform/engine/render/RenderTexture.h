#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Object.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/GlResource.h"
#include "platform/engine/render/Image.h"
#include "platform/engine/render/Texture.h"

#include <memory>

namespace pelio2d {

/// A texture to draw into. One inside another is normal: every page of the book lives in one.
///
/// One unit is one pixel, with the origin at the bottom left and z from -2048 to 2048. No clip from outside reaches
/// in, and `end` puts back the framebuffer, viewport, projection and clip that were in force.
class RenderTexture : public Object, private GlResource {
public:
    /// With depth and stencil. Null when it cannot be made.
    static RenderTexture* create(int width, int height);

    /// What is queued from here on lands in the texture. Without a colour the picture stays.
    void begin();
    void begin(const FloatColour& colour);
    /// Outside the visit of a scene all is drawn before it returns.
    void end();

    /// v grows upwards, so a plain sprite shows it upside down. Counts as premultiplied.
    Texture* texture() const { return _texture.get(); }
    /// Upright; null when it cannot be read. Not while the scene is visited or drawn.
    std::unique_ptr<Image> image();

private:
    friend class Renderer;

    RenderTexture() = default;
    ~RenderTexture() override;
    /// Drawing goes here until the guard around it ends.
    void enter(const FloatColour* colour);
    bool attach();
    void dropGl() override;
    void makeGl() override;

    Ref<Texture> _texture;
    GLuint _framebuffer = 0, _depth = 0, _stencil = 0;
};

} // namespace pelio2d
