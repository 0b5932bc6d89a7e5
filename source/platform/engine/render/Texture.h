#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Object.h"
#include "platform/engine/render/GlResource.h"
#include "platform/engine/render/Image.h"

#include <GLES2/gl2.h>

namespace pelio2d {

/// A GL texture of any size. Smooth and clamped to its edges at first.
class Texture : public Object, private GlResource {
public:
    enum class Name { Owned, Borrowed };

    Texture() = default;

    /// RGBA8888 or RGB888, rows tightly packed; the first row lies at v = 0. Bytes are taken as they are and count
    /// as straight colours.
    bool initWithData(const void* bytes, PixelFormat format, int width, int height, const Size& contentSize);
    /// Premultiplied on the way.
    bool initWithImage(const Image& image);
    /// Shows a foreign texture, which counts as premultiplied. May be called again with a new name. A borrowed name
    /// is never deleted.
    void wrap(GLuint name, int width, int height, Name owner);

    void setParameters(GLenum min, GLenum mag, GLenum wrapS, GLenum wrapT);
    void setSmooth(bool smooth);

    GLuint glName() const { return _name; }
    int pixelWidth() const { return _width; }
    int pixelHeight() const { return _height; }
    const Size& contentSize() const { return _contentSize; }
    bool isPremultiplied() const { return _premultiplied; }

protected:
    ~Texture() override;

private:
    friend class RenderTexture;
    friend class TextureCache;
    friend class GlyphAtlas;

    /// An empty picture that others draw or write into, and that comes back empty after a lost context.
    bool initEmpty(GLenum glFormat, int width, int height);
    /// An empty picture to fill in pieces, which are kept.
    bool initBlank(GLenum glFormat, int width, int height);
    void replace(int x, int y, int width, int height, const unsigned char* bytes);
    /// After a lost context the picture is read from its file again, so it need not stay in memory.
    bool initWithFile(const Image& image, const std::string& fullPath);
    bool take(const Image& image);
    bool upload(GLenum glFormat, int width, int height, const void* bytes);
    void applyParameters();
    void forgetName();
    void dropGl() override;
    void makeGl() override;

    enum class Source { None, Bytes, File, Empty, Foreign };

    GLuint _name = 0;
    int _width = 0, _height = 0;
    Size _contentSize;
    bool _premultiplied = false;
    Source _source = Source::None;
    Name _owner = Name::Owned;
    GLenum _glFormat = GL_RGBA;
    GLenum _min = GL_LINEAR, _mag = GL_LINEAR, _wrapS = GL_CLAMP_TO_EDGE, _wrapT = GL_CLAMP_TO_EDGE;
    std::vector<unsigned char> _bytes;
    std::string _file;
};

} // namespace pelio2d
