/*
 * Reads markup through a sliding buffer and reports tags and text to virtual handlers. `ReadBody`
 * goes from one `<` to the next, and the text on the way gathers in `pending_text` until a tag
 * makes `ReportText` hand it over, so a comment or a CDATA section does not split a text. `depth`
 * counts the open elements and decides where reading stops. The reading functions work on the part
 * of `buffer` between `cursor` and `fill`; `Require` may move that part, so a pointer into the
 * buffer must be taken anew after it.
 */
#include "document/elements/BaseXMLParser.h"

#include "document/values/Log.h"
#include "document/values/Stream.h"
#include "document/values/StringUtilities.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace Folio::Core {

using StringUtilities::IsWhitespace;

namespace {

char ToLower(char character)
{
    return character >= 'A' && character <= 'Z' ? static_cast<char>(character - 'A' + 'a') : character;
}

} // namespace

void BaseXMLParser::HandleElementStart(const String&, const Dictionary&) {}
void BaseXMLParser::HandleElementEnd(const String&) {}
void BaseXMLParser::HandleData(const String&) {}

void BaseXMLParser::RegisterCDATATag(const String& tag)
{
    // Kept in lower case, as `ReadOpenTag` looks names up that way.
    if (!tag.Empty())
        raw_tags.insert(tag.ToLower());
}

void BaseXMLParser::Parse(Stream* stream)
{
    source = stream;
    buffer.resize(4096);
    cursor = fill = 0;
    line_number = 1;
    depth = 0;
    pending_text.Clear();

    String skipped;
    if (ConsumeString("<?"))
        FindString(">", skipped);
    ReadBody();
    // `ReadOpenTag` counts an element before it reads its name, so a tag that breaks off is
    // noticed here as well as a missing closing tag.
    if (depth > 0)
        Log::Message(Log::Warning, "XML parse error on line %d of %s.", line_number,
                     source->GetSourceURL().GetURL().CString());
    buffer = {};
}

void BaseXMLParser::ReadBody()
{
    while (FindString("<", pending_text)) {
        if (ConsumeString("!--")) {
            String comment;
            if (!FindString("-->", comment))
                return;
        } else if (ConsumeString("![CDATA[")) {
            FindString("]]>", pending_text);
        } else if (ConsumeString("/")) {
            // Asked before `ReadCloseTag` lowers the depth. A stray closing tag at depth 0 does
            // not end the reading.
            const bool closes_outermost = depth == 1;
            if (!ReadCloseTag())
                return;
            if (closes_outermost) {
                // The buffer has read ahead of the markup. With 4096 bytes filled and the cursor
                // at 1000, the stream goes back by 3096.
                source->Seek(-long(fill - cursor), SEEK_CUR);
                return;
            }
        } else if (!ReadOpenTag()) {
            return;
        }
    }
}

bool BaseXMLParser::ReadOpenTag()
{
    ++depth;
    ReportText();

    String name;
    if (!FindWord(name, "/>"))
        return false;
    bool is_empty = false;
    const auto tag_ends = [&] {
        if (ConsumeString(">"))
            return true;
        return is_empty = ConsumeString("/") && ConsumeString(">");
    };
    Dictionary attributes;
    // The first question serves tags without attributes, such as `<br/>`, the second those with
    // some.
    if (!tag_ends() && !(ReadAttributes(attributes) && tag_ends()))
        return false;
    HandleElementStart(name, attributes);

    const bool is_raw = !is_empty && raw_tags.count(name.ToLower());
    if (is_raw && !ReadRawContent(name))
        return false;
    // `ReadRawContent` has consumed the closing tag and an empty element has none, so
    // `ReadCloseTag` will not see either; the end is reported here.
    if (is_raw || is_empty) {
        ReportText();
        HandleElementEnd(name);
        --depth;
    }
    return true;
}

// One that closes nothing is reported too, but must not count: what follows would seem to be outside of everything.
bool BaseXMLParser::ReadCloseTag()
{
    ReportText();
    String name;
    if (!FindString(">", name))
        return false;
    HandleElementEnd(StringUtilities::StripWhitespace(name));
    depth = std::max(depth - 1, 0);
    return true;
}

