/*
 * Draws with vertices straight from client memory: drawOutlineNow builds four corners and their
 * colours on the stack, and useVertexColours sets the program, blending and attributes that they
 * need.
 */
#include "platform/engine/render/Outline.h"

#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/ProgramState.h"

namespace pelio2d {

void drawOutlineNow(const Rect& rect, const FloatColour& colour, const Mat4& transform, float pixelsWide)
{
    const Vec2 corners[] = {rect.bottomLeft(), rect.bottomRight(), rect.topRight(), rect.topLeft()};
    // The blending expects premultiplied colours: red 1 at alpha 0.5 goes out as 0.5.
    const FloatColour shown(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
    const FloatColour colours[] = {shown, shown, shown, shown};
    useVertexColours(transform);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, corners);
    glVertexAttribPointer(1, 4, GL_FLOAT, GL_FALSE, 0, colours);
    glLineWidth(pixelsWide);
    glDrawArrays(GL_LINE_LOOP, 0, 4);
}

void useVertexColours(const Mat4& transform)
{
    ProgramState::standard(ShaderProgram::Standard::Coloured)->apply(transform);
    GlRecord& record = GlRecord::shared();
    record.bindVertexArray(0);
    record.enableAttributes(0b11);
    record.setBlend(BlendFactors::premultiplied);
    // With no buffer bound, GL takes the attribute pointers as client addresses and not as offsets
    // into a buffer.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
}

} // namespace pelio2d
