/*
 * Wraps a texture name that belongs to someone else, and can draw its picture into a new texture
 * that the result owns. For a copy, CopyTarget notes the GL state, makes the texture and directs
 * drawing into it; copy then draws one rectangle with the program from copyProgram. The new name
 * passes to the returned object before CopyTarget puts the old state back.
 */
#include "animation/GLAPLTexture.h"

#include "animation/shaders/GLPFactory.h"
#include "platform/engine/base/Mat4.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/package/Log.h"

#include <cstring>

namespace DUD {

using pelio2d::GlRecord;
using pelio2d::Ref;
using pelio2d::ShaderProgram;

namespace {

// The default argument is evaluated at the call, so the log shows the caller's line. Reads one
// pending error for each call.
void checkGl(int line = __builtin_LINE())
{
    if (GLenum error = glGetError())
        pelio2d::logError("OpenGL error 0x%04X in %s %s %d\n", error, "GLAPLTexture.cpp", "copy", line);
}

/// An empty texture that is drawn into while this lives. Everything else of GL is then as it was.
class CopyTarget {
public:
    CopyTarget(int width, int height)
    {
        // Both have to be read before the new framebuffer and viewport are set, as the destructor
        // restores them from here.
        glGetIntegerv(GL_VIEWPORT, _viewport);
        glGetIntegerv(GL_FRAMEBUFFER_BINDING, &_outer);
        glGenTextures(1, &texture);
        _engine.bindTexture(texture);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        checkGl();
        glGenFramebuffers(1, &_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glViewport(0, 0, width, height);
        checkGl();
    }
    ~CopyTarget()
    {
        // Deletes the framebuffer but not the texture, which has a new owner by then.
        glBindFramebuffer(GL_FRAMEBUFFER, GLuint(_outer));
        glDeleteFramebuffers(1, &_framebuffer);
        glViewport(_viewport[0], _viewport[1], _viewport[2], _viewport[3]);
        _engine.bindTexture(_oldTexture);
        _engine.useProgram(_oldProgram);
        checkGl();
    }

    GLuint texture = 0;

private:
    GlRecord& _engine = GlRecord::shared();
    // Initialized before the constructor's body binds anything, so these still hold the outer
    // state. They read _engine and must stay declared behind it.
    const GLuint _oldTexture = _engine.textures[0], _oldProgram = _engine.program;
    GLint _viewport[4], _outer = 0;
    GLuint _framebuffer = 0;
};

} // namespace

bool GLAPLTexture::initWithName(GLuint name, int width, int height)
{
    wrap(name, width, height, Name::Borrowed);
    return true;
}

void GLAPLTexture::setTextureName(GLuint name)
{
    // Only the name changes; the size is carried over from the previous one.
    wrap(name, pixelWidth(), pixelHeight(), Name::Borrowed);
}

/// Without its file the engine's own program copies, and smooths nothing.
ShaderProgram* GLAPLTexture::copyProgram()
{
    static ShaderProgram* program = nullptr;
    if (!program) {
        // A failed load leaves the pointer null, so the next copy tries again.
        program = GLPFactory::createGLPPLProgram("zuGLP/GLMAACopy.glp");
        if (!program)
            return ShaderProgram::standard(ShaderProgram::Standard::Quad);
        // Locations take effect only when a program is linked, so this has to come before link.
        program->bindAttribLocation(0, "a_position");
        program->link();
    }
    return program;
}

Ref<GLAPLTexture> GLAPLTexture::copy(float width, float height) const
{
    if (width == -1)
        width = pixelWidth();
    if (height == -1)
        height = pixelHeight();

    GlRecord& engine = GlRecord::shared();
    CopyTarget target{int(width), int(height)};
    // CopyTarget has left its own empty texture bound; the source has to take its place before the
    // draw.
    engine.bindTexture(glName());
    // Replaces the target's pixels instead of mixing with them, so alpha arrives as it was.
    engine.setBlend({GL_ONE, GL_ZERO});
    ShaderProgram* program = copyProgram();
    program->use();
    glUniform2f(program->uniform("u_blurSize"), 0.5f / width, 0.5f / height);
    const pelio2d::Mat4 identity;
    glUniformMatrix4fv(program->builtIn().projection, 1, GL_FALSE, reinterpret_cast<const GLfloat*>(&identity));
    checkGl();

    // Clip space, and where that lies in the picture for the engine's own program.
    static constexpr GLfloat corners[] = {-1, -1, 0, 0, -1, 1, 0, 1, 1, -1, 1, 0, 1, 1, 1, 1};
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    engine.bindVertexArray(0);
    // Bits 0 and 2: position and texture coordinates come from arrays. Attribute 1 stays off and
    // takes the constant white set below for every vertex.
    engine.enableAttributes(1 | 4);
    // Each corner is four floats, hence the stride of 16 bytes; the texture coordinates start two
    // floats in.
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 16, corners);
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, 16, corners + 2);
    glVertexAttrib4f(1, 1, 1, 1, 1);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
    checkGl();

    auto made = Ref<GLAPLTexture>::adopt(new GLAPLTexture);
    // Takes the source's size, not the requested one: a 200 x 100 picture copied at 100 x 50 holds
    // 100 x 50 pixels and still reports 200 x 100.
    made->wrap(target.texture, pixelWidth(), pixelHeight(), Name::Owned);
    return made;
}

} // namespace DUD
