/*
 * Owns one GL texture from creation to deletion. The constructor makes the name, binds it on unit
 * 0 and uploads; bind and the destructor go through the shared GLState so that its record of the
 * units stays true.
 */
#include "animation/gl/Texture.h"

#include "animation/Exception.h"
#include "animation/gl/GLState.h"
#include "animation/gl/GlError.h"

#include <GLES2/gl2.h>

namespace DUD {

Texture::Texture(float width, float height, const unsigned char* pixels) : _width(width), _height(height)
{
    checkGl("Texture");
    GLuint name;
    glGenTextures(1, &name);
    _name = int32_t(name);
    checkGl("Texture");

    bind(0);
    // GL ES 2 samples sizes that are no power of two only with clamping and without mipmaps. The
    // default minifying filter would want mipmaps, which are not made here.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    checkGl("Texture");

    // Rows of 4-byte pixels always fill whole groups of 4, so no padding is expected: 3 pixels are
    // 12 bytes.
    if (pixels)
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, int(width), int(height), 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
    checkGl("Texture");
}

Texture::~Texture()
{
    if (_name == -1 || !isInContext())
        return;
    auto name = GLuint(_name);
    glDeleteTextures(1, &name);
    // GL may give the same number to the next texture; a cache that still held it would skip the
    // bind.
    GL::get()->textureDeleted(name);
}

void Texture::bind(unsigned unit) const
{
    if (_name == -1)
        throw Exception(Exception::Missing);
    GL::get()->bindTexture(_name, int(unit));
}

} // namespace DUD
