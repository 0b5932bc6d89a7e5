#pragma once

#include <charconv>
#include <optional>
#include <string_view>

namespace httpclient {

inline bool isControl(char byte)
{
    return static_cast<unsigned char>(byte) < 0x20 || byte == 0x7f;
}

inline bool isControlOrSpace(char byte)
{
    return isControl(byte) || byte == ' ';
}

/// Nothing unless the whole text is decimal digits whose number fits the type.
template <class Number>
std::optional<Number> parseDigits(std::string_view text)
{
    Number number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || text.front() == '-')
        return {};
    return number;
}

} // namespace httpclient
