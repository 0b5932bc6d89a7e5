#pragma once

#include "document/text/Font.h"
#include "document/text/FontGlyph.h"
#include "document/text/UnicodeRange.h"
#include "document/values/Colour.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"
#include "document/values/Types.h"
#include "document/values/Vector2.h"
#include "document/values/WString.h"

#include <map>
#include <memory>
#include <vector>

class OpenType;
struct FT_FaceRec_;
struct FT_GlyphSlotRec_;
struct FT_SizeRec_;

namespace Folio::Core {

class FontEffect;
class FontFaceLayer;
class Geometry;

/// One font face at one size, for one set of characters. Measures text and turns it into quads.
///
/// Everything it answers is in document units. All glyphs are drawn once, when the handle is made; from then on a text
/// costs an array index and a kerning pair a character, and no memory. Characters outside the set are left out.
class FontFaceHandle : public ReferenceCountable {
public:
    FontFaceHandle();
    ~FontFaceHandle() noexcept(false) override;

    /// Face and layout tables must outlive every use of the handle. What the face lacks is copied from the substitute,
    /// a handle of the same size with the same characters or more.
    bool Initialise(FT_FaceRec_* face, const OpenType& open_type, const String& charset, int size,
                    const FontFaceHandle* substitute);
    /// For a face that goes before its handles.
    void ForgetFace()
    {
        face_size.release();
        drawing_size.release();
    }

    int GetSize() const { return size; }
    int GetCharacterWidth() const { return character_width; }
    int GetXHeight() const { return x_height; }
    int GetLineHeight() const { return line_height; }
    /// From the bottom of a line up to the baseline.
    int GetBaseline() const { return baseline; }

    const UnicodeRangeList& GetCharset() const { return charset; }
    const String& GetRawCharset() const { return raw_charset; }
    /// The first one stands for all characters without a glyph.
    const std::vector<FontGlyph>& GetGlyphs() const { return glyphs; }

    /// The text with all ligatures of the face, also those that this handle has no glyph for: what a text needs is
    /// found out with it.
    WString Subst(const WString& string) const;
    int GetStringWidth(const WString& string, word prior_character = 0) const;
    int GetStringWidth(const word* string, const word* end, word prior_character = 0) const;

    /// Appends a line of text, whose left end on the baseline is given. Answers its width. Effects have colours of
    /// their own, so they take the opacity by itself.
    int GenerateString(std::vector<Geometry>& geometry, const WString& string, const Vector2f& position,
                       const Colourb& colour, int layer_configuration_index, bool right_to_left,
                       float effect_opacity = 1) const;
    /// Appends a line below, through or above a text, which starts at the position on the baseline.
    void GenerateLine(Geometry& geometry, const Vector2f& position, int width, Font::Line kind,
                      const Colourb& colour) const;
    /// The effects that are drawn with a text, as a number for `GenerateString`; 0 draws the text alone.
    int GenerateLayerConfiguration(const std::map<String, FontEffect*>& font_effects);

protected:
    void OnReferenceDeactivate() override;

private:
    struct SizeCloser {
        void operator()(FT_SizeRec_* size) const;
    };
    using FaceSize = std::unique_ptr<FT_SizeRec_, SizeCloser>;
    /// What the face was last asked about two neighbours.
    struct KerningPair {
        unsigned int characters = 0;
        int kerning = 0;
    };
    struct PlacedGlyph;
    using LayerConfiguration = std::vector<FontFaceLayer*>;

    FaceSize OpenSize(float pixels_per_unit) const;
    void BuildGlyphs();
    void BuildGlyph(word character);
    void TakePicture(FontGlyph& glyph, const FT_GlyphSlotRec_& slot) const;
    void TakeMissingGlyphs(const FontFaceHandle& substitute);
    void FindLigatures();
    void GenerateMetrics();
    FontGlyph& AddGlyph(word character);

    const FontGlyph& GetGlyph(word character) const
    {
        return glyphs[character < glyph_numbers.size() ? glyph_numbers[character] : 0];
    }
    template <typename Visitor>
    void ForEachGlyph(const word* text, const word* end, Visitor visit) const;
    int GetKerning(word left, word right) const;
    int AskForKerning(word left, word right) const;
    template <typename GlyphList>
    int PlaceGlyphs(GlyphList& placed, const WString& string, Vector2f position, bool right_to_left) const;

    FontFaceLayer* GenerateLayer(FontEffect* effect);

    FT_FaceRec_* face = nullptr;
    FaceSize face_size;    // that the layout goes by
    FaceSize drawing_size; // that the screen shows
    const OpenType* open_type = nullptr;

    std::vector<FontGlyph> glyphs;
    std::vector<word> glyph_numbers; // by character
    mutable std::vector<KerningPair> kerning_pairs;

    FontFaceLayer* base_layer = nullptr;
    std::map<const FontEffect*, std::unique_ptr<FontFaceLayer>> layers;
    std::map<String, FontFaceLayer*> shared_layers;
    std::vector<LayerConfiguration> layer_configurations;

    int size = 0;
    int character_width = 0;
    int x_height = 0;
    int line_height = 0;
    int baseline = 0;
    float underline_position = 0;
    float underline_thickness = 0;
    String raw_charset;
    UnicodeRangeList charset;
};

} // namespace Folio::Core
