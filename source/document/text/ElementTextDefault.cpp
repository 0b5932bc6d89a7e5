/*
 * Turns a text into lines and the lines into textured quads. SetText keeps the shaped text;
 * GenerateToken and GenerateLine measure pieces of it through a TokenReader, and AddLine or AddRun
 * store what the layout has placed. Quads are not built until OnRender finds a line in the clip
 * region; geometry_stale and effects_stale then tell it what to renew. Code that changes the
 * lines, the font or the look has to set these flags, or the old quads are drawn again.
 */
#include "document/text/ElementTextDefault.h"

#include "document/elements/Context.h"
#include "document/elements/ElementUtilities.h"
#include "document/style/ElementDefinition.h"
#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/text/FontFaceHandle.h"
#include "document/text/Shape.h"
#include "document/values/Math.h"

#include <algorithm>

namespace Folio::Core {
namespace {

/// With four corners each, that is what the 16-bit indices of a geometry reach.
constexpr size_t maximum_glyphs = 0x10000 / 4;
/// Wider than any page, for lines whose width isn't known yet.
constexpr float unknown_width = 1e6f;

} // namespace

ElementTextDefault::ElementTextDefault(const String& tag) : ElementText(tag) {}

// Text

void ElementTextDefault::SetText(const WString& new_text)
{
    // Where a text is split into runs, only they know which brackets are mirrored.
    WString shaped =
        fribidixx::shape(new_text, is_plain_text ? fribidixx::Brackets::AS_WRITTEN : fribidixx::Brackets::MIRRORED);
    // This comes before the early return because two different texts may be shaped into the same
    // one, and GetRML has to give back the latest.
    unshaped_text = shaped == new_text ? nullptr : std::make_unique<WString>(new_text);
    if (shaped == text)
        return;
    text = std::move(shaped);

    // The new text may have other characters than the font was made for.
    if (GetProperty(FONT_CHARSET)->value.IsText("auto"))
        OnPropertyChange({FONT_CHARSET});
    LayoutMemory::NoteChange(this);
    if (relayout_on_change)
        DirtyLayout();
}

WString ElementTextDefault::GetShownText() const
{
    const TokenReader reader = GetTokenReader();
    TokenReader::Buffer shown;
    for (const word* position = text.CString(); position != GetTextEnd();)
        reader.Read(position, shown, false);
    return WString(shown.data(), shown.data() + shown.size());
}

// Gives back the unshaped text, so that markup which is read in again is shaped only once.
void ElementTextDefault::GetRML(String& content) const
{
    (unshaped_text ? *unshaped_text : text).ToUTF8(content, true);
}

TokenReader ElementTextDefault::GetTokenReader() const
{
    return TokenReader(GetTextEnd(), GetWhitespace(), GetTextTransform());
}

// Layout

bool ElementTextDefault::GenerateToken(float& token_width, int token_begin)
{
    const FontFaceHandle* font = GetFontFaceHandle();
    if (!font || token_begin >= static_cast<int>(text.Length()))
        return false;

    const TokenReader reader = GetTokenReader();
    const word* position = text.CString() + token_begin;
    TokenReader::Buffer token;
    reader.Read(position, token, true);
    token_width = static_cast<float>(font->GetStringWidth(token.data(), token.data() + token.size()));
    return reader.IsRestBlank(position);
}

bool ElementTextDefault::GenerateLine(WString& line, int& line_length, float& line_width, int line_begin,
                                      float maximum_line_width, float right_spacing_width, bool trim_whitespace_prefix)
{
    line.Clear();
    line_length = 0;
    line_width = 0;
    const FontFaceHandle* font = GetFontFaceHandle();
    // Without a font the text counts as finished, with an empty line of length 0.
    if (!font)
        return true;

    const TokenReader reader = GetTokenReader();
    const bool wraps = reader.Wraps() && maximum_line_width >= 0;
    // The last visible token has to leave more room: with a maximum of 100, a right spacing of 10
    // and an adjustment of 5, it may end at 85 at most, an earlier token at 100.
    const auto fits = [&](float width, const word* rest) {
        if (!reader.IsRestBlank(rest))
            return width <= maximum_line_width;
        // What follows without a break has to find room on the line too.
        return width + ElementUtilities::GetUnbreakableAdjustment(this) <=
               maximum_line_width - Math::Max(right_spacing_width, 0.0f);
    };

    const word* const begin = text.CString() + line_begin;
    const word* position = begin;
    TokenReader::Buffer characters;
    TokenReader::End end = TokenReader::TEXT;
    while (position != GetTextEnd() && end != TokenReader::NEWLINE) {
        const word* rest = position;
        const size_t length = characters.size();
        end = reader.Read(rest, characters, length == 0 && trim_whitespace_prefix);
        const int token_width = font->GetStringWidth(characters.data() + length, characters.data() + characters.size(),
                                                     length ? characters[length - 1] : 0);
        const float width = line_width + static_cast<float>(token_width);
        // The first token is taken even if it is too wide, or the line would never advance: a word
        // of 80 in a width of 50 gets a line of its own. A later token that doesn't fit is removed
        // again, and position still stands before it, so the next line can begin there.
        // OPPORTUNITY replaces what the reader returned, because TEXT would report the text as
        // finished.
        if (wraps && length > 0 && !fits(width, rest)) {
            characters.resize(length);
            end = TokenReader::OPPORTUNITY;
            break;
        }
        position = rest;
        line_width = width;
    }

    line = WString(characters.data(), characters.data() + characters.size());
    // Counted in the element's text, not in the line, where white space may have been dropped;
    // line_begin plus line_length is where the next line begins.
    line_length = static_cast<int>(position - begin);
    return end == TokenReader::TEXT;
}

void ElementTextDefault::ClearLines()
{
    lines.clear();
    geometry_stale = true;
}

void ElementTextDefault::AddLine(const Vector2f& line_position, const WString& line)
{
    const bool is_right_to_left = GetDirection() == DIRECTION_RTL;
    if (!is_plain_text)
        return AddRun(line_position, line, is_right_to_left);

    Vector2f position = line_position;
    // The whole text decides the base direction, so its lines agree on it even if one starts with
    // a word of the other direction. The runs are placed from left to right, each moved along by
    // the widths of those before it.
    for (const fribidixx::Run& run : fribidixx::split(line, fribidixx::startsRightToLeft(text, is_right_to_left))) {
        const WString characters = line.Substring(run.begin, run.end - run.begin);
        AddRun(position, characters, run.IsRightToLeft());
        position.x += static_cast<float>(ElementUtilities::GetStringWidth(this, characters));
    }
}

void ElementTextDefault::AddRun(const Vector2f& position, const WString& run, bool right_to_left)
{
    const FontFaceHandle* font = GetFontFaceHandle();
    if (!font)
        return;
    // Lines are stored by their baseline, not their top: with a line height of 20 and a baseline
    // value of 4, it lies 16 below the given position.
    const auto ascent = static_cast<float>(font->GetLineHeight() - font->GetBaseline());
    // SetText leaves the brackets of a plain text as written, so they are mirrored here, run by
    // run; in other texts shape has done it already.
    lines.push_back({is_plain_text && right_to_left ? fribidixx::mirror(run) : run, position + Vector2f(0, ascent),
                     right_to_left, 0});
    geometry_stale = true;
}

bool ElementTextDefault::ShowOnlyBetweenInlineElements() const
{
    return !text.Empty() && GetTokenReader().IsRestBlank(text.CString());
}

// Changes

void ElementTextDefault::OnPropertyChange(const PropertyNameList& changed_properties)
{
    // Other letters may need another font.
    static const PropertyNameList letters{TEXT_TRANSFORM, UNICODE_BIDI};
    // Calls itself once with FONT_CHARSET added; the second call finds it in the list and goes on.
    if (changed_properties.Intersects(letters) && !changed_properties.count(FONT_CHARSET)) {
        PropertyNameList changed = changed_properties;
        changed.insert(FONT_CHARSET);
        OnPropertyChange(changed);
        return;
    }

    if (changed_properties.count(UNICODE_BIDI)) {
        const bool was_plain_text =
            std::exchange(is_plain_text, GetProperty<int>(UNICODE_BIDI) == UNICODE_BIDI_PLAINTEXT);
        // Brackets are treated differently from now on, so the text is shaped again from what was
        // set. A copy is passed because SetText replaces unshaped_text.
        if (is_plain_text != was_plain_text)
            SetText(unshaped_text ? WString(*unshaped_text) : text);
    }

    ElementText::OnPropertyChange(changed_properties);
    static const PropertyNameList look{COLOR, OPACITY, TEXT_DECORATION};
    static const PropertyNameList font{FONT_FAMILY, FONT_CHARSET, FONT_WEIGHT, FONT_STYLE, FONT_SIZE};
    if (changed_properties.Intersects(look))
        geometry_stale = true;
    if (changed_properties.Intersects(font)) {
        geometry.clear(); // the former font may go, with its textures
        geometry_stale = true;
        // The layer configuration was generated by the former font handle, so the new one has to
        // make its own.
        effects_stale = true;
        if (relayout_on_change)
            DirtyLayout();
    }
}

/// Gathers the effects that the ancestors declare; true when others are drawn than before.
bool ElementTextDefault::UpdateFontConfiguration()
{
    effects_stale = false;
    ElementDefinition::FontEffectMap effects;
    for (Element* element = GetParentNode(); element; element = element->GetParentNode()) {
        if (const ElementDefinition* definition = element->GetDefinition())
            definition->GetFontEffects(effects, element->GetActivePseudoClasses());
    }
    const int configuration = GetFontFaceHandle()->GenerateLayerConfiguration(effects);
    return std::exchange(layer_configuration, configuration) != configuration;
}

void ElementTextDefault::OnDetach()
{
    geometry.clear();
}

// Drawing

void ElementTextDefault::OnRender()
{
    const FontFaceHandle* font = GetFontFaceHandle();
    if (!font || lines.empty())
        return;
    const Vector2f translation = GetAbsoluteOffset(Box::CONTENT);
    if (!IsInClipRegion(translation, *font))
        return;

    // Effects are gathered only when stale, and the quads are rebuilt for them only if this yields
    // another configuration.
    if (effects_stale && UpdateFontConfiguration())
        geometry_stale = true;
    if (geometry_stale)
        GenerateGeometry(*font);
    for (GlyphGeometry& group : geometry) {
        for (Geometry& part : group)
            part.Render(translation);
    }
}

bool ElementTextDefault::IsInClipRegion(const Vector2f& translation, const FontFaceHandle& font)
{
    const auto line_height = static_cast<float>(font.GetLineHeight()), descent = static_cast<float>(font.GetBaseline());
    // One visible line is enough to draw all of them. Widths are known only after
    // GenerateGeometry, so until then a line counts as reaching 1e6 to the right.
    return std::any_of(lines.begin(), lines.end(), [&](const Line& line) {
        const Vector2f baseline = translation + line.position;
        return ElementUtilities::IsInClipRegion(*this, baseline - Vector2f(0, line_height),
                                                baseline +
                                                    Vector2f(geometry_stale ? unknown_width : line.width, descent));
    });
}

void ElementTextDefault::GenerateGeometry(const FontFaceHandle& font)
{
    const auto opacity = GetProperty<float>(OPACITY);
    const Colourb colour = GetProperty<Colourb>(COLOR) * opacity;
    const bool is_underlined = GetProperty<int>(TEXT_DECORATION) == TEXT_DECORATION_UNDERLINE;

    geometry_stale = false;
    geometry.clear();
    GlyphGeometry underlines(is_underlined ? 1 : 0);
    size_t glyph_count = 0;
    for (Line& line : lines) {
        glyph_count += line.text.Length();
        // Each character counts as a glyph: lines of 10000 and 7000 characters make 17000, above
        // 16384, so the second begins a new group with its count at 7000.
        if (geometry.empty() || glyph_count > maximum_glyphs) {
            geometry.emplace_back();
            glyph_count = line.text.Length();
        }
        const int width = font.GenerateString(geometry.back(), line.text, line.position, colour, layer_configuration,
                                              line.right_to_left, opacity);
        line.width = static_cast<float>(width);
        if (is_underlined)
            font.GenerateLine(underlines[0], line.position, width, Font::UNDERLINE, colour);
    }
    // As the last group, the underlines are drawn after the glyphs; the group is empty when
    // nothing is underlined.
    geometry.push_back(std::move(underlines));

    for (GlyphGeometry& group : geometry) {
        for (Geometry& part : group)
            part.SetHostElement(this);
    }
}

} // namespace Folio::Core
