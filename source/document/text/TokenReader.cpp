/*
 * Reads a text piece by piece, decoding, collapsing and changing case in one pass. The caller
 * hands Read the same position again and again until it reaches the end of the text. Each step
 * decodes one character or entity, and a change between blank and visible characters is where a
 * piece may end. Read keeps no state between calls: all progress is in the position and the
 * buffer.
 */
#include "document/text/TokenReader.h"

#include "document/style/Keywords.h"
#include "document/style/StyleNames.h"
#include "document/values/Log.h"
#include "document/values/StringUtilities.h"
#include "document/values/WString.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace Folio::Core {
namespace {

// Read looks at collapses and breaks_at_newline alone. It reports an OPPORTUNITY even where lines
// don't wrap, so the caller has to ask Wraps().
struct WhiteSpaceRules {
    bool collapses;
    bool wraps;
    bool breaks_at_newline;
};

// In the order of the keywords.
constexpr WhiteSpaceRules white_space_rules[] = {
    {true, true, false},  // normal
    {false, false, true}, // pre
    {true, false, false}, // nowrap
    {false, true, true},  // pre-wrap
    {true, true, true},   // pre-line
};

struct NamedEntity {
    const char* name;
    word character;
};

constexpr NamedEntity named_entities[] = {{"lt", '<'}, {"gt", '>'}, {"amp", '&'}, {"quot", '"'}};

// Takes "#65" or "#x41", both of which give 'A'. The code must have a character after the "#".
word ReadNumericEntity(const std::string& code)
{
    const bool is_hexadecimal = code[1] == 'x' || code[1] == 'X';
    const char* digits = code.c_str() + (is_hexadecimal ? 2 : 1);
    char* end = nullptr;
    const unsigned long character = std::strtoul(digits, &end, is_hexadecimal ? 16 : 10);
    // OpenType uses the surrogates for ligatures of its own, so a text must not be able to name
    // one.
    const bool is_surrogate = character >= 0xD800 && character <= 0xDFFF;
    if (end != digits && character <= 0xFFFF && !is_surrogate)
        return static_cast<word>(character);
    Log::Message(Log::Warning, "Can't convert entity %s to unicode", code.c_str());
    return '?';
}

/// Nothing for a code that names no character. "nbsp" is a space, but not a blank one.
std::optional<word> ReadEntity(const word* begin, const word* end, bool& is_hard_space)
{
    String text;
    std::string code(WString(begin, end).ToUTF8(text).CString());
    const auto defined = userDefinedEntities.find(code);
    // The replacement is itself read as a code, such as "lt" or "#65", but isn't looked up among
    // the user's entities again.
    if (defined != userDefinedEntities.end())
        code = defined->second;

    is_hard_space = code == "nbsp";
    if (is_hard_space)
        return ' ';
    for (const NamedEntity& entity : named_entities) {
        if (code == entity.name)
            return entity.character;
    }
    if (code.size() > 1 && code[0] == '#')
        return ReadNumericEntity(code);
    return std::nullopt;
}

} // namespace

// white_space is an index into white_space_rules and isn't checked, so it must be from 0 to 4.
TokenReader::TokenReader(const word* text_end, int white_space, int text_transform)
    : text_end(text_end), text_transform(text_transform), collapses(white_space_rules[white_space].collapses),
      wraps(white_space_rules[white_space].wraps), breaks_at_newline(white_space_rules[white_space].breaks_at_newline)
{
}

TokenReader::End TokenReader::Read(const word*& position, Buffer& token, bool at_line_start) const
{
    if (position == text_end)
        return TEXT;

    const size_t token_begin = token.size();
    Character character = Decode(position);
    bool in_blank_run = character.is_blank;
    while (true) {
        // This comes before the test for a change, so the newline joins the word before it:
        // "ab\ncd" gives "ab\n" first. Collapsed blanks before the newline are dropped.
        if (breaks_at_newline && character.unit == '\n') {
            token.push_back('\n');
            position = character.next;
            return NEWLINE;
        }

        if (character.is_blank != in_blank_run) {
            // The position still points at the character that differs, and the next call begins
            // with it.
            if (!collapses)
                return OPPORTUNITY;
            if (!in_blank_run) {
                // With collapsing, "a  b" gives "a" and then " b", but "a  " gives "a " at once
                // and ends the text.
                if (!IsRestBlank(position))
                    return OPPORTUNITY;
                // One space keeps the text apart from what follows it.
                token.push_back(' ');
                position = text_end;
                return TEXT;
            }
            // The blanks were skipped without output, and one space stands for the whole run, now
            // that a visible character follows.
            if (!at_line_start)
                token.push_back(' ');
            in_blank_run = false;
        }

        if (!character.is_blank)
            token.push_back(Transform(character.unit));
        else if (!collapses)
            token.push_back(' ');

        position = character.next;
        if (position == text_end)
            break;
        character = Decode(position);
    }

    // Nothing but collapsed blanks was read. The size is compared with the one at the start
    // because the buffer may hold earlier pieces.
    if (token.size() == token_begin)
        token.push_back(' ');
    return TEXT;
}

bool TokenReader::IsRestBlank(const word* position) const
{
    return position == text_end ||
           (collapses && std::all_of(position, text_end, [this](word character) {
                // A newline that breaks the line counts as something that follows, even though it
                // is white space.
                return StringUtilities::IsWhitespace(character) && !(breaks_at_newline && character == '\n');
            }));
}

TokenReader::Character TokenReader::Decode(const word* position) const
{
    if (*position == '&')
        return DecodeEntity(position);
    return {*position, StringUtilities::IsWhitespace(*position), position + 1};
}

/// An "&" that begins no entity stands for itself.
TokenReader::Character TokenReader::DecodeEntity(const word* position) const
{
    // No entity holds an "&", and stopping there keeps a text full of them linear.
    const word* semicolon = std::find_if(position + 1, text_end, [](word next) { return next == ';' || next == '&'; });
    bool is_hard_space = false;
    const auto character =
        semicolon == text_end || *semicolon != ';' ? std::nullopt : ReadEntity(position + 1, semicolon, is_hard_space);
    if (!character)
        return {'&', false, position + 1};
    // A hard space comes out as ' ' but isn't blank, so it neither collapses nor ends a piece.
    // "&#32;" acts like a typed space.
    return {*character, !is_hard_space && StringUtilities::IsWhitespace(*character), semicolon + 1};
}

word TokenReader::Transform(word character) const
{
    // Only the letters from A to Z change case; other characters pass through as they are.
    if (text_transform == TEXT_TRANSFORM_UPPERCASE && character >= 'a' && character <= 'z')
        return static_cast<word>(character - 'a' + 'A');
    if (text_transform == TEXT_TRANSFORM_LOWERCASE && character >= 'A' && character <= 'Z')
        return static_cast<word>(character - 'A' + 'a');
    return character;
}

} // namespace Folio::Core
