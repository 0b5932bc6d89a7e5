#include "document/text/FontFaceHandle.h"

#include "document/render/Geometry.h"
#include "document/text/FontEffect.h"
#include "document/text/FontFaceLayer.h"
#include "document/text/MarkPlacer.h"
#include "document/text/OpenType.h"
#include "document/values/Log.h"
#include "document/values/Math.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_SIZES_H

#include <boost/container/small_vector.hpp>

#include <algorithm>
#include <cstring>

namespace Folio::Core {
namespace {

constexpr unsigned int first_character = 32;
constexpr unsigned int last_character = 0xFFFF;
constexpr size_t remembered_kerning_pairs = 4096;
/// Letters of this size are higher than a page.
constexpr int largest_size = 1024;

/// FreeType counts in 1/64 pixels. No length of a font, however damaged, may overflow the widths of lines.
int WholePixels(FT_Pos position)
{
    constexpr FT_Pos longest = 0x7FFF;
    return static_cast<int>(std::clamp(position >> 6, -longest, longest));
}

float GetRoom(const FT_Glyph_Metrics& metrics)
{
    return FontFaceLayer::GetRoom(Vector2i(WholePixels(metrics.width), WholePixels(metrics.height)));
}

int ToDocument(int pixels)
{
    return static_cast<int>(static_cast<float>(pixels) * (1 / Font::scale));
}

const char* Text(const char* name)
{
    return name ? name : "";
}

} // namespace

struct FontFaceHandle::PlacedGlyph {
    size_t number;
    Vector2f position;
};

FontFaceHandle::FontFaceHandle() = default;
FontFaceHandle::~FontFaceHandle() noexcept(false) = default;

void FontFaceHandle::SizeCloser::operator()(FT_SizeRec_* size) const
{
    FT_Done_Size(size);
}

void FontFaceHandle::OnReferenceDeactivate()
{
    delete this;
}

// Glyphs and metrics

bool FontFaceHandle::Initialise(FT_FaceRec_* new_face, const OpenType& layout_tables, const String& charset_text,
                                int new_size, const FontFaceHandle* substitute)
{
    size = std::clamp(new_size, -largest_size, largest_size);
    if (size != new_size)
        Log::Message(Log::Warning, "The font size %d is limited to %d.", new_size, size);
    open_type = &layout_tables;
    raw_charset = charset_text;
    if (!UnicodeRange::BuildList(charset, raw_charset)) {
        Log::Message(Log::Error, "Invalid font charset '%s'.", raw_charset.CString());
        return false;
    }

    face = new_face;
    face_size = OpenSize(Font::scale);
    drawing_size = OpenSize(Font::resolution);
    if (!face_size || !drawing_size)
        return false;
    if (FT_HAS_KERNING(face))
        kerning_pairs.resize(remembered_kerning_pairs);

    BuildGlyphs();
    if (substitute)
        TakeMissingGlyphs(*substitute);
    FindLigatures();
    GenerateMetrics();
    base_layer = GenerateLayer(nullptr);
    layer_configurations.push_back({base_layer});
    return true;
}

/// Handles share the face, so each keeps its own sizes there.
FontFaceHandle::FaceSize FontFaceHandle::OpenSize(float pixels_per_unit) const
{
    const auto height = static_cast<FT_F26Dot6>(static_cast<float>(size * 64) * pixels_per_unit);
    FT_Size new_size = nullptr;
    FT_New_Size(face, &new_size);
    FaceSize opened(new_size);
    if (opened && FT_Activate_Size(new_size) == 0 && FT_Set_Char_Size(face, 0, height, 0, 0) == 0)
        return opened;
    Log::Message(Log::Error, "Unable to set the character size '%d' on the font face '%s %s'.", size,
                 Text(face->family_name), Text(face->style_name));
    return nullptr;
}

void FontFaceHandle::BuildGlyphs()
{
    glyphs.resize(1);
    for (const UnicodeRange& range : charset) {
        const unsigned int end = std::min(range.max_codepoint, last_character);
        for (unsigned int character = std::max(range.min_codepoint, first_character); character <= end; ++character)
            BuildGlyph(static_cast<word>(character));
    }
}

void FontFaceHandle::BuildGlyph(word character)
{
    const unsigned int index = open_type->GetGlyph(character);
    if (!index || GetGlyph(character).character)
        return;

    const auto report = [&](const char* action, FT_Error error) {
        Log::Message(Log::Warning, "Unable to %s glyph for character '%u' on the font face '%s %s'; error code: %d.",
                     action, static_cast<unsigned int>(character), Text(face->family_name), Text(face->style_name),
                     error);
    };
    const auto load = [&](const FaceSize& used_size) {
        FT_Activate_Size(used_size.get());
        return FT_Load_Glyph(face, index, FT_LOAD_DEFAULT);
    };
    if (const FT_Error error = load(face_size))
        return report("load", error);
    const FT_Glyph_Metrics measures = face->glyph->metrics;
    if (Font::resolution != Font::scale) {
        if (const FT_Error error = load(drawing_size))
            return report("load", error);
    }

    float resolution = Font::resolution;
    FaceSize smaller_size;
    // Hinting rounds, so that the first size may still be too large.
    for (int attempt = 0; attempt < 3 && GetRoom(face->glyph->metrics) < 1; ++attempt) {
        resolution *= GetRoom(face->glyph->metrics) * 0.998f;
        smaller_size = OpenSize(resolution);
        if (!smaller_size)
            return;
        if (const FT_Error error = load(smaller_size))
            return report("load", error);
    }
    // A damaged font's glyph can be as large as the memory.
    if (GetRoom(face->glyph->metrics) >= 1) {
        if (const FT_Error error = FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL))
            return report("render", error);
    }

