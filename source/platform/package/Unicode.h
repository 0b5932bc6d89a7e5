#pragma once

#include <string>

namespace pelio2d {

/// Broken bytes and lone surrogates become U+FFFD.
std::u32string toUtf32(const std::string& text);
std::u16string toUtf16(const std::string& text);
std::string toUtf8(const char16_t* units, size_t count);

} // namespace pelio2d
