/*
 * Lets the book draw into a texture of fixed size and copies that to the window. The constructor
 * leaves its framebuffer bound, so drawing lands in the texture until `present` shows it as one
 * rectangle and binds the framebuffer again. All of it needs a current GL context.
 */
#include "desktop/ScaledFrame.h"

#include "platform/engine/render/GlRecord.h"

#include <GLES2/gl2ext.h>
#include <algorithm>
#include <cmath>

namespace desktop {

using namespace pelio2d;

namespace {

// The corners run from 0 to 1 and serve twice: as texture coordinates, and stretched to -1 to 1 as
// positions that fill the viewport.
constexpr auto vertexText = "attribute vec2 corner; varying vec2 place;\n"
                            "void main() { place = corner; gl_Position = vec4(corner * 2.0 - 1.0, 0.0, 1.0); }";
constexpr auto fragmentText = "precision highp float; uniform sampler2D frame; varying vec2 place;\n"
                              "void main() { gl_FragColor = vec4(texture2D(frame, place).rgb, 1.0); }";

GLuint makeProgram()
{
    const GLuint program = glCreateProgram();
    for (const auto& [kind, text] : {std::pair(GL_VERTEX_SHADER, vertexText), {GL_FRAGMENT_SHADER, fragmentText}}) {
        const GLuint shader = glCreateShader(kind);
        glShaderSource(shader, 1, &text, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    // Takes effect only at linking, so it must come before. `present` feeds the corners to
    // attribute 0.
    glBindAttribLocation(program, 0, "corner");
    glLinkProgram(program);
    return program;
}

} // namespace

ScaledFrame::ScaledFrame(const Size& size) : _size(size), _program(makeProgram())
{
    _texture = GlRecord::shared().makeTexture();
    GlRecord::shared().bindTexture(_texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, size.width, size.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    // The default filter wants mipmaps, which this texture lacks. Clamping is needed as well,
    // since OpenGL ES 2 cannot otherwise sample sizes that are no powers of two.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    GlRecord::shared().bindTexture(0);

    GLuint depthAndStencil = 0;
    glGenRenderbuffers(1, &depthAndStencil);
    glBindRenderbuffer(GL_RENDERBUFFER, depthAndStencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8_OES, size.width, size.height);

    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture, 0);
    // One renderbuffer holds both depth and stencil, so it is attached at both points.
    for (GLenum attachment : {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT})
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, depthAndStencil);
}

Rect ScaledFrame::placeIn(const Size& window, const Size& frame)
{
    constexpr float nearlyFull = 1.05f;
    Size size = fitInto(window, frame);
    // A frame of 1366x768 would grow to 1400x787 in a window of 1400x800. That is below 1.05 times
    // its width, so it stays 1366x768, with its origin at 17, 16.
    if (size.width >= frame.width && size.width < frame.width * nearlyFull)
        size = frame;
    return {{std::floor((window.width - size.width) / 2), std::floor((window.height - size.height) / 2)}, size};
}

Size ScaledFrame::fitInto(const Size& window, const Size& shape)
{
    // The smaller ratio keeps both sides inside the window. `shape` must have no side of zero.
    const float scale = std::min(window.width / shape.width, window.height / shape.height);
    return {std::round(shape.width * scale), std::round(shape.height * scale)};
}

void ScaledFrame::present(const Size& window) const
{
    GLint viewport[4];
    glGetIntegerv(GL_VIEWPORT, viewport);
    GlRecord& record = GlRecord::shared();
    record.forget();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    // Either test could hold back parts of the bars or the picture. Both are still off when this
    // method returns.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);

    static constexpr GLfloat corners[] = {0, 0, 1, 0, 0, 1, 1, 1};
    const Rect place = placeIn(window, _size);
    glViewport(place.origin.x, place.origin.y, place.size.width, place.size.height);
    record.useProgram(_program);
    record.bindTexture(_texture);
    record.enableAttributes(1);
    // With a buffer bound, GL would take the pointer to `corners` for an offset into it.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);

    // The texture must not stay bound for reading while the book draws into it again.
    record.bindTexture(0);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
}

} // namespace desktop