    FontGlyph& glyph = AddGlyph(character);
    glyph.character = character;
    glyph.is_mark = open_type->IsMark(character);
    glyph.size = Vector2i(ToDocument(WholePixels(measures.width)), ToDocument(WholePixels(measures.height)));
    glyph.advance = ToDocument(WholePixels(measures.horiAdvance));
    glyph.resolution = resolution;
    TakePicture(glyph, *face->glyph);
}

FontGlyph& FontFaceHandle::AddGlyph(word character)
{
    if (character >= glyph_numbers.size())
        glyph_numbers.resize(character + 1);
    word& number = glyph_numbers[character];
    if (!number) {
        number = static_cast<word>(glyphs.size());
        glyphs.emplace_back();
    }
    return glyphs[number];
}

void FontFaceHandle::TakePicture(FontGlyph& glyph, const FT_GlyphSlotRec_& slot) const
{
    const FT_Glyph_Metrics& metrics = slot.metrics;
    glyph.bitmap_offset = Vector2i(WholePixels(metrics.horiBearingX), WholePixels(metrics.horiBearingY));
    if (slot.format != FT_GLYPH_FORMAT_BITMAP) {
        glyph.bitmap_size = Vector2i(WholePixels(metrics.width), WholePixels(metrics.height));
        return;
    }
    const FT_Bitmap& bitmap = slot.bitmap;
    const auto width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    if (width * height == 0)
        return;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY && bitmap.pixel_mode != FT_PIXEL_MODE_MONO) {
        Log::Message(Log::Warning, "Unable to render glyph on the font face '%s %s'; unsupported pixel mode (%d).",
                     Text(face->family_name), Text(face->style_name), bitmap.pixel_mode);
        return;
    }

    glyph.bitmap_size = Vector2i(width, height);
    glyph.bitmap = std::make_unique<byte[]>(width * height);
    for (int y = 0; y < height; ++y) {
        const byte* source = bitmap.buffer + y * bitmap.pitch;
        byte* row = &glyph.bitmap[y * width];
        if (bitmap.pixel_mode == FT_PIXEL_MODE_GRAY) {
            std::memcpy(row, source, width);
        } else {
            for (int x = 0; x < width; ++x)
                row[x] = source[x / 8] & (0x80 >> x % 8) ? 255 : 0;
        }
    }
}

void FontFaceHandle::TakeMissingGlyphs(const FontFaceHandle& substitute)
{
    for (const FontGlyph& glyph : substitute.glyphs) {
        const UnicodeRange character(glyph.character, glyph.character);
        if (!glyph.character || GetGlyph(glyph.character).character || !character.IsContained(charset))
            continue;
        FontGlyph& taken = AddGlyph(glyph.character) = glyph;
        // Ligatures are those of this face.
        taken.begins_ligature = false;
    }
}

/// A ligature without a glyph would swallow its letters.
void FontFaceHandle::FindLigatures()
{
    for (const auto& [first, table] : open_type->GetLigatures()) {
        const bool is_usable = std::any_of(table.begin(), table.end(), [this](const auto& ligature) {
            return GetGlyph(ligature.second).character != 0;
        });
        if (is_usable)
            AddGlyph(first).begins_ligature = true;
    }
}

