#include "platform/engine/input/KeyCode.h"

#include <string_view>

namespace pelio2d {

int keyCodeOf(char32_t character)
{
    // In the order of their codes, without a gap.
    static constexpr std::u32string_view characters = U" !\"#$%^&'()*+,-./0123456789:;<=>?@"
                                                      U"ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]_`"
                                                      U"abcdefghijklmnopqrstuvwxyz{|}~\u20AC\u00A3\u00A5";
    static_assert(characters.size() == 156 - 59 + 1);
    const size_t place = characters.find(character);
    return place == characters.npos ? int(KeyCode::None) : 59 + int(place);
}

} // namespace pelio2d
