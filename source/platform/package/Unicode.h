#pragma once

#include <string>

namespace pelio2d {

/// Broken bytes and lone surrogates become U+FFFD.
std::u32string toUtf32(const std::string& text);
std::u16string toUtf16(const std::string& text);
std::string toUtf8(const char16_t* units, size_t count);

/// Whether a byte of UTF-8 text is the first of a character.
constexpr bool startsCharacter(char byte)
{
    return (byte & 0xC0) != 0x80;
}

/// The index of the last character's first byte; 0 in an empty text.
inline size_t lastCharacterStart(const std::string& text)
{
    size_t index = text.size();
    while (index > 0 && !startsCharacter(text[--index])) {
    }
    return index;
}

} // namespace pelio2d