void FontFaceHandle::GenerateMetrics()
{
    const FT_Size_Metrics& metrics = face_size->metrics;
    const float to_document = 1 / Font::scale;
    line_height = ToDocument(WholePixels(metrics.height));
    baseline = static_cast<int>(static_cast<float>(line_height) -
                                static_cast<float>(WholePixels(metrics.ascender)) * to_document);

    const auto scaled = [&](FT_Short design_units) {
        return static_cast<float>(FT_MulFix(design_units, metrics.y_scale)) * to_document / 64;
    };
    underline_position = scaled(face->underline_position);
    underline_thickness = std::max(scaled(face->underline_thickness), 1.0f);

    int sum = 0, count = 0;
    for (const FontGlyph& glyph : glyphs) {
        sum += glyph.advance / 2;
        count += glyph.advance != 0;
    }
    character_width = count ? static_cast<int>(static_cast<float>(sum) / (static_cast<float>(count) * 0.9f)) : 0;

    FT_Activate_Size(face_size.get());
    if (FT_Load_Glyph(face, FT_Get_Char_Index(face, 'x'), FT_LOAD_DEFAULT) == 0)
        x_height = ToDocument(WholePixels(face->glyph->metrics.height));
}

// Measuring

/// With the ligatures that have a glyph here.
template <typename Visitor>
void FontFaceHandle::ForEachGlyph(const word* text, const word* end, Visitor visit) const
{
    const auto is_available = [this](word character) { return GetGlyph(character).character != 0; };
    while (text != end) {
        const FontGlyph& glyph = GetGlyph(*text);
        const OpenType::Match match =
            glyph.begins_ligature ? open_type->FindLigature(text, end, is_available) : OpenType::Match();
        visit(match.ligature ? GetGlyph(match.ligature) : glyph);
        ++text;
        for (int i = 0; i < match.marks; ++i)
            visit(GetGlyph(*text++));
        text += match.components;
    }
}

WString FontFaceHandle::Subst(const WString& string) const
{
    if (!open_type)
        return string;

    std::vector<word> substituted;
    const word* text = string.CString();
    const word* const end = text + string.Length();
    while (text != end) {
        const OpenType::Match match = open_type->FindLigature(text, end, [](word) { return true; });
        substituted.push_back(match.ligature ? match.ligature : *text);
        ++text;
        substituted.insert(substituted.end(), text, text + match.marks);
        text += match.marks + match.components;
    }
    return WString(substituted.data(), substituted.data() + substituted.size());
}

int FontFaceHandle::GetStringWidth(const WString& string, word prior_character) const
{
    return GetStringWidth(string.CString(), string.CString() + string.Length(), prior_character);
}

int FontFaceHandle::GetStringWidth(const word* string, const word* end, word prior_character) const
{
    int width = 0, length = 0;
    ForEachGlyph(string, end, [&](const FontGlyph& glyph) {
        ++length;
        if (!glyph.character)
            return;
        width += GetKerning(prior_character, glyph.character) + glyph.advance;
        prior_character = glyph.character;
    });
    // A text without glyphs still takes room.
    return width ? width : character_width * length;
}

inline int FontFaceHandle::GetKerning(word left, word right) const
{
    if (kerning_pairs.empty() || !left)
        return 0;
    const unsigned int characters = static_cast<unsigned int>(left) << 16 | right;
    KerningPair& pair = kerning_pairs[(left * 67u ^ right) % remembered_kerning_pairs];
    if (pair.characters != characters)
        pair = {characters, AskForKerning(left, right)};
    return pair.kerning;
}

int FontFaceHandle::AskForKerning(word left, word right) const
{
    FT_Activate_Size(face_size.get());
    FT_Vector kerning;
    if (FT_Get_Kerning(face, open_type->GetGlyph(left), open_type->GetGlyph(right), FT_KERNING_DEFAULT, &kerning))
        return 0;
    return static_cast<int>(static_cast<float>(WholePixels(kerning.x)) / Font::scale);
}

// Drawing

