/*
 * Paints what the document engine renders into an RGBA buffer on the processor and saves it as a
 * PNG. Textures are copied when they are generated, and each later draw call looks them up by
 * handle and blends its quads over what is already there, so the order of the calls decides what
 * lies on top.
 */
#pragma once

#include "ShownPage.h"

#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <string>
#include <vector>

namespace Folio::Core {

/// Draws upright quads into memory, so that a text can be looked at without a screen.
class Canvas : public DrawnFrame {
public:
    Canvas(int width, int height) : width(width), height(height), pixels(width * height * 4, 255) {}
    ~Canvas() noexcept override {}

    bool GenerateTexture(TextureHandle& handle, const unsigned char* source, const Vector2i& dimensions) override
    {
        // Handles start at 1, because 0 means a quad without a texture; the index is therefore one
        // less.
        handle = textures.size() + 1;
        textures.push_back({dimensions, {source, source + dimensions.x * dimensions.y * 4}});
        return true;
    }
    void RenderGeometry(Vertex* vertices, int num_vertices, unsigned short* indices, int num_indices,
                        TextureHandle texture, const Vector2f& translation) override
    {
        DrawnFrame::RenderGeometry(vertices, num_vertices, indices, num_indices, texture, translation);
        // Four vertices in a row are taken as one quad, and its first and third as opposite
        // corners. The indices are not needed for that.
        for (int i = 0; i + 3 < num_vertices; i += 4)
            DrawQuad(vertices[i], vertices[i + 2], translation, texture ? &textures[texture - 1] : nullptr);
    }

    void Save(const std::string& name)
    {
        // The surface borrows the pixels without copying them, so freeing it leaves the buffer to
        // the canvas.
        SDL_Surface* surface =
            SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
        IMG_SavePNG(surface, (std::string(BOOK_TEST_OUTPUT) + "/" + name).c_str());
        SDL_FreeSurface(surface);
    }

private:
    struct Picture {
        Vector2i dimensions;
        std::vector<unsigned char> pixels;
    };

    void DrawQuad(const Vertex& begin, const Vertex& end, const Vector2f& translation, const Picture* picture)
    {
        const Vector2f from = begin.position + translation, to = end.position + translation;
        for (int y = std::max(int(std::lround(from.y)), 0); y < std::min(int(std::lround(to.y)), height); ++y) {
            for (int x = std::max(int(std::lround(from.x)), 0); x < std::min(int(std::lround(to.x)), width); ++x) {
                const auto sample = [&](float position, float first, float last, float start, float stop, int size) {
                    // Measured at the middle of the pixel. The upper limit stays below 1, so that
                    // the last pixel does not read past the picture's edge.
                    const float share = std::clamp((position + 0.5f - first) / (last - first), 0.0f, 0.9999f);
                    return std::min(int((start + share * (stop - start)) * size), size - 1);
                };
                int alpha = begin.colour.alpha;
                if (picture) {
                    const int u = sample(x, from.x, to.x, begin.tex_coord.x, end.tex_coord.x, picture->dimensions.x);
                    const int v = sample(y, from.y, to.y, begin.tex_coord.y, end.tex_coord.y, picture->dimensions.y);
                    // Of the texture only the alpha is used, as for letters; the colour comes from
                    // the first vertex. An alpha of 128 over a texel of 128 gives 64, about a
                    // quarter of the colour.
                    alpha = alpha * picture->pixels[(v * picture->dimensions.x + u) * 4 + 3] / 255;
                }
                unsigned char* pixel = &pixels[(y * width + x) * 4];
                for (int i = 0; i < 3; ++i)
                    pixel[i] = (unsigned char)((begin.colour[i] * alpha + pixel[i] * (255 - alpha)) / 255);
            }
        }
    }

    int width, height;
    std::vector<unsigned char> pixels;
    std::vector<Picture> textures;
};

} // namespace Folio::Core
