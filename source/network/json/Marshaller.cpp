#include "network/json/Marshaller.h"

#include <cmath>
#include <cstdio>
#include <ostream>

namespace json {
namespace {

void appendUnit(std::string& escaped, unsigned unit)
{
    // Room for the backslash, the "u", four digits and the terminator; a unit must not exceed
    // 0xFFFF.
    char text[7];
    std::snprintf(text, sizeof text, "\\u%04x", unit);
    escaped += text;
}

/// The letter behind the backslash, or 0.
char shortEscape(unsigned char byte)
{
    switch (byte) {
    case '\b':
        return 'b';
    case '\t':
        return 't';
    case '\n':
        return 'n';
    case '\f':
        return 'f';
    case '\r':
        return 'r';
    // JSON would also allow a bare slash; here "a/b" becomes "a\/b".
    case '"':
    case '/':
    case '\\':
        return char(byte);
    default:
        return 0;
    }
}

/// The character at `at`, which moves behind it. Its length is what the first byte says; older UTF-8 had up to six.
unsigned nextCharacter(const std::string& text, size_t& at)
{
    const auto lead = static_cast<unsigned char>(text[at++]);
    const int following = !(lead & 0x20) ? 1 : !(lead & 0x10) ? 2 : !(lead & 0x08) ? 3 : !(lead & 0x04) ? 4 : 5;
    // Checked before the loop reads on, so a text cut off within a character throws instead of
    // running past its end.
    if (text.size() - at < size_t(following))
        throw error("Invalid UTF-8 data");
    // Keeps the payload bits of the first byte. For C3 A9 the mask is 0x1F, leaving 3; the loop
    // then makes 3 << 6 | 0x29, which is 0xE9.
    unsigned point = lead & (0x3Fu >> following);
    for (int i = 0; i < following; i++)
        point = point << 6 | (static_cast<unsigned char>(text[at++]) & 0x3Fu);
    return point;
}

std::string escaped(const std::string& text)
{
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const auto byte = static_cast<unsigned char>(text[at]);
        if (const char letter = shortEscape(byte)) {
            result += '\\';
            result += letter;
            at++;
        } else if (byte < 0x20) {
            appendUnit(result, byte);
            at++;
        } else if (byte < 0x80) {
            result += char(byte);
            at++;
        } else {
            constexpr unsigned replacement = 0xFFFD;
            unsigned point = nextCharacter(text, at);
            // Surrogate pairs reach no further than this, while four bytes can already encode
            // more.
            if (point > 0x10FFFF)
                point = replacement;
            // Such a point needs two units: 0x1F600 becomes D83D and DE00. The low half can skip
            // the subtraction, as 0x10000 has no bits in the lower ten.
            if (point > 0xFFFF) {
                appendUnit(result, 0xD800 + ((point - 0x10000) >> 10));
                appendUnit(result, 0xDC00 + (point & 0x3FF));
            } else {
                appendUnit(result, point);
            }
        }
    }
    return result;
}

} // namespace

// `type` must agree with the real class, since the reference casts throw std::bad_cast otherwise.
void Marshaller::marshall(const Value& value)
{
    // Empty before the first element and a comma afterwards. Each nested call has its own.
    const char* separator = "";
    switch (value.type()) {
    case Type::Array:
        stream << '[';
        for (const Value* element : dynamic_cast<const Array&>(value)) {
            stream << separator;
            marshall(*element);
            separator = ",";
        }
        stream << ']';
        break;
    case Type::Struct:
        stream << '{';
        for (const auto& member : dynamic_cast<const Struct&>(value)) {
            stream << separator;
            writeText(member.first);
            stream << ':';
            marshall(*member.second);
            separator = ",";
        }
        stream << '}';
        break;
    case Type::Bool:
        stream << (dynamic_cast<const Bool&>(value) ? "true" : "false");
        break;
    case Type::Double:
        writeDouble(dynamic_cast<const Double&>(value));
        break;
    case Type::Int:
        stream << static_cast<long long>(dynamic_cast<const Int&>(value));
        break;
    case Type::Null:
        stream << "null";
        break;
    case Type::String:
        writeText(dynamic_cast<const String&>(value));
        break;
    }
}

void Marshaller::writeText(const std::string& text)
{
    stream << '"';
    stream << escaped(text) << '"';
}

void Marshaller::writeDouble(double number)
{
    // Seventeen significant digits bring back the same double when read, at the price of 0.1
    // appearing as 0.10000000000000001. The longest result has 24 characters.
    char text[32];
    if (std::isnan(number))
        std::snprintf(text, sizeof text, "%snan", std::signbit(number) ? "-" : "");
    else
        std::snprintf(text, sizeof text, "%.17g", number);
    stream << text;
}

} // namespace json
