/*
 * Makes texture handles and keeps triangles ready for drawing from GL buffers. A geometry copies
 * its vertices and indices, so the caller's arrays may go, and fills its buffers only at the first
 * bindBuffers. A zero in buffers[0] means there are none: dropGl leaves it so, and the next
 * bindBuffers uploads the kept copies again.
 */
#include "pages/RenderOperation.h"

using Folio::Core::Vertex;

RML::TextureRef* RML::TextureRef::fromPelio(pelio2d::Ref<pelio2d::Texture> texture)
{
    auto* made = new TextureRef;
    made->engineTexture = std::move(texture);
    return made;
}

RML::TextureRef* RML::TextureRef::fromRaw(GLuint name, GLenum target)
{
    auto* made = new TextureRef;
    made->glName = name;
    made->target = target;
    return made;
}

RML::Geometry::Geometry(const Vertex* vertices, int vertexCount, const unsigned short* indices, int indexCount,
                        TextureRef* texture)
    : vertices(vertices, vertices + vertexCount), indices(indices, indices + indexCount), texture(texture)
{
}

RML::Geometry::~Geometry()
{
    Geometry::dropGl();
}

void RML::Geometry::bindBuffers()
{
    const bool isNew = !buffers[0];
    if (isNew) {
        joinContext();
        glGenBuffers(2, buffers);
    }
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    if (isNew) {
        glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STATIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * sizeof(uint16_t)), indices.data(),
                     GL_STATIC_DRAW);
    }
}

void RML::Geometry::dropGl()
{
    // Buffer names mean something only in the context that made them, so they are deleted only
    // there but forgotten in either case.
    if (buffers[0] && isInContext())
        glDeleteBuffers(2, buffers);
    buffers[0] = buffers[1] = 0;
}
