#pragma once

#include "platform/engine/render/GlResource.h"

#include <GLES2/gl2.h>

namespace pelio2d {

/// A GL array buffer whose owner keeps the vertices, and uploads them again when the context was lost.
class VertexBuffer : private GlResource {
public:
    VertexBuffer() = default;
    ~VertexBuffer() override { VertexBuffer::dropGl(); }

    /// Makes the buffer if there is none, and leaves no vertex array object bound.
    void bind();
    static void unbind() { glBindBuffer(GL_ARRAY_BUFFER, 0); }

    /// Bytes. 0 until `allocate`, and again after a lost context.
    size_t size() const { return _size; }
    /// While it is bound. The bytes may be null.
    void allocate(size_t size, const void* bytes, GLenum usage);

    /// A place in the bound buffer, as `glVertexAttribPointer` takes it.
    static const void* at(size_t offset) { return reinterpret_cast<const void*>(offset); }

private:
    void dropGl() override;
    void makeGl() override {}

    GLuint _name = 0;
    size_t _size = 0;
};

} // namespace pelio2d
