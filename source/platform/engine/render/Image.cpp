/*
 * Reads PNG, JPEG and WebP files into tightly packed pixels, and writes pixels out as PNG or JPEG.
 * Loading first inspects the raw bytes to choose a decoder, learn the claimed size and spot
 * greyness or a missing end; only then does SDL_image decode. The result is brought to RGB or
 * RGBA, stripped of row padding and, for grey pictures, reduced to one or two channels. Saving
 * goes the other way: it expands to RGBA, undoes premultiplication and drops alpha where it is not
 * wanted.
 */
#include "platform/engine/render/Image.h"

#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <SDL_image.h>
#include <algorithm>
#include <cstring>
#include <memory>
#include <mutex>
#include <numeric>

namespace pelio2d {

namespace {

using Bytes = std::vector<unsigned char>;
using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

/// What the decoder doesn't tell.
struct Content {
    // Null when the bytes match none of the known formats, which load reports as an error.
    SDL_Surface* (*decode)(SDL_RWops*) = nullptr;
    bool grey = false;
    bool cutShort = false;
    /// As the header claims, known before any memory is spent.
    uint64_t pixelCount = 0;
};

/// A file of a few kilobytes can claim gigabytes of pixels.
constexpr uint64_t mostPixels = 8192 * 8192;

// The caller makes sure that the bytes are there. 00 00 01 2c gives 1 * 256 + 44 = 300.
uint64_t bigEndian(const Bytes& bytes, size_t at, size_t length)
{
    return std::accumulate(&bytes[at], &bytes[at] + length, uint64_t(),
                           [](uint64_t sum, int byte) { return sum << 8 | byte; });
}

// Needs 30 bytes, which contentOf checks. Byte 15 is the last letter of the first chunk's name and
// tells which header follows.
uint64_t webpPixelCount(const Bytes& bytes)
{
    // Takes a little-endian number out of three bytes: it skips the lowest shift bits and keeps
    // the next count bits.
    const auto bits = [&](size_t at, int shift, int count) {
        return (uint64_t(bytes[at] | bytes[at + 1] << 8 | bytes[at + 2] << 16) >> shift) & ((1 << count) - 1);
    };
    switch (bytes[15]) {
    case 'X':
        // The sizes are stored less one: 63 00 00 means 99, so a width of 100.
        return (bits(24, 0, 24) + 1) * (bits(27, 0, 24) + 1);
    case 'L':
        return (bits(21, 0, 14) + 1) * (bits(22, 6, 14) + 1);
    default:
        // This header stores the sizes themselves. The height begins at byte 28, but is read from
        // 27 and shifted by 8, since three bytes from 28 would reach past byte 29.
        return bits(26, 0, 14) * bits(27, 8, 14);
    }
}

Content jpegContent(const Bytes& bytes)
{
    Content content{IMG_LoadJPG_RW};
    size_t at = 2;
    // Walks from segment to segment. The bound covers the marker and the two length bytes that are
    // read below.
    while (at + 4 <= bytes.size() && bytes[at] == 0xff) {
        int marker = bytes[at + 1];
        // The markers c0 to cf begin a frame header, except c4, c8 and cc, which mean other
        // things.
        bool frame = marker >= 0xc0 && marker <= 0xcf && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
        if (frame && at + 9 < bytes.size()) {
            content.grey = bytes[at + 9] == 1;
            content.pixelCount =
                std::max(content.pixelCount, bigEndian(bytes, at + 5, 2) * bigEndian(bytes, at + 7, 2));
        }
        // The length counts its own two bytes but not the marker: 00 11 is 17, so the next segment
        // is 19 bytes on. A second ff is mere filling, and one step skips it.
        at += marker == 0xff ? 1 : 2 + (bytes[at + 2] << 8 | bytes[at + 3]);
        if (marker == 0xda)
            break;
    }
    // The decoder fills what is missing with grey instead of failing.
    static constexpr unsigned char end[] = {0xff, 0xd9};
    // A claimed length may lead past the end of the file. Searching only from here also keeps the
    // end marker of a thumbnail in an earlier segment from counting.
    at = std::min(at, bytes.size());
    content.cutShort = std::search(bytes.begin() + at, bytes.end(), end, end + 2) == bytes.end();
    return content;
}

Content contentOf(const Bytes& bytes)
{
    auto startsWith = [&](const char* text, size_t length, size_t at = 0) {
        return bytes.size() >= at + length && std::memcmp(bytes.data() + at, text, length) == 0;
    };
    // Byte 25 is the colour type, whose bit of value 2 means colour: types 0 and 4 are grey, while
    // 2, 3 and 6 are not. Width and height stand at bytes 16 and 20.
    if (startsWith("\x89PNG\r\n\x1a\n", 8) && bytes.size() > 25)
        return {IMG_LoadPNG_RW, (bytes[25] & 2) == 0, false, bigEndian(bytes, 16, 4) * bigEndian(bytes, 20, 4)};
    if (startsWith("\xff\xd8\xff", 3))
        return jpegContent(bytes);
    if (startsWith("RIFF", 4) && startsWith("WEBP", 4, 8) && bytes.size() >= 30)
        return {IMG_LoadWEBP_RW, false, false, webpPixelCount(bytes)};
    return {};
}

// Judges by format, colour key and palette, not by the pixels: an RGBA picture counts as
// transparent even if each pixel is opaque.
bool isTransparent(SDL_Surface* surface)
{
    if (surface->format->Amask || SDL_HasColorKey(surface))
        return true;
    const SDL_Palette* palette = surface->format->palette;
    return palette && std::any_of(palette->colors, palette->colors + palette->ncolors,
                                  [](const SDL_Color& colour) { return colour.a != 255; });
}

/// Keeps some of the channels of each pixel, in place.
void keepChannels(Bytes& pixels, int from, std::initializer_list<int> channels)
{
    // Writing must not overtake reading, so the channels are listed in rising order. With {0, 3}
    // of 4, the second pixel moves from bytes 4 and 7 to bytes 2 and 3.
    unsigned char* to = pixels.data();
    for (const unsigned char *pixel = pixels.data(), *end = pixel + pixels.size(); pixel != end; pixel += from)
        for (int channel : channels)
            *to++ = pixel[channel];
    pixels.resize(to - pixels.data());
}

Bytes withoutGaps(const SDL_Surface& surface, int pixelSize)
{
    // SDL may pad its rows: three RGB pixels take 9 bytes, while the pitch may be 12.
    size_t row = size_t(surface.w) * pixelSize;
    Bytes pixels(row * surface.h);
    for (int y = 0; y < surface.h; ++y)
        std::memcpy(pixels.data() + y * row, static_cast<char*>(surface.pixels) + y * surface.pitch, row);
    return pixels;
}

// Repeats the grey for red, green and blue and keeps the second byte as alpha. Null when SDL
// cannot make the surface, which load then treats as a failed decoding.
Surface fromGreyAndAlpha(const SDL_Surface& pairs)
{
    Surface rgba(SDL_CreateRGBSurfaceWithFormat(0, pairs.w, pairs.h, 32, SDL_PIXELFORMAT_RGBA32), SDL_FreeSurface);
    for (int y = 0; rgba && y < pairs.h; ++y) {
        const auto* from = static_cast<const unsigned char*>(pairs.pixels) + y * pairs.pitch;
        auto* to = static_cast<unsigned char*>(rgba->pixels) + y * rgba->pitch;
        for (int x = 0; x < pairs.w; ++x, from += 2)
            for (int channel : {0, 0, 0, 1})
                *to++ = from[channel];
    }
    return rgba;
}

} // namespace

int bytesPerPixel(PixelFormat format)
{
    // The values of PixelFormat double as sizes less one, so their order matters.
    return int(format) + 1;
}

Image::Image(Bytes pixels, int width, int height, bool premultiplied)
    : _pixels(std::move(pixels)), _width(width), _height(height), _premultiplied(premultiplied)
{
}

bool Image::load(const std::string& path)
{
    std::string fullPath = Files::fullPath(path);
    if (fullPath.empty())
        return false;

    // The decoders load their libraries at the first use, which must not happen on two threads at once.
    static const int ready = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG | IMG_INIT_WEBP);
    (void)ready;

