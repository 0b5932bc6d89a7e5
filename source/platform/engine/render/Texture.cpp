/*
 * Fills GL textures and remembers where the pixels came from, so that they can be restored after a
 * lost context. The init methods all pass through upload and set _source on success: makeGl then
 * uploads _bytes, reads the file again, or makes an empty picture. A wrapped name is not made here
 * and is left alone by dropGl. Binding goes through GlRecord, which must agree with GL about what
 * is bound.
 */
#include "platform/engine/render/Texture.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/Premultiplied.h"
#include "platform/package/Log.h"

#include <algorithm>

namespace pelio2d {

namespace {

size_t pixelSize(GLenum glFormat)
{
    return glFormat == GL_RGBA ? 4 : glFormat == GL_RGB ? 3 : 2;
}

int largestSide()
{
    // Without a context it stays: what is made before the first one is measured when it gets its name.
    GLint side = 1 << 16;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
    return side;
}

} // namespace

Texture::~Texture()
{
    forgetName();
}

bool Texture::initWithData(const void* bytes, PixelFormat format, int width, int height, const Size& contentSize)
{
    bool colours = format == PixelFormat::Rgb888 || format == PixelFormat::Rgba8888;
    if (!bytes || !colours || !upload(format == PixelFormat::Rgb888 ? GL_RGB : GL_RGBA, width, height, bytes)) {
        logError("No texture can be made of %d x %d pixels", width, height);
        return false;
    }
    auto* first = static_cast<const unsigned char*>(bytes);
    _bytes.assign(first, first + size_t(width) * height * bytesPerPixel(format));
    _source = Source::Bytes;
    _contentSize = contentSize;
    _premultiplied = false;
    return true;
}

bool Texture::initWithImage(const Image& image)
{
    if (!take(image)) {
        logError("No texture can be made of a picture of %d x %d pixels", image.width(), image.height());
        return false;
    }
    // take leaves _bytes empty when it could upload the image's own pixels. A copy is needed then,
    // since there is no file to read them from again.
    if (_bytes.empty())
        _bytes = image.rgba();
    return true;
}

bool Texture::initWithFile(const Image& image, const std::string& fullPath)
{
    if (!take(image)) {
        logError("The picture %s is too large for this device: %d x %d pixels", fullPath.c_str(), image.width(),
                 image.height());
        return false;
    }
    _source = Source::File;
    _file = fullPath;
    // The swap gives the memory back, which clear would not do.
    std::vector<unsigned char>().swap(_bytes);
    return true;
}

bool Texture::take(const Image& image)
{
    // A copy of a large picture takes milliseconds.
    const bool ready = image.format() == PixelFormat::Rgba8888 && image.isPremultiplied();
    std::vector<unsigned char> pixels = ready ? std::vector<unsigned char>() : premultiplied(image);
    if (!upload(GL_RGBA, image.width(), image.height(), ready ? image.pixels() : pixels.data()))
        return false;
    _bytes = std::move(pixels);
    _source = Source::Bytes;
    // 200 pixels at a content scale of 2 give a content width of 100.
    _contentSize = Size(image.width(), image.height()) / Director::shared().contentScale();
    _premultiplied = true;
    return true;
}

bool Texture::initEmpty(GLenum glFormat, int width, int height)
{
    if (!upload(glFormat, width, height, nullptr))
        return false;
    _source = Source::Empty;
    _contentSize = Size(width, height);
    _premultiplied = true;
    return true;
}

bool Texture::initBlank(GLenum glFormat, int width, int height)
{
    // The zeros go to GL and stay in _bytes, which replace keeps in step with the texture.
    std::vector<unsigned char> pixels(size_t(width) * height * pixelSize(glFormat));
    if (!upload(glFormat, width, height, pixels.data()))
        return false;
    _bytes = std::move(pixels);
    _source = Source::Bytes;
    _contentSize = Size(width, height);
    _premultiplied = true;
    return true;
}

// The area must lie inside the texture, and _bytes must hold the whole picture, as after
// initBlank.
void Texture::replace(int x, int y, int width, int height, const unsigned char* bytes)
{
    GlRecord::shared().bindTexture(_name);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, _glFormat, GL_UNSIGNED_BYTE, bytes);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);

    size_t size = pixelSize(_glFormat), row = width * size;
    // In a texture 100 wide with 2 bytes a pixel, x = 10 and y = 3 put the first row at byte (3 *
    // 100 + 10) * 2 = 620.
    for (int line = 0; line < height; ++line)
        std::copy_n(bytes + line * row, row, &_bytes[(size_t(y + line) * _width + x) * size]);
}

