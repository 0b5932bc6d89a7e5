#pragma once

#include <GLES2/gl2.h>

/// The arguments of one `glVertexAttribPointer`.
///
/// Offered to other books; the sample book doesn't use it.
class GLPAtrribute {
public:
    GLPAtrribute() = default;
    GLPAtrribute(GLuint index, GLint size, GLenum type, GLboolean normalized, GLsizei stride, const void* pointer)
        : _index(index), _size(size), _type(type), _normalized(normalized), _stride(stride), _pointer(pointer)
    {
    }

    GLuint getIndex() const { return _index; }
    void use() const { glVertexAttribPointer(_index, _size, _type, _normalized, _stride, _pointer); }

private:
    GLuint _index = 0;
    GLint _size = 4;
    GLenum _type = GL_FLOAT;
    GLboolean _normalized = GL_FALSE;
    GLsizei _stride = 0;
    const void* _pointer = nullptr;
};
