#pragma once

#include "document/render/Texture.h"
#include "document/text/FontGlyph.h"
#include "document/text/TextureLayout.h"
#include "document/values/Colour.h"
#include "document/values/SharedReference.h"
#include "document/values/Types.h"

#include <map>
#include <memory>
#include <vector>

namespace Folio::Core {

class FontEffect;
class FontFaceHandle;
class Geometry;

/// The glyphs of a font as one effect draws them, or as they are: where each stands, and the textures that hold them.
///
/// Pixels are made when a texture is first drawn. Until then the layer only announces its textures under names of their
/// own, "?font::HANDLE/EFFECT/NUMBER". A page that writes such a name gets what is announced, or nothing.
class FontFaceLayer {
public:
    static constexpr int maximum_texture_dimension = 512;
    /// Larger ones are drawn smaller, and enlarged on the page. A texture keeps a free pixel on every side.
    static constexpr int maximum_glyph_dimension = maximum_texture_dimension - 2;
    /// How much of a picture's larger side fits; 1 or more says that all of it does.
    static float GetRoom(const Vector2i& dimensions);

    FontFaceLayer(const FontFaceHandle& handle, FontEffect* effect);
    ~FontFaceLayer();
    FontFaceLayer(const FontFaceLayer&) = delete;
    FontFaceLayer& operator=(const FontFaceLayer&) = delete;

    /// Draws and packs the glyphs of the handle.
    void Initialise();
    /// Shows the glyphs of another layer, moved or hidden by this one's effect.
    void InitialiseMoved(const FontFaceLayer& original);
    /// Shows exactly what another layer shows, in this one's colour.
    void InitialiseRecoloured(const FontFaceLayer& original);

    /// Appends a glyph whose pen stands at the position. The geometries are those of this layer's textures.
    void GenerateGeometry(Geometry* geometry, size_t glyph_number, const Vector2f& position,
                          const Colourb& glyph_colour) const;

    const FontEffect* GetFontEffect() const { return effect.Get(); }
    const Texture* GetTexture(int index) const { return &textures[index]; }
    int GetNumTextures() const { return static_cast<int>(textures.size()); }
    const Colourb& GetColour() const { return colour; }

private:
    struct Character {
        Vector2f origin{0, 0};
        Vector2f dimensions{0, 0};
        Vector2f texcoords[2] = {{0, 0}, {0, 0}};
        int texture_index = -1; // not drawn
    };

    void PlaceGlyph(int glyph_number);
    bool Measure(const FontGlyph& glyph, Vector2i& origin, Vector2i& dimensions) const;
    const FontGlyph& GetGlyph(int glyph_number) const;
    void AnnounceTextures();
    std::unique_ptr<const byte[]> GenerateTexture(Vector2i& dimensions, int texture_index) const;

    const FontFaceHandle& handle;
    SharedReference<FontEffect> effect;
    TextureLayout texture_layout;
    std::vector<Character> characters; // by number of the glyph
    /// Those that the effect makes too large for a texture.
    std::map<int, FontGlyph> smaller_glyphs;
    std::vector<Texture> textures;
    Colourb colour{255, 255, 255, 255};
};

} // namespace Folio::Core