    Bytes bytes = Files::bytes(fullPath);
    Content content = contentOf(bytes);
    Surface decoded(nullptr, SDL_FreeSurface);
    if (content.decode && !content.cutShort && content.pixelCount <= mostPixels) {
        // The reader only points into bytes, which must therefore stay unchanged until decoding is
        // done.
        SDL_RWops* reader = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
        decoded.reset(content.decode(reader));
        SDL_RWclose(reader);
    }
    // The decoder gives a grey PNG with a transparent colour as pairs of grey and alpha, but labels them RGB565.
    if (decoded && content.grey && decoded->format->BytesPerPixel == 2)
        decoded = fromGreyAndAlpha(*decoded);
    bool transparent = decoded && isTransparent(decoded.get());
    const Uint32 format = transparent ? SDL_PIXELFORMAT_RGBA32 : SDL_PIXELFORMAT_RGB24;
    Surface plain = std::move(decoded);
    // The conversion still reads the old surface; reset frees it only after the new one has been
    // made. A failed conversion leaves null.
    if (plain && plain->format->format != format)
        plain.reset(SDL_ConvertSurfaceFormat(plain.get(), format, 0));
    if (!plain) {
        logError("The picture %s is damaged: %s", fullPath.c_str(),
                 !content.decode    ? "neither PNG nor JPEG nor WebP"
                 : content.cutShort ? "it has no end"
                                    : SDL_GetError());
        return false;
    }

