/*
 * Packs the glyphs of a font handle into textures and appends them to a text's geometry as quads.
 * Initialise measures and packs, then announces a callback for each texture; the callback draws
 * the pixels later from the same layout and glyphs, so neither may change in between. A layer that
 * borrows from another copies its places and textures, while its own layout stays empty.
 * GenerateGeometry looks places up by glyph number, so one of the Initialise methods has to run
 * first.
 */
#include "document/text/FontFaceLayer.h"

#include "document/render/Geometry.h"
#include "document/render/TextureDatabase.h"
#include "document/text/FontEffect.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/Log.h"
#include "document/values/Math.h"

#include <algorithm>
#include <cstring>

namespace Folio::Core {
namespace {

/// Indices of a geometry have 16 bits.
constexpr size_t maximum_vertices = 0x10000;

Vector2f ToFloat(const Vector2i& vector)
{
    return Vector2f(static_cast<float>(vector.x), static_cast<float>(vector.y));
}

Vector2i Truncate(const Vector2f& vector)
{
    return Vector2i(static_cast<int>(vector.x), static_cast<int>(vector.y));
}

/// Only the alpha: the colour comes with the geometry.
void CopyGlyph(byte* destination, int stride, const FontGlyph& glyph)
{
    const byte* source = glyph.bitmap.get();
    for (int y = 0; y < glyph.bitmap_size.y; ++y, destination += stride) {
        for (int x = 0; x < glyph.bitmap_size.x; ++x)
            destination[4 * x + 3] = *source++;
    }
}

/// The alpha between four pixels. Around the glyph it is 0.
float GetAlpha(const FontGlyph& glyph, const Vector2f& place)
{
    // Pixel centres lie at whole numbers here. For the place (2.25, 3.5) the corner is (2, 3) and
    // the share (0.25, 0.5): column 3 counts a quarter, and both rows count half.
    const Vector2i corner(Math::RoundDown(place.x), Math::RoundDown(place.y));
    const Vector2f share = place - ToFloat(corner);
    const auto get = [&](int x, int y) {
        const bool is_inside = x >= 0 && y >= 0 && x < glyph.bitmap_size.x && y < glyph.bitmap_size.y;
        return is_inside ? static_cast<float>(glyph.bitmap[y * glyph.bitmap_size.x + x]) : 0;
    };
    const auto get_row = [&](int y) { return get(corner.x, y) * (1 - share.x) + get(corner.x + 1, y) * share.x; };
    return get_row(corner.y) * (1 - share.y) + get_row(corner.y + 1) * share.y;
}

/// Its pixels are whole ones from the pen on, so that the glyph keeps its place.
FontGlyph Shrink(const FontGlyph& glyph, float factor)
{
    // Offsets count upwards, pages downwards, hence the minus. A glyph with offset (2, 10) and
    // size 8 by 12 spans (2, -10) to (10, 2); at factor 0.5 it spans (1, -5) to (5, 1). Rounding
    // outwards keeps the edges from being cut off.
    const Vector2f begin = ToFloat(Vector2i(glyph.bitmap_offset.x, -glyph.bitmap_offset.y));
    const Vector2f end = begin + ToFloat(glyph.bitmap_size);
    const Vector2i new_begin(Math::RoundDown(begin.x * factor), Math::RoundDown(begin.y * factor));
    const Vector2i new_end(Math::RoundUp(end.x * factor), Math::RoundUp(end.y * factor));

    FontGlyph smaller;
    smaller.character = glyph.character;
    smaller.resolution = glyph.resolution * factor;
    smaller.bitmap_offset = Vector2i(new_begin.x, -new_begin.y);
    smaller.bitmap_size = new_end - new_begin;
    smaller.bitmap = std::make_unique<byte[]>(smaller.bitmap_size.x * smaller.bitmap_size.y);
    const Vector2f middle(0.5f, 0.5f);
    byte* pixel = smaller.bitmap.get();
    for (int y = new_begin.y; y < new_end.y; ++y) {
        // The middle of each pixel is taken back to the large glyph. With factor 0.5 and the left
        // edge at 2, x = 1 gives 1.5 / 0.5 - 2 - 0.5 = 0.5, halfway between the first two columns.
        for (int x = new_begin.x; x < new_end.x; ++x)
            *pixel++ = static_cast<byte>(GetAlpha(glyph, (ToFloat(Vector2i(x, y)) + middle) / factor - begin - middle));
    }
    return smaller;
}

} // namespace

FontFaceLayer::FontFaceLayer(const FontFaceHandle& handle, FontEffect* effect) : handle(handle), effect(Share(effect))
{
    if (effect)
        colour = effect->GetColour();
}

FontFaceLayer::~FontFaceLayer()
{
    // Counts the layout's textures, not the vector: a borrowing layer has none there, and the
    // names stay with the layer that announced them.
    for (int i = 0; i < texture_layout.GetNumTextures(); ++i)
        TextureDatabase::WithdrawFontTexture(textures[i].GetSource());
}

float FontFaceLayer::GetRoom(const Vector2i& dimensions)
{
    return static_cast<float>(maximum_glyph_dimension) / static_cast<float>(std::max({dimensions.x, dimensions.y, 1}));
}

void FontFaceLayer::Initialise()
{
    const auto glyph_count = static_cast<int>(handle.GetGlyphs().size());
    characters.resize(glyph_count);
    for (int i = 0; i < glyph_count; ++i)
        PlaceGlyph(i);

    texture_layout.GenerateLayout(maximum_texture_dimension);
    for (const TextureLayoutRectangle& rectangle : texture_layout.GetRectangles()) {
        Character& character = characters[rectangle.id];
        const Vector2f texture = ToFloat(texture_layout.GetTextureDimensions(rectangle.texture_index));
        const Vector2f begin = ToFloat(rectangle.position), end = ToFloat(rectangle.position + rectangle.dimensions);
        character.texture_index = rectangle.texture_index;
        // Shares of the texture: a rectangle 64 wide at 128 in a texture of 512 goes from 0.25 to
        // 0.375.
        character.texcoords[0] = Vector2f(begin.x / texture.x, begin.y / texture.y);
        character.texcoords[1] = Vector2f(end.x / texture.x, end.y / texture.y);
    }
    AnnounceTextures();
}

void FontFaceLayer::PlaceGlyph(int glyph_number)
{
    const FontGlyph* glyph = &handle.GetGlyphs()[glyph_number];
    Vector2i origin(0, 0), dimensions(0, 0);
    // A glyph left out here or below keeps texture index -1, which GenerateGeometry skips.
    if (glyph->bitmap_size == Vector2i(0, 0) || !Measure(*glyph, origin, dimensions))
        return;

    if (const float room = GetRoom(dimensions); room < 1 && glyph->bitmap) {
        // The edges of the glyph and of its effect may each take a pixel more when they are rounded.
        constexpr float rounding = 4.0f / maximum_glyph_dimension;
        // Kept, since GenerateTexture must draw the very bitmap that was measured. An effect that
        // needs 1020 pixels has room for 0.5 of them, and the glyph shrinks to about 0.496.
        glyph = &(smaller_glyphs[glyph_number] = Shrink(*glyph, room * (1 - rounding)));
        Measure(*glyph, origin, dimensions);
    }
    // Still too large when there was no bitmap to shrink, or when the effect doesn't shrink enough
    // with the glyph.
    if (GetRoom(dimensions) < 1) {
        Log::Message(Log::Warning, "The glyph for character '%u' is too large to be drawn at size %d.",
                     static_cast<unsigned int>(glyph->character), handle.GetSize());
        return;
    }
    const float to_document = 1 / glyph->resolution;
    // The effect's origin counts from the glyph's top left corner, the stored one from the pen. At
    // 2 pixels a unit, 30 pixels become 15 units.
    characters[glyph_number].origin =
        ToFloat(origin + Vector2i(glyph->bitmap_offset.x, -glyph->bitmap_offset.y)) * to_document;
    characters[glyph_number].dimensions = ToFloat(dimensions) * to_document;
    texture_layout.AddRectangle(glyph_number, dimensions);
}

/// False when the layer doesn't show the glyph.
bool FontFaceLayer::Measure(const FontGlyph& glyph, Vector2i& origin, Vector2i& dimensions) const
{
    // The effect may move both corners: (-2, -2) and (22, 22) make 24 by 24.
    Vector2i end = glyph.bitmap_size;
    origin = Vector2i(0, 0);
    const bool is_shown = !effect || effect->GetGlyphMetrics(origin, end, glyph);
    dimensions = end - origin;
    return is_shown;
}

const FontGlyph& FontFaceLayer::GetGlyph(int glyph_number) const
{
    const auto smaller = smaller_glyphs.find(glyph_number);
    return smaller == smaller_glyphs.end() ? handle.GetGlyphs()[glyph_number] : smaller->second;
}

void FontFaceLayer::AnnounceTextures()
{
    for (int i = 0; i < texture_layout.GetNumTextures(); ++i) {
        // The addresses keep the names of different handles and effects apart. The callback holds
        // this layer, so the destructor has to withdraw it.
        const String source(64, "?font::%p/%p/%d", static_cast<const void*>(&handle),
                            static_cast<const void*>(effect.Get()), i);
        TextureDatabase::AnnounceFontTexture(
            source, [this, i](Vector2i& dimensions) { return GenerateTexture(dimensions, i); });
        textures.emplace_back().Load(source);
    }
}

void FontFaceLayer::InitialiseMoved(const FontFaceLayer& original)
{
    InitialiseRecoloured(original);
    for (size_t i = 0; i < characters.size(); ++i) {
        Character& character = characters[i];
        // In document units, not pixels. Only the effect's shift is added, so fractions survive:
        // 1.5 is shown to the effect as 1, and if that becomes 3, the origin becomes 3.5. The
        // changed dimensions are dropped, because the picture is still the original's.
        const Vector2i origin = Truncate(character.origin);
        Vector2i moved_origin = origin, dimensions = Truncate(character.dimensions);
        if (effect->GetGlyphMetrics(moved_origin, dimensions, handle.GetGlyphs()[i]))
            character.origin += ToFloat(moved_origin - origin);
        else
            character.texture_index = -1;
    }
}

void FontFaceLayer::InitialiseRecoloured(const FontFaceLayer& original)
{
    characters = original.characters;
    textures = original.textures;
}

std::unique_ptr<const byte[]> FontFaceLayer::GenerateTexture(Vector2i& dimensions, int texture_index) const
{
    dimensions = texture_layout.GetTextureDimensions(texture_index);
    const int stride = dimensions.x * 4;
    auto pixels = std::make_unique<byte[]>(stride * dimensions.y);
    // The array starts as zeros, so alpha stays 0 where no glyph is drawn; white leaves the colour
    // to the geometry.
    for (int i = 0; i < stride * dimensions.y; i += 4)
        std::memset(&pixels[i], 255, 3);

    for (const TextureLayoutRectangle& rectangle : texture_layout.GetRectangles()) {
        if (rectangle.texture_index != texture_index)
            continue;
        const FontGlyph& glyph = GetGlyph(rectangle.id);
        byte* destination = &pixels[rectangle.position.y * stride + rectangle.position.x * 4];
        if (effect)
            effect->GenerateGlyphTexture(destination, rectangle.dimensions, stride, glyph);
        else
            CopyGlyph(destination, stride, glyph);
    }
    return pixels;
}

void FontFaceLayer::GenerateGeometry(Geometry* geometry, size_t glyph_number, const Vector2f& position,
                                     const Colourb& glyph_colour) const
{
    const Character& character = characters[glyph_number];
    if (character.texture_index < 0)
        return;

    Geometry& texture_geometry = geometry[character.texture_index];
    // With four vertices a quad, the last one that fits starts at 65532. Further glyphs are left
    // out.
    if (texture_geometry.GetVertices().size() < maximum_vertices)
        texture_geometry.AddQuad(position + character.origin, character.dimensions, glyph_colour,
                                 character.texcoords[0], character.texcoords[1]);
}

} // namespace Folio::Core
