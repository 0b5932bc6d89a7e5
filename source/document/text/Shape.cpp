#include "document/text/Shape.h"

#include "document/values/Types.h"

#include <fribidi.h>

#include <algorithm>
#include <vector>

namespace fribidixx {

using Folio::Core::word;
using Folio::Core::WString;

namespace {

constexpr word first_right_to_left = 0x0590;
/// Stands where a ligature took the place of two letters.
constexpr FriBidiChar filler = 0xFEFF;

constexpr FriBidiChar lam = 0x0644;
constexpr FriBidiChar shadda = 0x0651;

/// Lam and Alef are joined only as neighbours, so the vowel of the Lam goes behind both.
void PutAlefNextToLam(std::vector<FriBidiChar>& characters)
{
    const auto is_mark = [](FriBidiChar character) { return fribidi_get_bidi_type(character) == FRIBIDI_TYPE_NSM; };
    const auto is_alef = [](FriBidiChar character) {
        return character == 0x0622 || character == 0x0623 || character == 0x0625 || character == 0x0627;
    };
    const auto end = characters.end();
    for (auto letter = std::find(characters.begin(), end, lam); letter != end; letter = std::find(letter, end, lam)) {
        const auto after = std::find_if_not(++letter, end, is_mark);
        if (after != end && is_alef(*after))
            std::rotate(letter, after, after + 1);
    }
}

/// Marks are drawn from the letter outwards, and Shadda stands next to it: a stroke below Shadda would be another vowel
/// than the one above. Normalised texts name the vowel first.
void PutShaddaFirst(std::vector<FriBidiChar>& characters)
{
    const auto is_vowel = [](FriBidiChar character) {
        return character >= 0x064B && character <= 0x0652 && character != shadda;
    };
    for (size_t i = 1; i < characters.size(); ++i) {
        if (characters[i] == shadda && is_vowel(characters[i - 1]))
            std::swap(characters[i - 1], characters[i]);
    }
}

bool IsLeftToRight(const WString& text)
{
    const word* begin = text.CString();
    return std::all_of(begin, begin + text.Length(), [](word character) { return character < first_right_to_left; });
}

/// The characters of a text as FriBidi takes them, and in which direction each runs.
struct Paragraph {
    Paragraph(const WString& text, FriBidiParType direction)
        : characters(text.CString(), text.CString() + text.Length()), length(static_cast<int>(text.Length())),
          types(length), levels(length), direction(direction)
    {
    }

    /// As written, a pair of brackets runs like what it encloses. Mirrored ones are taken one by one.
    [[nodiscard]] bool Resolve(Brackets brackets)
    {
        fribidi_get_bidi_types(characters.data(), length, types.data());
        std::vector<FriBidiBracketType> pairs(brackets == Brackets::AS_WRITTEN ? length : 0);
        if (!pairs.empty())
            fribidi_get_bracket_types(characters.data(), length, types.data(), pairs.data());
        return fribidi_get_par_embedding_levels_ex(types.data(), pairs.empty() ? nullptr : pairs.data(), length,
                                                   &direction, levels.data()) != 0;
    }

    std::vector<FriBidiChar> characters;
    FriBidiStrIndex length;
    std::vector<FriBidiCharType> types;
    std::vector<FriBidiLevel> levels; // odd ones run from right to left
    FriBidiParType direction;
};

} // namespace

WString shape(const WString& text, Brackets brackets)
{
    if (IsLeftToRight(text))
        return text;

    Paragraph paragraph(text, FRIBIDI_PAR_LTR);
    auto& [characters, length, types, levels, direction] = paragraph;
    PutAlefNextToLam(characters);
    if (!paragraph.Resolve(brackets))
        return {};

    std::vector<FriBidiArabicProp> joining(length);
    fribidi_get_joining_types(characters.data(), length, joining.data());
    fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
    const FriBidiFlags mirroring = brackets == Brackets::MIRRORED ? FRIBIDI_FLAG_SHAPE_MIRRORING : 0;
    fribidi_shape(mirroring | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joining.data(), characters.data());

    characters.erase(std::remove(characters.begin(), characters.end(), filler), characters.end());
    PutShaddaFirst(characters);
    const std::vector<word> shaped(characters.begin(), characters.end());
    return WString(shaped.data(), shaped.data() + shaped.size());
}

WString mirror(const WString& text)
{
    std::vector<word> mirrored(text.CString(), text.CString() + text.Length());
    for (word& character : mirrored) {
        FriBidiChar other = character;
        fribidi_get_mirror_char(character, &other);
        character = static_cast<word>(other);
    }
    return WString(mirrored.data(), mirrored.data() + mirrored.size());
}

bool startsRightToLeft(const WString& text, bool otherwise)
{
    for (WString::size_type i = 0; i < text.Length(); ++i) {
        const FriBidiCharType type = fribidi_get_bidi_type(text[i]);
        if (FRIBIDI_IS_LETTER(type))
            return FRIBIDI_IS_RTL(type);
    }
    return otherwise;
}

std::vector<Run> split(const WString& line, bool right_to_left)
{
    const std::vector<Run> one_run{{0, static_cast<int>(line.Length()), right_to_left ? 1 : 0}};
    if (line.Empty() || (!right_to_left && IsLeftToRight(line)))
        return one_run;
    Paragraph paragraph(line, right_to_left ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR);
    if (!paragraph.Resolve(Brackets::AS_WRITTEN))
        return one_run;

    const std::vector<FriBidiLevel>& levels = paragraph.levels;
    std::vector<Run> runs;
    for (int i = 0; i < paragraph.length; ++i) {
        if (i == 0 || levels[i] != levels[i - 1])
            runs.push_back({i, i, levels[i]});
        runs.back().end = i + 1;
    }
    // From the innermost level outwards, what is embedded there changes its order.
    for (int level = *std::max_element(levels.begin(), levels.end()); level > 0; --level) {
        const auto is_embedded = [&](const Run& run) { return run.level >= level; };
        for (auto begin = runs.begin(); begin != runs.end();) {
            begin = std::find_if(begin, runs.end(), is_embedded);
            const auto end = std::find_if_not(begin, runs.end(), is_embedded);
            std::reverse(begin, end);
            begin = end;
        }
    }
    return runs;
}

} // namespace fribidixx
