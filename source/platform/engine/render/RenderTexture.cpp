/*
 * Makes a framebuffer with depth and stencil around a texture, and steers drawing into it. Both
 * begin and end merely open and close a queue in the renderer; the framebuffer is bound when the
 * renderer runs that queue and calls enter. The GL side is built by attach, for create as well as
 * for makeGl after the objects were dropped. Reading back through image sees what has been drawn,
 * not what is still queued.
 */
#include "platform/engine/render/RenderTexture.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/DrawTarget.h"
#include "platform/engine/render/Renderer.h"
#include "platform/package/Log.h"

#include <GLES2/gl2ext.h>
#include <cstring>

namespace pelio2d {

namespace {

/// One unit is one pixel, z from -2048 to 2048.
Mat4 pixelProjection(float width, float height)
{
    // The scaling applies first, then the shift: at width 200, x = 50 becomes 0.5 and then -0.5. z
    // changes its sign, so 2048 lands at -1, the near end.
    return Mat4::translation(-1, -1) * Mat4::scaling(2 / width, 2 / height, -1 / 2048.f);
}

GLuint renderbuffer(GLenum format, int width, int height)
{
    GLuint name = 0;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
    glBindRenderbuffer(GL_RENDERBUFFER, 0);
    return name;
}

bool hasPackedDepthStencil()
{
    auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    return extensions && std::strstr(extensions, "GL_OES_packed_depth_stencil");
}

} // namespace

RenderTexture* RenderTexture::create(int width, int height)
{
    auto* target = pooled(new RenderTexture);
    target->_texture = Ref<Texture>::adopt(new Texture);
    // The order matters, as attach needs the size and GL name of the texture.
    if (!target->_texture->initEmpty(GL_RGBA, width, height) || !target->attach()) {
        logError("No render texture of %d x %d pixels can be made", width, height);
        return nullptr;
    }
    return target;
}

RenderTexture::~RenderTexture()
{
    RenderTexture::dropGl();
}

bool RenderTexture::attach()
{
    joinContext();
    int width = _texture->pixelWidth(), height = _texture->pixelHeight();
    if (hasPackedDepthStencil()) {
        // One renderbuffer serves both, so the names are equal and dropGl deletes it just once.
        _depth = _stencil = renderbuffer(GL_DEPTH24_STENCIL8_OES, width, height);
    } else {
        _depth = renderbuffer(GL_DEPTH_COMPONENT16, width, height);
        _stencil = renderbuffer(GL_STENCIL_INDEX8, width, height);
    }

    // Puts the former target back on both ways out of this function.
    DrawTarget::Guard outside;
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture->glName(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _depth);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _stencil);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        return false;
    // A new texture holds whatever its memory held before.
    glDisable(GL_SCISSOR_TEST);
    static constexpr FloatColour transparent;
    DrawTarget::clear(&transparent);
    return true;
}

void RenderTexture::begin()
{
    Director::shared().renderer().openTexture(*this, nullptr);
}

void RenderTexture::begin(const FloatColour& colour)
{
    Director::shared().renderer().openTexture(*this, &colour);
}

void RenderTexture::end()
{
    Director::shared().renderer().closeTexture();
}

// The renderer calls this with a DrawTarget::Guard in place, which brings back the outer target
// afterwards.
void RenderTexture::enter(const FloatColour* colour)
{
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    Size size(_texture->pixelWidth(), _texture->pixelHeight());
    DrawTarget::begin({{}, size}, pixelProjection(size.width, size.height));
    DrawTarget::clear(colour);
}

std::unique_ptr<Image> RenderTexture::image()
{
    // The framebuffer is zero between dropGl and makeGl, when there is nothing to read.
    if (!PELIO_CHECK(!Director::shared().isDrawing()) || !_framebuffer)
        return nullptr;

    DrawTarget::Guard outside;
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    return std::make_unique<Image>(DrawTarget::picture(_texture->pixelWidth(), _texture->pixelHeight(), true));
}

void RenderTexture::dropGl()
{
    if (_framebuffer && isInContext()) {
        glDeleteFramebuffers(1, &_framebuffer);
        glDeleteRenderbuffers(1, &_depth);
        if (_stencil != _depth)
            glDeleteRenderbuffers(1, &_stencil);
    }
    // The names are forgotten even outside the context; zero is what lets makeGl build them again.
    _framebuffer = _depth = _stencil = 0;
}

void RenderTexture::makeGl()
{
    if (_framebuffer)
        return;
    // The texture goes first, as attach uses its GL name. Earlier drawing does not come back:
    // attach clears the new texture.
    _texture->makeGl();
    if (!attach())
        logError("A render texture of %d x %d pixels is lost", _texture->pixelWidth(), _texture->pixelHeight());
}

} // namespace pelio2d
