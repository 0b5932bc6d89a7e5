/*
 * Converts between UTF-8, UTF-32 and UTF-16 without a way to fail: malformed input turns into
 * U+FFFD and the scan goes on. Both readers of UTF-8 step through the text with one decoder that
 * checks each sequence and moves the position itself; the way back joins surrogate pairs first and
 * then encodes each code point.
 */
#include "platform/package/Unicode.h"

#include <cstdint>

namespace pelio2d {
namespace {

constexpr char32_t replacement = 0xFFFD;

/// The code point at `at`, which moves behind it; behind one byte only when the sequence is broken.
char32_t nextCodePoint(const std::string& text, size_t& at)
{
    // Past the end it gives 0, which is no continuation byte, so a sequence cut short by the end
    // of the text fails the check in the loop.
    const auto byte = [&](size_t index) { return index < text.size() ? uint8_t(text[index]) : 0; };
    const uint8_t lead = byte(at++);
    if (lead < 0x80)
        return lead;
    const int following = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    // Leaves the payload bits of the lead. For E2 82 AC two bytes follow, so the mask is 0x0F and
    // the point grows from 2 over 0x82 to 0x20AC.
    char32_t point = lead & (0x3F >> following);
    for (int i = 0; i < following; i++) {
        if ((byte(at + size_t(i)) & 0xC0) != 0x80)
            return replacement;
        point = point << 6 | (byte(at + size_t(i)) & 0x3F);
    }
    const bool surrogate = point >= 0xD800 && point < 0xE000;
    // A stray continuation byte was taken for a two-byte lead above and is refused here, as are
    // overlong forms: C0 80 gives 0, below 0x80. `at` is still just behind the lead, so the next
    // call looks at the following bytes anew.
    if (lead < 0xC0 || lead > 0xF7 || point < smallest[following] || point > 0x10FFFF || surrogate)
        return replacement;
    at += size_t(following);
    return point;
}

void append(std::string& text, char32_t point)
{
    if (point < 0x80) {
        text += char(point);
        return;
    }
    const int following = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    constexpr uint8_t leads[] = {0, 0xC0, 0xE0, 0xF0};
    text += char(leads[following] | point >> 6 * following);
    for (int i = following - 1; i >= 0; i--)
        text += char(0x80 | (point >> 6 * i & 0x3F));
}

} // namespace

std::u32string toUtf32(const std::string& text)
{
    std::u32string characters;
    for (size_t at = 0; at < text.size();)
        characters += nextCodePoint(text, at);
    return characters;
}

std::u16string toUtf16(const std::string& text)
{
    std::u16string units;
    units.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t point = nextCodePoint(text, at);
        if (point < 0x10000) {
            units += char16_t(point);
        } else {
            units += char16_t(0xD800 + ((point - 0x10000) >> 10));
            // 0x10000 has no bits in the lower ten, so nothing is subtracted here: 0x1F600 gives
            // D83D and DE00.
            units += char16_t(0xDC00 + (point & 0x3FF));
        }
    }
    return units;
}

std::string toUtf8(const char16_t* units, size_t count)
{
    std::string text;
    text.reserve(count);
    for (size_t i = 0; i < count; i++) {
        const char32_t unit = units[i];
        const bool high = unit >= 0xD800 && unit < 0xDC00;
        if (high && i + 1 < count && units[i + 1] >= 0xDC00 && units[i + 1] < 0xE000)
            append(text, 0x10000 + ((unit - 0xD800) << 10) + (units[++i] - 0xDC00u));
        else
            append(text, unit >= 0xD800 && unit < 0xE000 ? replacement : unit);
    }
    return text;
}

} // namespace pelio2d
