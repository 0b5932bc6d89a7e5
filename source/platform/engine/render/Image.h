#pragma once

#include <string>
#include <vector>

namespace pelio2d {

enum class PixelFormat { Grey8, GreyAlpha88, Rgb888, Rgba8888 };

/// Bytes that one pixel takes.
int bytesPerPixel(PixelFormat format);

/// Pixels in memory, rows from top to bottom without gaps. Its maker owns it, on any thread.
class Image {
public:
    Image() = default;
    /// Takes over pixels of 4 bytes each.
    Image(std::vector<unsigned char> pixels, int width, int height, bool premultiplied);

    /// PNG, JPEG or WebP, told apart by their content: cached pictures have endings of their own. Through the
    /// search paths. False, with one log line, for a missing or damaged picture.
    bool load(const std::string& path);
    /// 4 bytes a pixel.
    bool setPixels(const void* bytes, int width, int height, bool premultiplied);

    /// Loaded pixels are straight, and may be changed in place.
    unsigned char* pixels() { return _pixels.data(); }
    const unsigned char* pixels() const { return _pixels.data(); }
    int width() const { return _width; }
    int height() const { return _height; }
    PixelFormat format() const { return _format; }
    bool hasAlpha() const { return _format == PixelFormat::GreyAlpha88 || _format == PixelFormat::Rgba8888; }
    bool isPremultiplied() const { return _premultiplied; }
    /// A copy with 4 bytes a pixel, whatever the format is.
    std::vector<unsigned char> rgba() const;

    /// The ending chooses between PNG and JPEG. Files hold straight colours.
    bool save(const std::string& path, bool toRgb = false) const;

private:
    std::vector<unsigned char> _pixels;
    int _width = 0, _height = 0;
    PixelFormat _format = PixelFormat::Rgba8888;
    bool _premultiplied = false;
};

} // namespace pelio2d
