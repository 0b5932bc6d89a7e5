#include "document/text/Shape.h"

#include <fribidi.h>

#include <algorithm>
#include <vector>

namespace fribidixx {
namespace {

constexpr unsigned short first_right_to_left = 0x0590;
/// Stands where a ligature took the place of two letters.
constexpr unsigned short filler = 0xFEFF;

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

} // namespace

Folio::Core::WString shape(const Folio::Core::WString& text)
{
    const unsigned short* begin = text.CString();
    const unsigned short* end = begin + text.Length();
    if (std::all_of(begin, end, [](unsigned short character) { return character < first_right_to_left; }))
        return text;

    const auto length = static_cast<FriBidiStrIndex>(text.Length());
    std::vector<FriBidiChar> characters(begin, end);
    PutAlefNextToLam(characters);
    std::vector<FriBidiCharType> types(length);
    fribidi_get_bidi_types(characters.data(), length, types.data());

    std::vector<FriBidiLevel> levels(length);
    FriBidiParType direction = FRIBIDI_PAR_LTR;
    if (!fribidi_get_par_embedding_levels_ex(types.data(), nullptr, length, &direction, levels.data()))
        return {};

    std::vector<FriBidiArabicProp> joining(length);
    fribidi_get_joining_types(characters.data(), length, joining.data());
    fribidi_join_arabic(types.data(), length, levels.data(), joining.data());
    fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, levels.data(), length, joining.data(),
                  characters.data());

    characters.erase(std::remove(characters.begin(), characters.end(), filler), characters.end());
    PutShaddaFirst(characters);
    const std::vector<unsigned short> shaped(characters.begin(), characters.end());
    return Folio::Core::WString(shaped.data(), shaped.data() + shaped.size());
}

} // namespace fribidixx
