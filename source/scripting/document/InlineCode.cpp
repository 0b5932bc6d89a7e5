#include "scripting/document/InlineCode.h"

#include "document/values/StringUtilities.h"

#include <cstring>

namespace Folio::Core::Python {
namespace {

/// Past the string that begins here.
const char* SkipString(const char* text)
{
    const char quote = *text;
    const bool triple = text[1] == quote && text[2] == quote;
    for (text += triple ? 3 : 1; *text; ++text) {
        if (*text == '\\' && text[1])
            ++text;
        else if (*text == quote && (!triple || (text[1] == quote && text[2] == quote)))
            return text + (triple ? 3 : 1);
    }
    return text;
}

/// To the ";" that ends the statement, or to the end. An apostrophe in a comment opens no string.
const char* FindStatementEnd(const char* text)
{
    while (*text && *text != ';') {
        if (*text == '"' || *text == '\'')
            text = SkipString(text);
        else if (*text == '#')
            text += std::strcspn(text, ";\n");
        else
            ++text;
    }
    return text;
}

} // namespace

String WriteEventFunction(const String& name, const String& code)
{
    String function = "def " + name + "():";
    for (const char* begin = code.CString(); *begin;) {
        const char* end = FindStatementEnd(begin);
        function += "\n\t" + StringUtilities::StripWhitespace(String(begin, end)).Replace("\r", "");
        begin = *end ? end + 1 : end;
    }
    return function;
}

} // namespace Folio::Core::Python
