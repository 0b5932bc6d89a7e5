/*
 * Converts RGBA pixels to YUV 4:2:0 with integer arithmetic; both layouts share one loop and
 * differ just in where the chroma bytes go.
 */
#include "device/recording/Yuv.h"

#include "platform/package/Log.h"

namespace {

enum class Layout { Planar, SemiPlanar };

bool convert(unsigned char* luma, const unsigned char* pixel, unsigned width, unsigned height, Layout layout)
{
    if (width % 2 != 0 || height % 2 != 0) {
        pelio2d::logError("A picture of %u x %u pixels has no YUV 4:2:0 form: both sides must be even", width, height);
        return false;
    }
    const size_t count = size_t(width) * height;
    // For 4 x 2 pixels `count` is 8. Planar puts U at 8 and 9 and V two bytes after each, at 10
    // and 11; semi-planar puts U at 8 and 10, with V right behind.
    const size_t chromaStep = layout == Layout::Planar ? 1 : 2, fromUToV = layout == Layout::Planar ? count / 4 : 1;
    unsigned char* chroma = luma + count;
    for (unsigned y = 0; y < height; y++) {
        for (unsigned x = 0; x < width; x++, pixel += 4) {
            const int r = pixel[0], g = pixel[1], b = pixel[2];
            *luma++ = ((66 * r + 129 * g + 25 * b) >> 8) + 16;
            if (x % 2 != 0 || y % 2 != 0)
                continue;
            // The shifted sum runs from -112 to 111, so the offset brings it to 16 to 239, which
            // fits a byte.
            chroma[0] = ((-38 * r - 74 * g + 112 * b) >> 8) + 128;
            chroma[fromUToV] = ((112 * r - 94 * g - 18 * b) >> 8) + 128;
            chroma += chromaStep;
        }
    }
    return true;
}

} // namespace

size_t yuv420p_size(unsigned width, unsigned height)
{
    return size_t(width) * height * 3 / 2;
}

size_t yuv420sp_size(unsigned width, unsigned height)
{
    return yuv420p_size(width, height);
}

bool rgba8888_to_yuv420p(unsigned char* destination, const unsigned char* source, unsigned width, unsigned height)
{
    return convert(destination, source, width, height, Layout::Planar);
}

bool rgba8888_to_yuv420sp(unsigned char* destination, const unsigned char* source, unsigned width, unsigned height)
{
    return convert(destination, source, width, height, Layout::SemiPlanar);
}
