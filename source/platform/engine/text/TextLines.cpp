/*
 * Splits a text at its line feeds into paragraphs, breaks each to the given width and shapes the
 * lines into placed glyphs. FriBidi supplies character types and the direction of a paragraph, and
 * Raqm orders and shapes the glyphs. A paragraph is shaped once as a whole to measure its
 * characters, then once more for each line, so the letters at a break get the forms that fit
 * there. The font must already have its size.
 */
#include "platform/engine/text/TextLines.h"

#include "platform/package/Unicode.h"

#include <algorithm>
#include <fribidi.h>
#include <memory>
#include <raqm.h>

namespace pelio2d {

namespace {

using Characters = std::u32string;

constexpr int loadFlags = FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP;

// A no-break space is missing here, so it never offers a break.
bool isBlank(char32_t character)
{
    return character == ' ' || character == '\t' || character == 0x3000 || character == 0x200b;
}

/// Chinese characters and the punctuation between them stand without blanks.
bool isIdeographic(char32_t character)
{
    // Japanese kana fall into the first range, but Korean syllables lie outside all of them and so
    // break at blanks.
    return (character >= 0x2e80 && character < 0xa4d0) || (character >= 0xf900 && character < 0xfb00) ||
           (character >= 0xff00 && character < 0xfff0) || (character >= 0x20000 && character < 0x40000);
}

bool mayBreakBetween(char32_t before, char32_t after)
{
    static const Characters closing = U"、。，．：；？！）］｝〉》」』】〕”’…,.:;?!)]}%";
    static const Characters opening = U"（［｛〈《「『【〔“‘([{";
    // Tested first, so that a run of blanks stays at the end of its line, where it can be cut off.
    // Between ideographs a break is allowed, but not before 。 or after （.
    if (isBlank(after))
        return false;
    if (isBlank(before) || before == '-')
        return true;
    return (isIdeographic(before) || isIdeographic(after)) && closing.find(after) == closing.npos &&
           opening.find(before) == opening.npos;
}

class Paragraph {
public:
    Paragraph(Font& font, Characters text) : _font(font), _text(std::move(text))
    {
        _types.resize(_text.size());
        fribidi_get_bidi_types(points(0), _text.size(), _types.data());
        // Found once for the whole paragraph, so a line that happens to begin with a foreign word
        // keeps the direction of the others.
        _rightToLeft = fribidi_get_par_direction(_types.data(), _types.size()) == FRIBIDI_PAR_RTL;
    }

    void breakInto(std::vector<TextLine>& lines, float width) const
    {
        // An empty paragraph still yields a line without glyphs, which keeps its height in the
        // label.
        if (width <= 0 || _text.empty()) {
            lines.push_back(shape(0, _text.size()));
            return;
        }
        std::vector<float> advances = measure();
        size_t begin = 0;
        do {
            size_t end = lineEnd(advances, begin, width), shown = end;
            // Blanks at the end are left out, or they would shift centred and right-aligned lines.
            // The next line still begins after them.
            while (shown > begin && isBlank(_text[shown - 1]))
                --shown;
            lines.push_back(shape(begin, shown));
            begin = end;
        } while (begin < _text.size());
    }

private:
    const uint32_t* points(size_t begin) const { return reinterpret_cast<const uint32_t*>(_text.data() + begin); }

    // With characters 10 wide and a width of 50, "aaa bbb" overflows at the second b and breaks
    // before the first, while "aaabbb" has no such chance and breaks after five letters. The
    // result always lies beyond `begin`, so the caller's loop ends even when one character is
    // wider than the line.
    size_t lineEnd(const std::vector<float>& advances, size_t begin, float width) const
    {
        float filled = 0;
        size_t lastChance = begin;
        for (size_t at = begin; at < _text.size(); ++at) {
            if (at > begin && mayBreakBetween(_text[at - 1], _text[at]))
                lastChance = at;
            filled += advances[at];
            // Half a pixel forgives rounding: a box as wide as the text holds it.
            if (filled > width + 0.5f && !isBlank(_text[at]) && at > begin)
                return lastChance > begin ? lastChance : at;
        }
        return _text.size();
    }

