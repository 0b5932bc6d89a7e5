#include "document/text/FontFaceLayer.h"

#include "document/render/Geometry.h"
#include "document/render/TextureDatabase.h"
#include "document/text/FontEffect.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/Log.h"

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

} // namespace

FontFaceLayer::FontFaceLayer(const FontFaceHandle& handle, FontEffect* effect) : handle(handle), effect(Share(effect))
{
    if (effect)
        colour = effect->GetColour();
}

FontFaceLayer::~FontFaceLayer()
{
    for (int i = 0; i < texture_layout.GetNumTextures(); ++i)
        TextureDatabase::WithdrawFontTexture(textures[i].GetSource());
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
        character.texcoords[0] = Vector2f(begin.x / texture.x, begin.y / texture.y);
        character.texcoords[1] = Vector2f(end.x / texture.x, end.y / texture.y);
    }
    AnnounceTextures();
}

void FontFaceLayer::PlaceGlyph(int glyph_number)
{
    const FontGlyph& glyph = handle.GetGlyphs()[glyph_number];
    if (glyph.bitmap_size == Vector2i(0, 0))
        return;
    Vector2i origin(0, 0), size = glyph.bitmap_size;
    if (effect && !effect->GetGlyphMetrics(origin, size, glyph))
        return;

    const Vector2i dimensions = size - origin;
    if (dimensions.x > maximum_glyph_dimension || dimensions.y > maximum_glyph_dimension) {
        Log::Message(Log::Warning, "The glyph for character '%u' is too large to be drawn at size %d.",
                     static_cast<unsigned int>(glyph.character), handle.GetSize());
        return;
    }
    const float to_document = 1 / Font::resolution;
    characters[glyph_number].origin =
        ToFloat(origin + Vector2i(glyph.bitmap_offset.x, -glyph.bitmap_offset.y)) * to_document;
    characters[glyph_number].dimensions = ToFloat(dimensions) * to_document;
    texture_layout.AddRectangle(glyph_number, dimensions);
}

void FontFaceLayer::AnnounceTextures()
{
    for (int i = 0; i < texture_layout.GetNumTextures(); ++i) {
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
    for (int i = 0; i < stride * dimensions.y; i += 4)
        std::memset(&pixels[i], 255, 3);

    for (const TextureLayoutRectangle& rectangle : texture_layout.GetRectangles()) {
        if (rectangle.texture_index != texture_index)
            continue;
        const FontGlyph& glyph = handle.GetGlyphs()[rectangle.id];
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
    if (texture_geometry.GetVertices().size() < maximum_vertices)
        texture_geometry.AddQuad(position + character.origin, character.dimensions, glyph_colour,
                                 character.texcoords[0], character.texcoords[1]);
}

} // namespace Folio::Core
