/*
 * Maps characters to key codes and back through one table, where a character's index plus
 * `firstCode` is its code.
 */
#include "platform/engine/input/KeyCode.h"

#include <string_view>

namespace pelio2d {

namespace {

constexpr int firstCode = 59;
// In the order of their codes, without a gap.
constexpr std::u32string_view characters = U" !\"#$%^&'()*+,-./0123456789:;<=>?@"
                                           U"ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]_`"
                                           U"abcdefghijklmnopqrstuvwxyz{|}~\u20AC\u00A3\u00A5";
static_assert(characters.size() == 156 - firstCode + 1);

} // namespace

int keyCodeOf(char32_t character)
{
    // The space at index 0 gives 59, and 'A' at index 34 gives 93.
    const size_t place = characters.find(character);
    return place == characters.npos ? int(KeyCode::None) : firstCode + int(place);
}

char32_t characterOf(int code)
{
    // The lower bound is tested first, so the unsigned difference can't wrap.
    return code >= firstCode && size_t(code - firstCode) < characters.size() ? characters[code - firstCode] : 0;
}

} // namespace pelio2d