void Texture::wrap(GLuint name, int width, int height, Name owner)
{
    // The same name given again must not be deleted; only its size or owner may have changed.
    if (name != _name)
        forgetName();
    joinContext();
    _name = name;
    _owner = owner;
    _source = Source::Foreign;
    _width = width;
    _height = height;
    _contentSize = Size(width, height);
    _premultiplied = true;
    std::vector<unsigned char>().swap(_bytes);
}

void Texture::setParameters(GLenum min, GLenum mag, GLenum wrapS, GLenum wrapT)
{
    _min = min;
    _mag = mag;
    _wrapS = wrapS;
    _wrapT = wrapT;
    if (_name) {
        GlRecord::shared().bindTexture(_name);
        applyParameters();
    }
}

void Texture::setSmooth(bool smooth)
{
    GLenum filter = smooth ? GL_LINEAR : GL_NEAREST;
    setParameters(filter, filter, _wrapS, _wrapT);
}

bool Texture::upload(GLenum glFormat, int width, int height, const void* bytes)
{
    // Checked before anything changes, so a refused size leaves the name and the picture as they
    // were.
    if (width <= 0 || height <= 0 || width > largestSide() || height > largestSide())
        return false;
    // A foreign texture must not be written over, so a new name is made below.
    if (_source == Source::Foreign)
        forgetName();

    GlRecord& record = GlRecord::shared();
    if (!_name) {
        _name = record.makeTexture();
        joinContext();
    }
    record.bindTexture(_name);
    // A new name has GL's own defaults, whose minifying filter wants mipmaps that are not made
    // here.
    applyParameters();
    // Rows are tightly packed: 5 pixels of 3 bytes take 15, where GL's default alignment of 4
    // would step 16.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, glFormat, width, height, 0, glFormat, GL_UNSIGNED_BYTE, bytes);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    _glFormat = glFormat;
    _width = width;
    _height = height;
    return true;
}

void Texture::applyParameters()
{
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, _min);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, _mag);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, _wrapS);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, _wrapT);
}

void Texture::forgetName()
{
    // A borrowed name is only forgotten. So is one from outside the context, where its number
    // could belong to another texture.
    if (_name && isInContext() && _owner == Name::Owned) {
        // GL takes a deleted texture off every unit.
        for (GLuint& bound : GlRecord::shared().textures)
            if (bound == _name)
                bound = 0;
        glDeleteTextures(1, &_name);
    }
    _name = 0;
    _owner = Name::Owned;
}

void Texture::dropGl()
{
    // A foreign picture has no source here to be restored from. With its name kept, makeGl returns
    // at once.
    if (_source != Source::Foreign)
        forgetName();
}

void Texture::makeGl()
{
    if (_name)
        return;
    if (_source == Source::File) {
        Image image;
        // A file that has gone leaves an empty picture of its size.
        if (!image.load(_file) || !initWithFile(image, _file))
            upload(_glFormat, _width, _height, nullptr);
    } else if (_source != Source::None) {
        // Size and format outlive forgetName, so the texture returns as large as it was. Without
        // kept bytes GL gets null and only reserves the storage.
        upload(_glFormat, _width, _height, _source == Source::Bytes ? _bytes.data() : nullptr);
    }
}

} // namespace pelio2d
