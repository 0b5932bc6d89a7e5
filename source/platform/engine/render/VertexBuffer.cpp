/*
 * Makes its GL buffer at the first bind, and after a lost context forgets name and size; the size
 * of 0 tells the owner to upload again.
 */
#include "platform/engine/render/VertexBuffer.h"

#include "platform/engine/render/GlRecord.h"

namespace pelio2d {

void VertexBuffer::bind()
{
    if (!_name) {
        joinContext();
        glGenBuffers(1, &_name);
    }
    // Attribute pointers set from here on would otherwise be stored in the bound vertex array.
    GlRecord::shared().bindVertexArray(0);
    glBindBuffer(GL_ARRAY_BUFFER, _name);
}

void VertexBuffer::allocate(size_t size, const void* bytes, GLenum usage)
{
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(size), bytes, usage);
    _size = size;
}

void VertexBuffer::dropGl()
{
    if (_name && isInContext())
        glDeleteBuffers(1, &_name);
    _name = 0;
    _size = 0;
}

} // namespace pelio2d
