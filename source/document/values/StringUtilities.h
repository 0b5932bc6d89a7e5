#pragma once

#include "document/values/Types.h"

#include <cstdarg>
#include <optional>

namespace Folio::Core {

/// Formats printf-style into at most `max_size` - 1 characters, with a warning when that cuts the text. Answers the
/// formatter's count.
int FolioStringFormatString(String& result, String::size_type max_size, const char* format, std::va_list arguments);

namespace StringUtilities {

/// Appends the items of a delimited text. Items are trimmed, and one that starts with a quote runs to the same quote
/// again, delimiters included. "a,,b" has an empty item; an empty last item is none.
void ExpandString(StringList& items, const String& text, char delimiter = ',');
/// Appends to `result`; a delimiter of 0 joins without any.
void JoinString(String& result, const StringList& items, char delimiter = ',');

/// The hash of dictionaries. It starts at 0, because the order of their slots shows in markup and scripts.
unsigned int FNVHash(const char* text, int length = -1);

/// Appends the characters and a final 0. False at the first fault, with what was read before it and no 0.
bool UTF8toUCS2(const String& text, std::vector<word>& units);
/// Appends to `text`. False at a surrogate, with what came before it.
bool UCS2toUTF8(const word* units, std::size_t count, String& text);
bool UCS2toUTF8(const std::vector<word>& units, String& text);

String StripWhitespace(const String& text);

/// The number that a text begins with, white space before it aside. There is none in words such as "infinite" and
/// "nancy", and none that a float can't hold. `end`, if given, gets the place behind the number.
std::optional<float> ReadNumber(const char* text, const char** end = nullptr);

template <typename Character>
bool IsWhitespace(Character character)
{
    return character == ' ' || character == '\t' || character == '\n' || character == '\r';
}

/// Orders strings without regard to case.
struct StringComparei {
    bool operator()(const String& left, const String& right) const;
};

} // namespace StringUtilities
} // namespace Folio::Core
