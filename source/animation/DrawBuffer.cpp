/*
 * Packs polygons into one vertex array, where each vertex names its matrix by index, and draws
 * through the callback when either array runs short. The callback has to call reset, because both
 * pushes go on writing straight after it and rely on the room it makes.
 */
#include "animation/DrawBuffer.h"

#include "animation/Exception.h"

#include <GLES2/gl2.h>

namespace DUD {

DrawBuffer::DrawBuffer(std::function<void()> render, uint32_t vertexCapacity, uint32_t matrixBufferSize)
    : _vertices(new Vertex_[vertexCapacity]), _matrices(matrixBufferSize), _vertexCapacity(vertexCapacity),
      _render(std::move(render))
{
}

void DrawBuffer::pushVertexData(const sVec2* points, const RGBA& colour, uint32_t count, uint16_t depth)
{
    if (count >= _vertexCapacity - 2)
        throw Exception(Exception::BadFrame);
    if (_vertexCount + count + 2 >= _vertexCapacity)
        render();
    // Comes after the draw above and before the index below, which would wrap from 0 to 65535
    // without a matrix.
    if (!_matrixCount)
        pushMatrix(mat4());

    auto matrix = uint16_t(_matrixCount - 1);
    uint16_t ownDepth = depth == nextDepth ? _depth-- : depth;
    if (!count)
        return;

    // A strip that ends in C, followed by D E F, goes on as C C D D E F; each joining triangle
    // repeats a vertex.
    Vertex_* to = &_vertices[_vertexCount];
    auto put = [&](const sVec2& point) {
        *to++ = {point.x, point.y, ownDepth, matrix, colour.r, colour.g, colour.b, colour.a};
    };
    // Two more vertices lead over to the new polygon through triangles without area.
    if (_vertexCount) {
        *to = to[-1];
        ++to;
        put(points[0]);
    }
    for (uint32_t i = 0; i < count; ++i)
        put(points[i]);
    _vertexCount = uint32_t(to - _vertices.get());
}

void DrawBuffer::pushMatrix(const mat4& matrix)
{
    // One slot stays unused: of 16, the draw comes when 15 are taken.
    if (_matrixCount + 1 >= _matrices.size())
        render();
    _matrices[_matrixCount++] = matrix;
}

void DrawBuffer::reset()
{
    uint32_t before = _matrixCount;
    _vertexCount = _matrixCount = 0;
    // Copied first, since pushMatrix writes into the array this element lies in.
    if (before)
        pushMatrix(mat4(_matrices[before - 1]));
}

void DrawBuffer::bindVertexData(bool withColour) const
{
    glVertexAttribPointer(0, 4, GL_SHORT, GL_FALSE, sizeof(Vertex_), _vertices.get());
    if (withColour)
        glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex_), &_vertices[0].r);
}

} // namespace DUD