    // The members change only from here on, so a failed load keeps the former picture.
    _format = transparent ? PixelFormat::Rgba8888 : PixelFormat::Rgb888;
    _pixels = withoutGaps(*plain, bytesPerPixel(_format));
    _width = plain->w;
    _height = plain->h;
    _premultiplied = false;
    if (content.grey && transparent) {
        keepChannels(_pixels, 4, {0, 3});
        _format = PixelFormat::GreyAlpha88;
    } else if (content.grey) {
        // In a grey picture red, green and blue are equal, so the first stands for all three.
        keepChannels(_pixels, 3, {0});
        _format = PixelFormat::Grey8;
    }
    return true;
}

bool Image::setPixels(const void* bytes, int width, int height, bool premultiplied)
{
    if (!bytes || width <= 0 || height <= 0)
        return false;
    // The caller's buffer must hold four bytes for each pixel, without padding; they are copied.
    auto* first = static_cast<const unsigned char*>(bytes);
    *this = Image(Bytes(first, first + size_t(width) * height * 4), width, height, premultiplied);
    return true;
}

bool Image::save(const std::string& path, bool toRgb) const
{
    if (_pixels.empty())
        return false;

    Bytes pixels = rgba();
    // The files hold straight alpha. A channel of 64 at alpha 128 becomes (64 * 255 + 64) / 128 =
    // 128. Pixels with alpha 0 are skipped, as they would divide by zero.
    if (_premultiplied)
        for (size_t at = 0; at < pixels.size(); at += 4)
            if (int alpha = pixels[at + 3])
                for (int channel = 0; channel < 3; ++channel)
                    pixels[at + channel] = std::min(255, (pixels[at + channel] * 255 + alpha / 2) / alpha);
    // Without a dot, npos + 1 wraps round to 0 and the whole path is taken as the ending.
    std::string ending = path.substr(std::min(path.size(), path.find_last_of('.') + 1));
    std::transform(ending.begin(), ending.end(), ending.begin(), ::tolower);
    bool jpeg = ending == "jpg" || ending == "jpeg";
    bool opaque = toRgb || jpeg || !hasAlpha();
    if (opaque)
        keepChannels(pixels, 4, {0, 1, 2});

    int pixelSize = opaque ? 3 : 4;
    // The surface borrows the pixels instead of copying them, so they are declared first and
    // outlive it.
    Surface surface(SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), _width, _height, pixelSize * 8,
                                                       _width * pixelSize,
                                                       opaque ? SDL_PIXELFORMAT_RGB24 : SDL_PIXELFORMAT_RGBA32),
                    SDL_FreeSurface);
    bool known = jpeg || ending == "png";
    int failed = !known || !surface ? -1
                 : jpeg             ? IMG_SaveJPG(surface.get(), path.c_str(), 90)
                                    : IMG_SavePNG(surface.get(), path.c_str());
    if (failed)
        logError("The picture %s cannot be written: %s", path.c_str(), known ? SDL_GetError() : "unknown ending");
    return !failed;
}

std::vector<unsigned char> Image::rgba() const
{
    if (_format == PixelFormat::Rgba8888)
        return _pixels;

    Bytes result(size_t(_width) * _height * 4);
    int size = bytesPerPixel(_format);
    // One or two bytes mean grey, and alpha is the last byte where there is one: the pair 200, 50
    // becomes 200, 200, 200, 50. Premultiplied colours stay as they are.
    bool grey = size < 3;
    const unsigned char* from = _pixels.data();
    for (size_t to = 0; to < result.size(); to += 4, from += size) {
        result[to] = from[0];
        result[to + 1] = from[grey ? 0 : 1];
        result[to + 2] = from[grey ? 0 : 2];
        result[to + 3] = hasAlpha() ? from[size - 1] : 255;
    }
    return result;
}

} // namespace pelio2d