bool BaseXMLParser::ReadAttributes(Dictionary& attributes)
{
    do {
        String name;
        String value;
        if (!FindWord(name, "=/>"))
            return false;
        if (ConsumeString("=")) {
            const bool is_read = ConsumeString("\"")  ? FindString("\"", value)
                                 : ConsumeString("'") ? FindString("'", value)
                                                      : FindWord(value, "/>");
            if (!is_read)
                return false;
        }
        // An attribute without `=` is kept with an empty value.
        attributes.Set(name, value);
    } while (!MatchAhead(0, "/") && !MatchAhead(0, ">"));
    return true;
}

bool BaseXMLParser::ReadRawContent(const String& tag)
{
    while (FindString("<", pending_text)) {
        size_t end = MatchAhead(0, "/");
        end = end ? MatchAhead(end, tag.CString()) : 0;
        end = end ? MatchAhead(end, ">") : 0;
        if (end) {
            cursor += end;
            return true;
        }
        // `FindString` swallowed this `<`, but it belongs to the content, as in `a < b`.
        pending_text += "<";
    }
    return false;
}

void BaseXMLParser::ReportText()
{
    if (pending_text.Empty())
        return;
    HandleData(pending_text);
    pending_text.Clear();
}

// Reading

bool BaseXMLParser::Refill(size_t count)
{
    // Moves the unread part to the front and doubles the buffer when that part fills it, so the
    // length of a token is limited by memory alone. At the end of the stream the unread rest stays
    // in place.
    while (fill - cursor < count) {
        std::move(buffer.begin() + cursor, buffer.begin() + fill, buffer.begin());
        fill -= std::exchange(cursor, 0);
        if (fill == buffer.size())
            buffer.resize(buffer.size() * 2);
        const size_t bytes = source->Read(buffer.data() + fill, buffer.size() - fill);
        if (bytes == 0)
            return false;
        fill += bytes;
    }
    return true;
}

bool BaseXMLParser::FindWord(String& word, const char* terminators)
{
    while (Require(1) && IsWhitespace(buffer[cursor]))
        ++cursor;
    while (Require(1)) {
        const char character = buffer[cursor];
        // `strchr` also finds the zero that ends the terminators, so a zero character has to be
        // ruled out first.
        if (IsWhitespace(character) || (character && std::strchr(terminators, character)))
            return !word.Empty();
        word += character;
        ++cursor;
    }
    return false;
}

bool BaseXMLParser::FindString(std::string_view pattern, String& text)
{
    const size_t length = pattern.size();
    const auto move_to_text = [&](size_t count) {
        const char* begin = buffer.data() + cursor;
        line_number += int(std::count(begin, begin + count, '\n'));
        if (text.Empty())
            text.Assign(begin, begin + count);
        else
            text += String(begin, begin + count);
        cursor += count;
    };
    while (Require(length)) {
        const char* begin = buffer.data() + cursor;
        const void* found = std::memchr(begin, pattern[0], fill - cursor);
        // Looking for `-->` in `a-b-->`, it moves `a`, finds `-b-` no match, moves that one dash
        // and then `b`, and matches: the text is `a-b`.
        move_to_text(found ? static_cast<const char*>(found) - begin : fill - cursor);
        if (!found || !Require(length))
            continue;
        if (std::memcmp(buffer.data() + cursor, pattern.data(), length) == 0) {
            cursor += length;
            return true;
        }
        move_to_text(1);
    }
    // Fewer characters are left than the pattern has, so the rest is text.
    move_to_text(fill - cursor);
    return false;
}

size_t BaseXMLParser::MatchAhead(size_t offset, std::string_view pattern)
{
    // Looks ahead without moving the cursor. For two spaces and a slash, the pattern `/` at offset
    // 0 gives 3, which can be the offset of the next match. Letters match in either case.
    while (Require(offset + 1) && IsWhitespace(buffer[cursor + offset]))
        ++offset;
    const size_t end = offset + pattern.size();
    const auto is_same = [](char left, char right) { return ToLower(left) == ToLower(right); };
    return Require(end) && std::equal(pattern.begin(), pattern.end(), buffer.data() + cursor + offset, is_same) ? end
                                                                                                                : 0;
}

bool BaseXMLParser::ConsumeString(std::string_view pattern)
{
    const size_t end = MatchAhead(0, pattern);
    // Without a match `end` is 0, and the white space that was looked past stays unread too.
    cursor += end;
    return end != 0;
}

} // namespace Folio::Core
