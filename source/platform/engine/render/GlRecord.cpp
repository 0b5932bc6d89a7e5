#include "platform/engine/render/GlRecord.h"

#include <EGL/egl.h>
#include <GLES2/gl2ext.h>
#include <algorithm>
#include <cstring>

namespace pelio2d {

namespace {

PFNGLBINDVERTEXARRAYOESPROC findBindVertexArray()
{
    auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    if (!extensions || !std::strstr(extensions, "GL_OES_vertex_array_object"))
        return nullptr;
    return reinterpret_cast<PFNGLBINDVERTEXARRAYOESPROC>(eglGetProcAddress("glBindVertexArrayOES"));
}

/// How many of them there are, up to the 16 that the record knows. Every device has 8.
int most(GLenum what)
{
    GLint count = 8;
    glGetIntegerv(what, &count);
    return std::min<int>(count, 16);
}

} // namespace

GlRecord& GlRecord::shared()
{
    static GlRecord record;
    return record;
}

void GlRecord::useProgram(GLuint name)
{
    if (program == name)
        return;
    program = name;
    glUseProgram(name);
}

void GlRecord::setBlend(const BlendFactors& factors)
{
    if (blend == factors)
        return;

    static constexpr BlendFactors off{GL_ONE, GL_ZERO};
    if (factors == off) {
        glDisable(GL_BLEND);
    } else {
        if (blend == off)
            glEnable(GL_BLEND);
        glBlendFunc(factors.source, factors.destination);
    }
    blend = factors;
}

void GlRecord::enableAttributes(uint32_t mask)
{
    for (uint32_t changed = mask ^ attributes, index = 0; changed; changed >>= 1, ++index) {
        if (!(changed & 1))
            continue;
        if (mask >> index & 1)
            glEnableVertexAttribArray(index);
        else
            glDisableVertexAttribArray(index);
    }
    attributes = mask;
}

void GlRecord::bindTexture(GLuint name, int unit)
{
    // Also when the texture is bound already: callers go on to change it, and GL changes that of the active unit.
    if (activeUnit != GLenum(GL_TEXTURE0 + unit)) {
        activeUnit = GL_TEXTURE0 + unit;
        glActiveTexture(activeUnit);
    }
    if (textures[unit] == name)
        return;
    textures[unit] = name;
    glBindTexture(GL_TEXTURE_2D, name);
}

GLuint GlRecord::makeTexture()
{
    GLuint name = 0;
    glGenTextures(1, &name);
    std::replace(textures.begin(), textures.end(), name, 0u);
    return name;
}

void GlRecord::bindVertexArray(GLuint name)
{
    static const auto bind = findBindVertexArray();
    if (vertexArray == name || !bind)
        return;
    vertexArray = name;
    bind(name);
    readAttributes();
}

// Each vertex array has enabled arrays of its own, and others than this record change them.
void GlRecord::readAttributes()
{
    static const int count = most(GL_MAX_VERTEX_ATTRIBS);

    attributes = 0;
    for (int index = 0; index < count; ++index) {
        GLint enabled = 0;
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
        attributes |= uint32_t(enabled != 0) << index;
    }
}

void GlRecord::forget()
{
    // Values that no GL object has, so that every call below reaches GL.
    vertexArray = program = ~0u;
    activeUnit = 0;
    textures.fill(~0u);
    blend = {GL_ONE, GL_ONE};

    bindVertexArray(0);
    vertexArray = 0;
    readAttributes();
    enableAttributes(0);
    useProgram(0);
    static const int units = most(GL_MAX_COMBINED_TEXTURE_IMAGE_UNITS);
    for (int unit = units - 1; unit >= 0; --unit)
        bindTexture(0, unit);
    textures.fill(0);
    setBlend({GL_ONE, GL_ZERO});
}

} // namespace pelio2d
