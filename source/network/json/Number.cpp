#include "network/json/Number.h"

#include <charconv>

namespace json {
namespace {

template <class Number>
bool read(std::string_view text, Number& number)
{
    // The standard function knows the minus only.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-')
        text.remove_prefix(1);
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number);
    return result.ec == std::errc() && result.ptr == end;
}

} // namespace

bool readWhole(std::string_view text, int& number)
{
    return read(text, number);
}

bool readWhole(std::string_view text, double& number)
{
    // "nan(...)" is C's, not JSON's.
    return text.find('(') == text.npos && read(text, number);
}

} // namespace json