int FontFaceHandle::GenerateString(std::vector<Geometry>& geometry, const WString& string, const Vector2f& position,
                                   const Colourb& colour, int layer_configuration_index, bool right_to_left,
                                   float effect_opacity) const
{
    FOLIO_ASSERT(layer_configuration_index >= 0);
    FOLIO_ASSERT(layer_configuration_index < (int)layer_configurations.size());
    if (layer_configuration_index < 0 || layer_configuration_index >= static_cast<int>(layer_configurations.size()))
        return 0;

    boost::container::small_vector<PlacedGlyph, 128> placed;
    const int width = PlaceGlyphs(placed, string, position, right_to_left);

    size_t geometry_count = 0;
    for (const FontFaceLayer* layer : layer_configurations[layer_configuration_index]) {
        const size_t first = geometry_count;
        geometry_count += layer->GetNumTextures();
        if (geometry.size() < geometry_count)
            geometry.resize(geometry_count);
        for (int i = 0; i < layer->GetNumTextures(); ++i)
            geometry[first + i].SetTexture(layer->GetTexture(i));

        Colourb layer_colour = colour;
        if (layer != base_layer) {
            layer_colour = layer->GetColour();
            layer_colour.alpha = (layer_colour * effect_opacity).alpha;
        }
        for (const PlacedGlyph& glyph : placed)
            layer->GenerateGeometry(geometry.data() + first, glyph.number, glyph.position, layer_colour);
    }
    geometry.resize(geometry_count);
    return width;
}

/// A line that runs from right to left takes the same room: its first character stands at the right end.
template <typename GlyphList>
int FontFaceHandle::PlaceGlyphs(GlyphList& placed, const WString& string, Vector2f position, bool right_to_left) const
{
    int pen = 0;
    word prior = 0;
    float letter_pen = 0;
    MarkPlacer marks(*open_type, drawing_size->metrics);
    ForEachGlyph(string.CString(), string.CString() + string.Length(), [&](const FontGlyph& glyph) {
        if (!glyph.character)
            return;
        if (right_to_left)
            pen -= (prior ? GetKerning(glyph.character, prior) : 0) + glyph.advance;
        else
            pen += GetKerning(prior, glyph.character);
        prior = glyph.character;

        Vector2f place(static_cast<float>(pen), 0);
        if (glyph.is_mark && marks.HasLetter()) {
            place = Vector2f(letter_pen, 0) + marks.Place(glyph) / Font::resolution;
        } else if (glyph.advance) {
            marks.SetLetter(glyph);
            letter_pen = place.x;
        }
        placed.push_back({static_cast<size_t>(&glyph - glyphs.data()), place});
        if (!right_to_left)
            pen += glyph.advance;
    });

    const int width = right_to_left ? -pen : pen;
    if (right_to_left)
        position.x += static_cast<float>(width);
    for (PlacedGlyph& glyph : placed)
        glyph.position += position;
    return width;
}

void FontFaceHandle::GenerateLine(Geometry& geometry, const Vector2f& position, int width, Font::Line kind,
                                  const Colourb& colour) const
{
    if (kind == Font::UNDERLINE)
        geometry.AddQuad(Vector2f(position.x, position.y - underline_position),
                         Vector2f(static_cast<float>(width), underline_thickness), colour);
}

// Layers

int FontFaceHandle::GenerateLayerConfiguration(const std::map<String, FontEffect*>& font_effects)
{
    if (font_effects.empty())
        return 0;

    std::vector<FontEffect*> effects;
    for (const auto& [name, effect] : font_effects)
        effects.push_back(effect);
    std::stable_sort(effects.begin(), effects.end(),
                     [](const FontEffect* a, const FontEffect* b) { return a->GetZIndex() < b->GetZIndex(); });

    LayerConfiguration configuration;
    for (FontEffect* effect : effects)
        configuration.push_back(GenerateLayer(effect));
    const auto in_front =
        std::find_if(effects.begin(), effects.end(), [](const FontEffect* effect) { return effect->GetZIndex() >= 0; });
    configuration.insert(configuration.begin() + (in_front - effects.begin()), base_layer);

    const auto known = std::find(layer_configurations.begin(), layer_configurations.end(), configuration);
    const auto index = static_cast<int>(known - layer_configurations.begin());
    if (known == layer_configurations.end())
        layer_configurations.push_back(std::move(configuration));
    return index;
}

FontFaceLayer* FontFaceHandle::GenerateLayer(FontEffect* effect)
{
    std::unique_ptr<FontFaceLayer>& layer = layers[effect];
    if (layer)
        return layer.get();

    layer = std::make_unique<FontFaceLayer>(*this, effect);
    if (!effect) {
        layer->Initialise();
    } else if (!effect->HasUniqueTexture()) {
        layer->InitialiseMoved(*base_layer);
    } else {
        FontFaceLayer*& first_alike = shared_layers[effect->GetName() + ";" + effect->GetGenerationKey()];
        if (first_alike) {
            layer->InitialiseRecoloured(*first_alike);
        } else {
            layer->Initialise();
            first_alike = layer.get();
        }
    }
    return layer.get();
}

} // namespace Folio::Core