    // Hands over the glyphs from left to right as they are shown. Their clusters count from
    // `begin`, so callers must add it to reach the paragraph's characters. If the layout fails,
    // `use` is never called.
    template <class Use>
    void shapeWith(size_t begin, size_t end, Use use) const
    {
        if (begin == end)
            return;
        std::unique_ptr<raqm_t, decltype(&raqm_destroy)> shaper(raqm_create(), raqm_destroy);
        raqm_set_text(shaper.get(), points(begin), end - begin);
        raqm_set_par_direction(shaper.get(), _rightToLeft ? RAQM_DIRECTION_RTL : RAQM_DIRECTION_LTR);
        raqm_set_freetype_load_flags(shaper.get(), loadFlags);
        // Each character gets its own face, so one line can mix several fonts of the chain.
        for (size_t at = begin; at < end; ++at)
            raqm_set_freetype_face_range(shaper.get(), _font.faceFor(_text[at]), at - begin, 1);
        if (!raqm_layout(shaper.get()))
            return;
        size_t count = 0;
        raqm_glyph_t* glyphs = raqm_get_glyphs(shaper.get(), &count);
        // Letters and the marks on them are one cluster, in which only the letter, the last, should move the pen.
        for (size_t at = 1; at < count; ++at)
            if (glyphs[at].cluster == glyphs[at - 1].cluster && isArabic(begin + glyphs[at].cluster) &&
                glyphs[at].x_advance && glyphs[at - 1].x_advance)
                putOn(glyphs[at], glyphs[at - 1]);
        std::for_each(glyphs, glyphs + count, use);
    }

    // Hebrew letters have another type and do not count as joined.
    bool isArabic(size_t at) const { return _types[at] == FRIBIDI_TYPE_AL; }

    /// Some fonts have signs for two vowel marks that stand beside the letter and tear the word apart.
    static void putOn(const raqm_glyph_t& letter, raqm_glyph_t& mark)
    {
        // Returns a copy, since loading the second glyph of the same face overwrites the metrics
        // of the first.
        const auto box = [](const raqm_glyph_t& glyph) {
            FT_Load_Glyph(glyph.ftface, glyph.index, loadFlags);
            return glyph.ftface->glyph->metrics;
        };
        const FT_Glyph_Metrics above = box(mark), below = box(letter);
        // Lifts the mark until its lower edge is a quarter of its height above the letter. With
        // the letter's top at 640 and a mark from 300 to 500, that is 640 - 300 + 50 = 390. A mark
        // that is high enough stays.
        const long air = below.horiBearingY - (above.horiBearingY - above.height) + above.height / 4;
        mark.x_offset += (letter.x_advance - mark.x_advance) / 2;
        mark.y_offset += std::max(air, 0l);
        mark.x_advance = 0;
    }

    /// How far each character moves the pen.
    std::vector<float> measure() const
    {
        std::vector<float> advances(_text.size());
        // Glyphs of one cluster add up on its first character; the others keep 0.
        shapeWith(0, _text.size(),
                  [&](const raqm_glyph_t& glyph) { advances[glyph.cluster] += glyph.x_advance / 64.f; });
        return advances;
    }

    TextLine shape(size_t begin, size_t end) const
    {
        TextLine line;
        shapeWith(begin, end, [&](const raqm_glyph_t& glyph) {
            Vec2 offset(glyph.x_offset / 64.f, glyph.y_offset / 64.f);
            line.glyphs.push_back(
                {glyph.ftface, glyph.index, Vec2(line.width, 0) + offset, isArabic(begin + glyph.cluster)});
            line.width += glyph.x_advance / 64.f;
        });
        line.hasMarks = std::count(_types.begin() + begin, _types.begin() + end, FRIBIDI_TYPE_NSM) > 0;
        return line;
    }

    Font& _font;
    Characters _text;
    std::vector<FriBidiCharType> _types;
    bool _rightToLeft = false;
};

} // namespace

std::vector<TextLine> layOutText(Font& font, const std::string& text, float width)
{
    Characters characters = toUtf32(text);
    characters.erase(std::remove(characters.begin(), characters.end(), U'\r'), characters.end());
    std::replace(characters.begin(), characters.end(), U'\t', U' ');

    std::vector<TextLine> lines;
    // The end itself counts as a beginning, so "a" with a line feed after it gives two lines, and
    // an empty text gives one.
    for (size_t begin = 0; begin <= characters.size();) {
        size_t end = std::min(characters.find(U'\n', begin), characters.size());
        Paragraph(font, characters.substr(begin, end - begin)).breakInto(lines, width);
        begin = end + 1;
    }
    return lines;
}

} // namespace pelio2d
