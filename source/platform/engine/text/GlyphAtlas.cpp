/*
 * Draws glyphs with FreeType and packs the pictures into shared textures, where later requests for
 * the same look find them again. A miss is drawn, blurred if asked, stored and remembered, even
 * when the glyph has no picture. The map holds bare pointers to textures that the page list keeps
 * alive, so both must be cleared together. A page counts as unused once that list has the last
 * reference to it.
 */
#include "platform/engine/text/GlyphAtlas.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include FT_GLYPH_H
#include FT_STROKER_H

namespace pelio2d {

namespace {

constexpr int pageSide = 1024;

/// One pass of a running mean over a line of pixels.
void average(const unsigned char* from, unsigned char* to, int count, int step, int radius)
{
    // The sum takes in one pixel and drops another at each step, so the cost does not grow with
    // the radius. Pixels beyond the ends count as zero: with radius 1, 0 90 0 becomes 30 30 30.
    // Source and target must differ, since passed pixels are read again when they leave the
    // window.
    int sum = 0, window = 2 * radius + 1;
    for (int at = -radius; at < count + radius; ++at) {
        if (at + radius < count && at + radius >= 0)
            sum += from[(at + radius) * step];
        if (at - radius - 1 >= 0)
            sum -= from[(at - radius - 1) * step];
        if (at >= 0 && at < count)
            to[at * step] = (sum + window / 2) / window;
    }
}

} // namespace

GlyphAtlas& GlyphAtlas::shared()
{
    // Never destroyed, so no texture is released while the process ends.
    static auto& atlas = *new GlyphAtlas;
    return atlas;
}

GlyphAtlas::Glyph GlyphAtlas::glyph(FT_Face face, unsigned index, const Look& look)
{
    // The horizontal scale stands for the size, which a face can change between calls. Radii count
    // in 64ths of a pixel: 1.5 becomes 96.
    Key key(face, index, face->size->metrics.x_scale, std::lround(look.stroke * 64), std::lround(look.blur * 64),
            look.quarter);
    auto known = _glyphs.find(key);
    if (known != _glyphs.end())
        return known->second;

    Bitmap bitmap = draw(face, index, look);
    Glyph glyph;
    if (!bitmap.coverage.empty()) {
        if (look.blur > 0)
            soften(bitmap, look.blur);
        glyph.page = store(bitmap, glyph.place);
        glyph.offset = bitmap.offset;
    }
    return _glyphs[key] = glyph;
}

GlyphAtlas::Bitmap GlyphAtlas::draw(FT_Face face, unsigned index, const Look& look)
{
    FT_Glyph loaded = nullptr;
    if (FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) || FT_Get_Glyph(face->glyph, &loaded))
        return {};
    if (look.stroke > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(face->glyph->library, &stroker);
        FT_Stroker_Set(stroker, FT_Fixed(look.stroke * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&loaded, stroker, false, true);
        FT_Stroker_Done(stroker);
    }

    Bitmap result;
    FT_Vector shift{look.quarter * 16, 0};
    // On success the bitmap replaces the outline, which is freed; on failure the outline is still
    // there. So one FT_Done_Glyph below serves both cases.
    if (!FT_Glyph_To_Bitmap(&loaded, FT_RENDER_MODE_NORMAL, &shift, true)) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(loaded);
        const FT_Bitmap& bitmap = drawn->bitmap;
        result = {int(bitmap.width), int(bitmap.rows), Vec2(drawn->left, drawn->top), {}};
        for (unsigned y = 0; y < bitmap.rows; ++y)
            result.coverage.insert(result.coverage.end(), bitmap.buffer + y * bitmap.pitch,
                                   bitmap.buffer + y * bitmap.pitch + bitmap.width);
    }
    FT_Done_Glyph(loaded);
    return result;
}

// Three running means come close to a bell curve.
void GlyphAtlas::soften(Bitmap& bitmap, float blur)
{
    // Each pass spreads a pixel by the radius, so three need three radii of margin: blur 4 gives
    // radius 2 and 6 more pixels on each side.
    int radius = std::max(1, int(std::lround(blur / 2))), margin = 3 * radius;
    int width = bitmap.width + 2 * margin, height = bitmap.height + 2 * margin;
    std::vector<unsigned char> pixels(size_t(width) * height), other(pixels.size());
    for (int y = 0; y < bitmap.height; ++y)
        std::copy_n(&bitmap.coverage[y * bitmap.width], bitmap.width, &pixels[(y + margin) * width + margin]);

    for (int pass = 0; pass < 3; ++pass) {
        for (int y = 0; y < height; ++y)
            average(&pixels[y * width], &other[y * width], width, 1, radius);
        for (int x = 0; x < width; ++x)
            average(&other[x], &pixels[x], height, width, radius);
    }
    bitmap = {width, height, bitmap.offset + Vec2(-margin, margin), std::move(pixels)};
}

Texture* GlyphAtlas::store(const Bitmap& bitmap, Rect& place)
{
    Vec2 corner;
    // A pixel of nothing around each glyph, since GL mixes in the neighbours of its edge.
    int width = bitmap.width + 2, height = bitmap.height + 2;
    Page* page = _pages.empty() ? nullptr : &_pages.back();
    // Only the last page is tried; room left on earlier ones stays empty.
    if (!page || !page->place(width, height, corner)) {
        page = freshPage(width, height);
        if (!page || !page->place(width, height, corner))
            return nullptr;
    }

    std::vector<unsigned char> pixels(size_t(width) * height * 2);
    for (int y = 0; y < bitmap.height; ++y)
        for (int x = 0; x < bitmap.width; ++x) {
            unsigned char* pixel = &pixels[(size_t(y + 1) * width + x + 1) * 2];
            pixel[0] = pixel[1] = bitmap.coverage[size_t(y) * bitmap.width + x];
        }
    page->texture->replace(corner.x, corner.y, width, height, pixels.data());
    place = Rect(corner.x + 1, corner.y + 1, bitmap.width, bitmap.height);
    return page->texture;
}

bool GlyphAtlas::Page::place(int width, int height, Vec2& corner)
{
    // A new row starts below the tallest glyph of the old one: at x 1000 of 1024, a width of 30 no
    // longer fits.
    if (x + width > texture->pixelWidth()) {
        x = 0;
        y += rowHeight;
        rowHeight = 0;
    }
    if (x + width > texture->pixelWidth() || y + height > texture->pixelHeight())
        return false;
    corner = Vec2(x, y);
    x += width;
    rowHeight = std::max(rowHeight, height);
    return true;
}

GlyphAtlas::Page* GlyphAtlas::freshPage(int width, int height)
{
    dropUnusedPages();
    auto texture = Ref<Texture>::adopt(new Texture);
    if (!texture->initBlank(GL_LUMINANCE_ALPHA, std::max(width, pageSide), std::max(height, pageSide)))
        return nullptr;
    _pages.push_back({texture, 0, 0, 0});
    return &_pages.back();
}

void GlyphAtlas::dropUnusedPages()
{
    auto unused = [](const Page& page) { return page.texture->referenceCount() == 1; };
    // Entries go before their pages, or the map would hand out pointers to freed textures. Glyphs
    // without a picture match no page and stay.
    for (auto glyph = _glyphs.begin(); glyph != _glyphs.end();) {
        bool gone = std::any_of(_pages.begin(), _pages.end(),
                                [&](const Page& page) { return page.texture == glyph->second.page && unused(page); });
        glyph = gone ? _glyphs.erase(glyph) : std::next(glyph);
    }
    _pages.erase(std::remove_if(_pages.begin(), _pages.end(), unused), _pages.end());
}

} // namespace pelio2d
