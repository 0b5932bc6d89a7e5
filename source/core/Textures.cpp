/*
 * Changes RGBA pixels in memory and makes textures from them. The functions that take a path load
 * it into a Picture, whose buffer lives until they return; the others work directly on the
 * caller's buffer. forEachPixel walks the buffer and applies a small change to each pixel, and
 * textureOf then turns the result into a texture that the caller must release.
 */
#include "core/Textures.h"

#include "platform/engine/base/Ref.h"
#include "platform/engine/render/Texture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <new>

namespace zu {

using namespace pelio2d;

namespace {

// Alpha is the fourth byte, so its index also serves as the number of colour channels in the loops
// below.
constexpr int pixelBytes = 4, alpha = 3;

struct Picture {
    explicit Picture(const std::string& path)
    {
        Image image;
        if (!image.load(path))
            throw std::bad_alloc();
        width = image.width();
        height = image.height();
        pixels = image.rgba();
    }

    int width, height;
    std::vector<unsigned char> pixels;
};

// The buffer must hold width * height * 4 bytes without padding between rows, because the pointer
// simply moves on from one row to the next.
template <class Change>
void forEachPixel(unsigned char* pixels, int width, int height, Change change)
{
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column, pixels += pixelBytes)
            change(pixels, column, row);
}

Texture* textureOf(const unsigned char* pixels, int width, int height)
{
    // The Ref takes over the reference from new, so the texture is freed if the throw below is
    // reached.
    const auto texture = Ref<Texture>::adopt(new Texture);
    if (!texture->initWithData(pixels, PixelFormat::Rgba8888, width, height, Size(width, height)))
        throw std::bad_alloc();
    // Adds the caller's reference. Without it the Ref would release the last one on return and
    // leave a dangling pointer.
    texture->retain();
    return texture;
}

std::array<uint8_t, 3> channelsOf(const RgbColour& colour)
{
    return {colour.r, colour.g, colour.b};
}

} // namespace

// ringWidth must be less than half the picture's width, or the inner radius is no longer positive.
// For a width of 200 the radius is 100 and the feather 4 / 200 = 0.02, which is 2 pixels.
Texture* getRoundTexture(const char* path, float ringWidth, const RgbColour& ringColour)
{
    Picture picture(path);
    const auto ring = channelsOf(ringColour);
    // The feather is the width of the smooth edges, as a share of the radius.
    const float radius = picture.width / 2.f, centre = (picture.width - 1) / 2.f, feather = 4.f / picture.width;

    const auto shape = [&](unsigned char* pixel, int column, int row) {
        // With an even width the centre lies between two pixels; truncating towards zero gives
        // both the distance 0 and keeps the disc symmetrical. Rows use the same centre, so a
        // picture taller than wide shows only its upper square.
        const float distance = std::hypot(std::trunc(column - centre), std::trunc(row - centre));
        const float outer = distance / radius, inner = distance / (radius - ringWidth);
        pixel[alpha] = 255;
        if (inner > 1) {
            std::copy(ring.begin(), ring.end(), pixel);
            // Fades the outer edge. At radius 100 and feather 0.02, a distance of 99 gives (1 -
            // 0.99) / 0.02 = 0.5 and an alpha of 127; from 100 on it is 0.
            pixel[alpha] = uint8_t(std::clamp((1 - outer) / feather, 0.f, 1.f) * 255);
        } else if (inner > 1 - feather) {
            // Blends the picture into the ring just inside it: the share falls from 1 to 0 as
            // inner rises from 1 - feather to 1.
            const float share = (1 - inner) / feather;
            for (int channel = 0; channel < alpha; ++channel)
                pixel[channel] = uint8_t(std::trunc(pixel[channel] * share) + ring[channel] * (1 - share));
        }
    };
    if (picture.width >= 2 && picture.height >= 2)
        forEachPixel(picture.pixels.data(), picture.width, picture.height, shape);
    return textureOf(picture.pixels.data(), picture.width, picture.height);
}

unsigned char* getIntersectedImageData(unsigned char* pixels, int width, int height, const std::string& maskPath)
{
    Image mask;
    const bool hasMask = mask.load(maskPath);
    const std::vector<unsigned char> maskPixels = hasMask ? mask.rgba() : std::vector<unsigned char>();
    forEachPixel(pixels, width, height, [&](unsigned char* pixel, int column, int row) {
        // The mask is laid on at the top left without scaling. This test must guard the read
        // below, since the index is also computed for pixels outside the mask.
        const bool isCovered = hasMask && column < mask.width() && row < mask.height();
        const size_t index = (size_t(row) * mask.width() + column) * pixelBytes + alpha;
        // The smaller alpha wins: 200 under a mask of 120 becomes 120, while 80 stays 80.
        pixel[alpha] = isCovered ? std::min(pixel[alpha], maskPixels[index]) : 0;
    });
    return pixels;
}

Texture* getIntersectedTexture(unsigned char* pixels, int width, int height, const std::string& maskPath)
{
    return textureOf(getIntersectedImageData(pixels, width, height, maskPath), width, height);
}

Texture* getIntersectedTexture(const std::string& path, const std::string& maskPath)
{
    Picture picture(path);
    return getIntersectedTexture(picture.pixels.data(), picture.width, picture.height, maskPath);
}

Texture* getColoredTexture(unsigned char* pixels, int width, int height, const RgbColour& colour)
{
    const auto tint = channelsOf(colour);
    forEachPixel(pixels, width, height, [&](unsigned char* pixel, int, int) {
        // The sum is computed as int, so it cannot overflow a byte: 200 and 100 give 150. Alpha is
        // left alone.
        for (int channel = 0; channel < alpha; ++channel)
            pixel[channel] = (pixel[channel] + tint[channel]) / 2;
    });
    return textureOf(pixels, width, height);
}

Texture* getSilhouetteTexture(const std::string& path, const RgbColour& colour)
{
    Picture picture(path);
    const auto fill = channelsOf(colour);
    forEachPixel(picture.pixels.data(), picture.width, picture.height,
                 [&](unsigned char* pixel, int, int) { std::copy(fill.begin(), fill.end(), pixel); });
    return textureOf(picture.pixels.data(), picture.width, picture.height);
}

} // namespace zu
