/*
 * Prepares the bound framebuffer for drawing, clears it and reads it back, and lets a caller draw
 * elsewhere for a while. A Guard made beforehand asks GL for the framebuffer, viewport, clip,
 * tests, masks and stencil settings, and its destructor writes them back. GLES2 has no projection
 * of its own, so the current one is kept in a variable that begin sets and the Guard saves too.
 */
#include "platform/engine/render/DrawTarget.h"

#include <algorithm>
#include <vector>

namespace pelio2d {

namespace {

// Guard saves the tests by their place in this array, so its _tests must have the same length.
constexpr std::array<GLenum, 3> tests{GL_SCISSOR_TEST, GL_STENCIL_TEST, GL_DEPTH_TEST};

Mat4 projectionInForce;

GLint integer(GLenum name)
{
    GLint value = 0;
    glGetIntegerv(name, &value);
    return value;
}

} // namespace

void DrawTarget::begin(const Rect& viewport, const Mat4& projection)
{
    for (GLenum test : tests)
        glDisable(test);
    // Edges are rounded, not sizes, or a column at the border could stay empty.
    const auto left = std::lround(viewport.getMinX()), bottom = std::lround(viewport.getMinY());
    // Edges at 10.4 and 30.6 give a left of 10 and a width of 21, so a neighbour that begins at
    // 30.6 starts at 31 without a gap. A width rounded from 20.2 to 20 would leave column 30
    // empty.
    glViewport(left, bottom, std::lround(viewport.getMaxX()) - left, std::lround(viewport.getMaxY()) - bottom);
    projectionInForce = projection;
}

void DrawTarget::clear(const FloatColour* colour)
{
    // The masks hold back glClear as well as drawing, so they are opened first. The scissor test
    // limits it too; begin switches that off.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    glStencilMask(~0u);
    if (colour)
        glClearColor(colour->r, colour->g, colour->b, colour->a);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (colour ? GL_COLOR_BUFFER_BIT : 0));
}

const Mat4& DrawTarget::projection()
{
    return projectionInForce;
}

Image DrawTarget::picture(int width, int height, bool premultiplied)
{
    const size_t row = size_t(width) * 4;
    std::vector<unsigned char> pixels(row * size_t(height));
    // Four bytes a pixel make each row a multiple of GL's default pack alignment, so no padding
    // comes between rows. Of three rows, the loop below swaps the first and the last and leaves
    // the middle one.
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // GL's rows go from the bottom to the top.
    for (unsigned char *top = pixels.data(), *end = top + pixels.size(); size_t(end - top) > row;
         top += row, end -= row)
        std::swap_ranges(top, top + row, end - row);
    return Image(std::move(pixels), width, height, premultiplied);
}

// The stencil values stand in the order of Stencil's fields. GL keeps them apart for front and
// back faces, so both sets are read.
DrawTarget::Guard::Guard()
    : _framebuffer(integer(GL_FRAMEBUFFER_BINDING)), _front{integer(GL_STENCIL_FUNC),
                                                            integer(GL_STENCIL_REF),
                                                            integer(GL_STENCIL_VALUE_MASK),
                                                            integer(GL_STENCIL_FAIL),
                                                            integer(GL_STENCIL_PASS_DEPTH_FAIL),
                                                            integer(GL_STENCIL_PASS_DEPTH_PASS),
                                                            integer(GL_STENCIL_WRITEMASK)},
      _back{integer(GL_STENCIL_BACK_FUNC),
            integer(GL_STENCIL_BACK_REF),
            integer(GL_STENCIL_BACK_VALUE_MASK),
            integer(GL_STENCIL_BACK_FAIL),
            integer(GL_STENCIL_BACK_PASS_DEPTH_FAIL),
            integer(GL_STENCIL_BACK_PASS_DEPTH_PASS),
            integer(GL_STENCIL_BACK_WRITEMASK)},
      _projection(projectionInForce)
{
    glGetIntegerv(GL_VIEWPORT, _viewport.data());
    glGetIntegerv(GL_SCISSOR_BOX, _scissor.data());
    for (size_t i = 0; i < tests.size(); ++i)
        _tests[i] = glIsEnabled(tests[i]);
    glGetBooleanv(GL_COLOR_WRITEMASK, _colourMask.data());
    glGetBooleanv(GL_DEPTH_WRITEMASK, &_depthMask);
}

DrawTarget::Guard::~Guard()
{
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glViewport(_viewport[0], _viewport[1], _viewport[2], _viewport[3]);
    glScissor(_scissor[0], _scissor[1], _scissor[2], _scissor[3]);
    for (size_t i = 0; i < tests.size(); ++i)
        (_tests[i] ? glEnable : glDisable)(tests[i]);
    glColorMask(_colourMask[0], _colourMask[1], _colourMask[2], _colourMask[3]);
    glDepthMask(_depthMask);
    auto putBack = [](GLenum face, const Stencil& stencil) {
        glStencilFuncSeparate(face, stencil.function, stencil.reference, stencil.valueMask);
        glStencilOpSeparate(face, stencil.fail, stencil.depthFail, stencil.depthPass);
        glStencilMaskSeparate(face, stencil.writeMask);
    };
    putBack(GL_FRONT, _front);
    putBack(GL_BACK, _back);
    projectionInForce = _projection;
}

} // namespace pelio2d
