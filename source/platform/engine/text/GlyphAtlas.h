#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/Texture.h"
#include "platform/engine/text/Font.h"

#include <map>
#include <tuple>
#include <vector>

namespace pelio2d {

/// Pictures of glyphs on a few shared textures, white and premultiplied, so that labels are drawn together.
///
/// A page that no label shows any more makes room for the next one.
class GlyphAtlas {
public:
    struct Glyph {
        /// Null for a glyph without a picture, such as a blank.
        Texture* page = nullptr;
        /// In pixels: on the page from the top left, and from the pen to the upper left corner, y up.
        Rect place;
        Vec2 offset;
    };

    static GlyphAtlas& shared();

    /// What makes one picture of a glyph differ from another.
    struct Look {
        /// Radii in pixels.
        float stroke = 0, blur = 0;
        /// How many quarters of a pixel the pen stands to the right of a whole one.
        int quarter = 0;
    };

    /// At the size that the face has. The page is valid as long as a reference to
    /// it is held from here on.
    Glyph glyph(FT_Face face, unsigned index, const Look& look);

private:
    using Key = std::tuple<FT_Face, unsigned, long, long, long, int>;
    struct Bitmap {
        int width = 0, height = 0;
        Vec2 offset;
        std::vector<unsigned char> coverage;
    };
    /// Rows of glyphs, from the top down.
    struct Page {
        Ref<Texture> texture;
        int x, y, rowHeight;
        bool place(int width, int height, Vec2& corner);
    };

    static Bitmap draw(FT_Face face, unsigned index, const Look& look);
    static void soften(Bitmap& bitmap, float blur);
    Texture* store(const Bitmap& bitmap, Rect& place);
    /// Null when the device has no texture so large.
    Page* freshPage(int width, int height);
    void dropUnusedPages();

    std::vector<Page> _pages;
    std::map<Key, Glyph> _glyphs;
};

} // namespace pelio2d
