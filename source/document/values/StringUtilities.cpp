#include "document/values/StringUtilities.h"

#include "document/values/Log.h"

#include <cctype>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <strings.h>

namespace Folio::Core {

int FolioStringFormatString(String& result, String::size_type max_size, const char* format, std::va_list arguments)
{
    char short_buffer[1024];
    std::unique_ptr<char[]> long_buffer;
    if (max_size >= sizeof(short_buffer))
        long_buffer.reset(new char[max_size]);
    char* buffer = long_buffer ? long_buffer.get() : short_buffer;
    buffer[0] = 0;

    const int count = std::vsnprintf(buffer, max_size, format, arguments);
    result = buffer;
    if (count < 0 || static_cast<String::size_type>(count) >= max_size)
        Log::Message(Log::Warning, "String::sprintf: String truncated to %u bytes when processing %s", max_size,
                     format);
    return count;
}

namespace StringUtilities {

void ExpandString(StringList& items, const String& text, char delimiter)
{
    const char* start = nullptr;
    const char* end = nullptr;
    char quote = 0;
    bool after_delimiter = true;

    for (const char* c = text.CString(); *c; ++c) {
        if (!quote && after_delimiter && (*c == '"' || *c == '\'')) {
            quote = *c;
        } else if (quote && *c == quote && c[-1] != '\\') {
            quote = 0;
        } else if (!quote && *c == delimiter) {
            items.push_back(start ? String(start, end + 1) : String());
            after_delimiter = true;
            start = nullptr;
        } else if (quote || !std::isspace(static_cast<unsigned char>(*c))) {
            if (!start)
                start = c;
            end = c;
            after_delimiter = false;
        }
    }
    if (start)
        items.emplace_back(start, end + 1);
}

void JoinString(String& result, const StringList& items, char delimiter)
{
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (i > 0)
            result += delimiter;
        result += items[i];
    }
}

unsigned int FNVHash(const char* text, int length)
{
    unsigned int hash = 0;
    for (int i = 0; i < length || text[i] != 0; ++i)
        hash = String::HashAdd(hash, static_cast<unsigned char>(text[i]));
    return hash;
}

namespace {

/// How many bytes a sequence has by its first one; 0 for a byte that can't start one.
int SequenceLength(unsigned char lead)
{
    if (lead < 0x80)
        return 1;
    if (lead < 0xC2 || lead == 0xF5 || lead >= 0xFE)
        return 0;
    return lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : lead < 0xFC ? 5 : 6;
}

} // namespace

bool UTF8toUCS2(const String& text, std::vector<word>& units)
{
    if (text.Empty())
        return true;
    units.reserve(units.size() + text.Length() + 1);

    const auto* c = reinterpret_cast<const unsigned char*>(text.CString());
    const auto* const end = c + text.Length();
    if (text.Length() >= 3 && c[0] == 0xEF && c[1] == 0xBB && c[2] == 0xBF)
        c += 3;

    while (c < end) {
        const int length = SequenceLength(*c);
        if (length == 0 || end - c < length)
            return false;

        unsigned int character = length == 1 ? *c : *c & (0x7F >> length);
        for (int i = 1; i < length; ++i) {
            if ((c[i] & 0xC0) != 0x80)
                return false;
            character = character << 6 | (c[i] & 0x3F);
        }
        if (character >= 0xD800 && character <= 0xDFFF)
            return false;
        if (character < 0x10000)
            units.push_back(static_cast<word>(character));
        c += length;
    }
    units.push_back(0);
    return true;
}

bool UCS2toUTF8(const word* units, std::size_t count, String& text)
{
    text.Reserve(text.Length() + count);
    for (const word* unit = units; unit != units + count; ++unit) {
        if (*unit >= 0xD800 && *unit <= 0xDFFF)
            return false;
        if (*unit == 0xFEFF)
            continue;

        char bytes[4] = {};
        int length = 0;
        if (*unit <= 0x7F) {
            bytes[length++] = static_cast<char>(*unit);
        } else {
            if (*unit <= 0x7FF) {
                bytes[length++] = static_cast<char>(0xC0 | *unit >> 6);
            } else {
                bytes[length++] = static_cast<char>(0xE0 | *unit >> 12);
                bytes[length++] = static_cast<char>(0x80 | (*unit >> 6 & 0x3F));
            }
            bytes[length++] = static_cast<char>(0x80 | (*unit & 0x3F));
        }
        text += bytes;
    }
    return true;
}

bool UCS2toUTF8(const std::vector<word>& units, String& text)
{
    return UCS2toUTF8(units.data(), units.size(), text);
}

String StripWhitespace(const String& text)
{
    const char* start = text.CString();
    const char* end = start + text.Length();
    while (start != end && IsWhitespace(*start))
        ++start;
    while (end != start && IsWhitespace(end[-1]))
        --end;
    return String(start, end);
}

std::optional<float> ReadNumber(const char* text, const char** end)
{
    char* behind;
    const float number = std::strtof(text, &behind);
    if (end)
        *end = behind;
    return behind != text && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

bool StringComparei::operator()(const String& left, const String& right) const
{
    return strcasecmp(left.CString(), right.CString()) < 0;
}

} // namespace StringUtilities
} // namespace Folio::Core
