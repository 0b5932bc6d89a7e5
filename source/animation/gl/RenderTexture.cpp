/*
 * Builds a framebuffer around a texture and directs drawing into it. The base class makes the
 * texture, the constructor adds the framebuffer, and generate gives both their storage, attaches
 * depth and stencil and checks the whole. Drawing then goes between begin and end. Bindings go
 * through the shared GLState, where binding 0 brings back what the host had bound.
 */
#include "animation/gl/RenderTexture.h"

#include "animation/Exception.h"
#include "animation/gl/GLState.h"
#include "animation/gl/GlError.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

namespace DUD {

namespace {

/// A size that no texture has would reach GL only as an error.
float usable(float size)
{
    // Put as a negation so that NaN is refused too. A size of 0.5 would be cut to 0 pixels. This
    // runs before the base constructor, so no GL name has been made yet when it throws.
    if (!(size >= 1))
        throw Exception(Exception::Incomplete);
    return size;
}

} // namespace

RenderTexture::RenderTexture(float width, float height) : Texture(usable(width), usable(height), nullptr)
{
    GLuint name;
    glGenFramebuffers(1, &name);
    _framebuffer = int32_t(name);
    checkGl("RenderTexture");
    // A constructor that throws gets no call of its own destructor, so the framebuffer and its
    // buffers have to be dropped here; the texture is deleted by the base class. The host's
    // bindings come back first, while the names still exist.
    try {
        generate(width, height);
    } catch (...) {
        GL::get()->bindFBO(0);
        GL::get()->bindRenderBuffer(0);
        drop();
        throw;
    }
}

RenderTexture::~RenderTexture()
{
    drop();
}

void RenderTexture::drop()
{
    // GL names belong to their context. In another one the same numbers could be somebody else's
    // objects.
    if (!isInContext())
        return;
    for (int32_t* buffer : {&_firstBuffer, &_depthBuffer})
        if (*buffer != -1)
            glDeleteRenderbuffers(1, reinterpret_cast<GLuint*>(buffer));
    if (_framebuffer != -1)
        glDeleteFramebuffers(1, reinterpret_cast<GLuint*>(&_framebuffer));
    _framebuffer = _firstBuffer = _depthBuffer = -1;
    checkGl("~RenderTexture");
}

void RenderTexture::attach(int32_t& buffer, GLenum format, GLenum attachment, GLenum secondAttachment, int width,
                           int height)
{
    // A buffer that already has a name keeps it and only gets new storage, which lets generate run
    // again.
    if (buffer == -1)
        glGenRenderbuffers(1, reinterpret_cast<GLuint*>(&buffer));
    GL::get()->bindRenderBuffer(buffer);
    glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
    for (GLenum place : {attachment, secondAttachment})
        if (place)
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, GLuint(buffer));
}

void RenderTexture::generate(float floatWidth, float floatHeight)
{
    int width = int(floatWidth), height = int(floatHeight);
    GL::get()->bindFBO(_framebuffer);
    bind(0);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, GLuint(getName()), 0);
    checkGl("generate");
    // What is pending now must not be taken for an answer to the next question.
    glGetError();

    attach(_firstBuffer, GL_DEPTH24_STENCIL8_OES, GL_STENCIL_ATTACHMENT, GL_DEPTH_ATTACHMENT, width, height);
    // GL_INVALID_ENUM means that the driver does not know the packed format. The first buffer then
    // becomes stencil alone, and the second buffer replaces it at the depth attachment.
    if (glGetError() == GL_INVALID_ENUM) {
        attach(_firstBuffer, GL_STENCIL_INDEX8, GL_STENCIL_ATTACHMENT, 0, width, height);
        attach(_depthBuffer, GL_DEPTH_COMPONENT16, GL_DEPTH_ATTACHMENT, 0, width, height);
    }
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw Exception(Exception::Incomplete);

    // Must come before the host's framebuffer is bound again, since clear empties whatever is
    // bound.
    clear(0);
    GL::get()->bindFBO(0);
    GL::get()->bindRenderBuffer(0);
    checkGl("generate");
}

void RenderTexture::begin()
{
    if (_framebuffer == -1)
        throw Exception(Exception::Missing);
    GL::get()->bindFBO(_framebuffer);
    GL::get()->setViewport(0, 0, int(getWidth()), int(getHeight()));
    checkGl("begin");
}

void RenderTexture::end()
{
    GL::get()->bindFBO(0);
}

void RenderTexture::clear(float value)
{
    glClearColor(value, value, value, value);
    glClearStencil(0);
    glClearDepthf(0);
    // glClear obeys the write masks, so all three have to be open or old contents would remain.
    GL::get()->setAttachment(GLState::Colour | GLState::Stencil | GLState::Depth);
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

} // namespace DUD
