/*
 * Keeps a uniform's value as raw bytes and uploads it with the GL call that fits its type. The
 * type comes first, since it fixes the element size by which the buffer is measured. At the upload
 * the given program must be current, because the location is looked up there.
 */
#include "animation/shaders/GLPUniform.h"

#include "animation/shaders/GLPShader.h"

#include <cstring>

void GLPUniform::setType(const char* type)
{
    _type = type;
    // Bytes per element, with components of 4: a vec3 takes 3 * 4 = 12, a mat4 16 * 4 = 64.
    // Pointers are compared, not text.
    _elementSize = type == GLPShader::TYPE_FLOAT || type == GLPShader::TYPE_INT ? 4
                   : type == GLPShader::TYPE_VEC2                               ? 8
                   : type == GLPShader::TYPE_VEC3                               ? 12
                   : type == GLPShader::TYPE_VEC4                               ? 16
                   : type == GLPShader::TYPE_MAT4                               ? 64
                                                                                : 0;
}

void GLPUniform::set(const void* data, uint32_t count)
{
    _count = count;
    // Three vec2 take 8 * 3 = 24 bytes. Bytes added here are 0.
    _data.resize(size_t(_elementSize) * count);
    if (data && !_data.empty())
        std::memcpy(_data.data(), data, _data.size());
}

void GLPUniform::use(GLPShader* program, const char* name) const
{
    int location = program->getUniformLocationForName(name);
    if (location == -1)
        return;
    auto count = GLsizei(_count);
    auto* floats = reinterpret_cast<const GLfloat*>(_data.data());
    if (_type == GLPShader::TYPE_INT)
        glUniform1iv(location, count, reinterpret_cast<const GLint*>(_data.data()));
    else if (_type == GLPShader::TYPE_FLOAT)
        glUniform1fv(location, count, floats);
    else if (_type == GLPShader::TYPE_VEC2)
        glUniform2fv(location, count, floats);
    else if (_type == GLPShader::TYPE_VEC3)
        glUniform3fv(location, count, floats);
    else if (_type == GLPShader::TYPE_VEC4)
        glUniform4fv(location, count, floats);
    else if (_type == GLPShader::TYPE_MAT4)
        glUniformMatrix4fv(location, count, GL_FALSE, floats);
}
