/*
 * Marks a rectangle in the stencil buffer by drawing it with colour and depth writes off, then
 * lets later draws pass only where the mark is. The saved state is static, so `enable` and
 * `disable` act on one clip for the whole process and need the GL context to be current.
 */
#include "pages/StencilScissor.h"

#include "platform/engine/render/GlRecord.h"
#include "platform/package/Log.h"

using pelio2d::GlRecord;
using pelio2d::Texture;

Texture* StencilScissor::dotTexture()
{
    static Texture* const dot = [] {
        auto* made = new Texture;
        static constexpr unsigned char white[] = {0xFF, 0xFF, 0xFF, 0xFF};
        made->initWithData(white, pelio2d::PixelFormat::Rgba8888, 1, 1, {1, 1});
        return made;
    }();
    return dot;
}

StencilScissor::State StencilScissor::currentState()
{
    const auto ask = [](GLenum what) {
        GLint value = 0;
        glGetIntegerv(what, &value);
        return value;
    };
    return {glIsEnabled(GL_STENCIL_TEST),
            ask(GL_STENCIL_WRITEMASK),
            ask(GL_STENCIL_FUNC),
            ask(GL_STENCIL_REF),
            ask(GL_STENCIL_VALUE_MASK),
            ask(GL_STENCIL_FAIL),
            ask(GL_STENCIL_PASS_DEPTH_FAIL),
            ask(GL_STENCIL_PASS_DEPTH_PASS)};
}

void StencilScissor::enable(float x, float y, float width, float height)
{
    // On a repeated `enable`, GL already holds the clip's own settings, which must not replace the
    // saved ones.
    if (!enabled)
        state = currentState();
    enabled = true;

    GLboolean depthMask;
    glGetBooleanv(GL_DEPTH_WRITEMASK, &depthMask);
    glEnable(GL_STENCIL_TEST);
    if (const GLenum error = glGetError())
        pelio2d::logError("OpenGL error 0x%04X in %s %s %d\n", error, __FILE__, "enable", __LINE__);

    // Comes before the clear, because `glClear` obeys the stencil write mask.
    glStencilMask(0xFF);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    glDepthMask(GL_FALSE);
    glClearStencil(0);
    glClear(GL_STENCIL_BUFFER_BIT);
    glStencilFunc(GL_EQUAL, 0, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);

    // Lies in client memory, which needs vertex array 0 and must stay valid until the draw call.
    const GLfloat corners[] = {x, y, x + width, y, x, y + height, x + width, y + height};
    GlRecord& record = GlRecord::shared();
    record.bindVertexArray(0);
    record.enableAttributes(1);
    record.bindTexture(dotTexture()->glName());
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glVertexAttrib4f(1, 1, 1, 1, 1);
    glVertexAttrib2f(2, 0, 0);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);

    glStencilMask(0);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(depthMask);
    // The test is reference < stored value: 0 < 1 passes inside the rectangle, 0 < 0 fails
    // outside.
    glStencilFunc(GL_LESS, 0, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

void StencilScissor::disable()
{
    if (!enabled)
        return;
    enabled = false;
    (state.test ? glEnable : glDisable)(GL_STENCIL_TEST);
    glStencilMask(GLuint(state.writeMask));
    glStencilFunc(GLenum(state.function), state.reference, GLuint(state.valueMask));
    glStencilOp(GLenum(state.fail), GLenum(state.depthFail), GLenum(state.depthPass));
}
