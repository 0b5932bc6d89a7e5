#include "document/text/Shape.h"

#include <fribidi.h>

#include <algorithm>
#include <vector>

namespace fribidixx {
namespace {

constexpr unsigned short first_right_to_left = 0x0590;
/// Stands where a ligature took the place of two letters.
constexpr unsigned short filler = 0xFEFF;

} // namespace

Folio::Core::WString shape(const Folio::Core::WString& text)
{
    const unsigned short* begin = text.CString();
    const unsigned short* end = begin + text.Length();
    if (std::all_of(begin, end, [](unsigned short character) { return character < first_right_to_left; }))
        return text;

    const auto length = static_cast<FriBidiStrIndex>(text.Length());
    std::vector<FriBidiChar> characters(begin, end);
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
    const std::vector<unsigned short> shaped(characters.begin(), characters.end());
    return Folio::Core::WString(shaped.data(), shaped.data() + shaped.size());
}

} // namespace fribidixx
