#pragma once

#include "platform/engine/render/Image.h"

namespace pelio2d {

/// The pixels as a texture holds them: 4 bytes each, the colours multiplied by alpha. Any thread.
inline std::vector<unsigned char> premultiplied(const Image& image)
{
    std::vector<unsigned char> pixels = image.rgba();
    if (image.hasAlpha() && !image.isPremultiplied())
        for (size_t at = 0; at < pixels.size(); at += 4) {
            unsigned alpha = pixels[at + 3];
            if (alpha != 255)
                for (int channel = 0; channel < 3; ++channel)
                    pixels[at + channel] = (pixels[at + channel] * alpha + 127) / 255;
        }
    return pixels;
}

} // namespace pelio2d
