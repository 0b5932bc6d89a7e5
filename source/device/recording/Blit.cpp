/*
 * Attaches the texture to a temporary framebuffer, reads from that and copies into the framebuffer
 * that is bound for drawing.
 */
#include "device/recording/Blit.h"

#include <EGL/egl.h>
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <cstdio>

namespace zu {

namespace {

GLint integer(GLenum name)
{
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

/// Null before OpenGL ES 3. The extension whose type and constants are borrowed here has the same ones.
PFNGLBLITFRAMEBUFFERNVPROC blitFunction()
{
    const auto* version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
    int major = 0;
    // "OpenGL ES 3.2" gives 3. The version is checked first because eglGetProcAddress may return a
    // pointer even for a function that the context lacks.
    if (!version || std::sscanf(version, "OpenGL ES %d", &major) != 1 || major < 3)
        return nullptr;
    static const auto function = reinterpret_cast<PFNGLBLITFRAMEBUFFERNVPROC>(eglGetProcAddress("glBlitFramebuffer"));
    return function;
}

} // namespace

bool blit(const pelio2d::Texture& texture, int x, int y)
{
    const auto blitFramebuffer = blitFunction();
    // A blit ignores the stencil test, so it would paint over the clip, and OpenGL ES 3 refuses a
    // multisampled target.
    if (!blitFramebuffer || glIsEnabled(GL_STENCIL_TEST) || integer(GL_SAMPLE_BUFFERS) != 0)
        return false;

    const int width = texture.pixelWidth(), height = texture.pixelHeight();
    const GLint target = integer(GL_FRAMEBUFFER_BINDING);
    GLuint source = 0;
    glGenFramebuffers(1, &source);
    glBindFramebuffer(GL_READ_FRAMEBUFFER_NV, source);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER_NV, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.glName(), 0);
    blitFramebuffer(0, 0, width, height, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    // The read binding is set to the draw framebuffer, which assumes that both were the same
    // before.
    glBindFramebuffer(GL_READ_FRAMEBUFFER_NV, target);
    glDeleteFramebuffers(1, &source);
    return true;
}

} // namespace zu
