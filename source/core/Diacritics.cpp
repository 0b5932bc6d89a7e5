/*
 * Folds text to ASCII, changes its case and joins its words with dashes, once for UTF-8 and once
 * for wide strings. Three parallel rows of letters feed one `fill`, which both constructors call
 * with their own way to turn a wide letter into a table key. ASCII letters change case by
 * arithmetic, and the tables serve the letters with marks. The free functions go through one
 * constant instance for each kind of text, so the tables are only read once they are built.
 */
#include "core/Diacritics.h"

#include "core/Utilities.h"

#include <stdexcept>
#include <string_view>

namespace diacritics {

namespace {

constexpr wchar_t noBreakSpace = 0xA0;
constexpr int asciiCaseDistance = 'a' - 'A';

// The same place in all three rows means the same letter, as Č, č and C. A new letter must go in
// at one place in each; the assertion compares only the lengths.
constexpr std::wstring_view capitalLetters = L"ÁÂĂÄĄĆÇČĎÉĘËĚÍÎĽĹŃŇÓÔŐÖŔŘŚŠŞŤŢŮÚŰÜÝŹŽŻ";
constexpr std::wstring_view smallLetters = L"áâăäąćçčďéęëěíîľĺńňóôőöŕřśšşťţůúűüýźžż";
constexpr std::wstring_view baseLetters = L"AAAAACCCDEEEEIILLNNOOOORRSSSTTUUUUYZZZ";
static_assert(capitalLetters.size() == baseLetters.size() && smallLetters.size() == baseLetters.size());

template <class Letter, class Convert>
void fill(LetterTables<Letter>& tables, Convert letter)
{
    // With this entry a no-break space survives folding as a plain space, which can then become a
    // dash.
    tables.insert(letter(noBreakSpace), letter(L' '));
    for (size_t i = 0; i < baseLetters.size(); i++) {
        tables.insert(letter(capitalLetters[i]), letter(baseLetters[i]));
        // For č the base is 'C' + 32 = 'c'. This longer insert also links č and Č in both
        // directions, so the capital above needs only its fold.
        tables.insert(letter(smallLetters[i]), letter(baseLetters[i] + asciiCaseDistance), letter(capitalLetters[i]));
    }
}

template <class Letter>
Letter lookUp(const std::map<Letter, Letter>& table, const Letter& letter, const Letter& otherwise)
{
    const auto found = table.find(letter);
    return found == table.end() ? otherwise : found->second;
}

bool isBetween(char32_t code, char32_t first, char32_t last)
{
    return code >= first && code <= last;
}

bool isAsciiSeparator(char32_t code)
{
    return code == '-' || code == ' ' || code == '\t';
}

bool survivesFolding(char32_t code)
{
    return isBetween(code, 'a', 'z') || isBetween(code, 'A', 'Z') || isBetween(code, '0', '9') ||
           isAsciiSeparator(code);
}

char32_t asciiLower(char32_t code)
{
    return isBetween(code, 'A', 'Z') ? code + asciiCaseDistance : code;
}

char32_t asciiUpper(char32_t code)
{
    return isBetween(code, 'a', 'z') ? code - asciiCaseDistance : code;
}

/// Bytes of the character that begins with this one; 0 when none can.
size_t lengthAfterLead(unsigned char lead)
{
    if (lead < 0x80)
        return 1;
    // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only begin overlong forms, and
    // from 0xF5 on the code would pass U+10FFFF. All of these give 0.
    return isBetween(lead, 0xC2, 0xDF) ? 2 : isBetween(lead, 0xE0, 0xEF) ? 3 : isBetween(lead, 0xF0, 0xF4) ? 4 : 0;
}

std::string characterAt(const std::string& text, size_t at, size_t length)
{
    // `at` lies inside the text, so the subtraction can't wrap, as a sum with a huge length might.
    if (text.size() - at < length)
        throw std::runtime_error("Bad utf-8 character at end of input");
    return text.substr(at, length);
}

std::string changeCase(const std::string& text, const std::map<std::string, std::string>& table,
                       char32_t (*changeAscii)(char32_t))
{
    std::string changed;
    for (size_t at = 0; at < text.size();) {
        // Every letter in the case tables takes two bytes in UTF-8, so only such characters are
        // looked up. Longer ones pass byte by byte and stay as they are, because their bytes lie
        // outside the ASCII letters.
        if (lengthAfterLead(text[at]) == 2) {
            const std::string letter = characterAt(text, at, 2);
            changed += lookUp(table, letter, letter);
            at += 2;
        } else {
            changed += char(changeAscii(static_cast<unsigned char>(text[at++])));
        }
    }
    return changed;
}

std::wstring changeCase(std::wstring text, const std::map<wchar_t, wchar_t>& table, char32_t (*changeAscii)(char32_t))
{
    // The tables hold no ASCII letters, so for those the arithmetic result stands as the fallback.
    for (wchar_t& letter : text)
        letter = lookUp(table, letter, wchar_t(changeAscii(letter)));
    return text;
}

template <class Text>
Text joinWithDashes(const Text& text, const Text& encodedNoBreakSpace)
{
    Text joined;
    // A separator only notes that a dash is due, and the next kept character writes it. Thus runs
    // shrink to one dash and none is left at the end, while the test for an empty result drops
    // those at the start: " a - b " gives "a-b".
    bool dashDue = false;
    for (size_t at = 0; at < text.size();) {
        // In UTF-8 this is the pair C2 A0. A0 alone also ends Š, which is C5 A0, so the whole
        // sequence must match.
        const bool isNoBreakSpace = text.compare(at, encodedNoBreakSpace.size(), encodedNoBreakSpace) == 0;
        if (isNoBreakSpace || isAsciiSeparator(text[at])) {
            dashDue = !joined.empty();
            at += isNoBreakSpace ? encodedNoBreakSpace.size() : 1;
            continue;
        }
        if (dashDue)
            joined += '-';
        dashDue = false;
        joined += text[at++];
    }
    return joined;
}

const Diacritics_t& forUtf8()
{
    // The language lets one thread build a local static while others wait.
    static const Diacritics_t shared;
    return shared;
}

const DiacriticsUnicode_t& forWide()
{
    static const DiacriticsUnicode_t shared;
    return shared;
}

} // namespace

Diacritics_t::Diacritics_t()
{
    fill(*this, [](wchar_t letter) { return encode({letter}); });
}

std::string Diacritics_t::get(const std::string& letter) const
{
    return lookUp(folds, letter, letter.size() < 2 ? letter : std::string());
}

std::string Diacritics_t::fold(const std::string& text) const
{
    std::string folded;
    for (size_t at = 0, length; at < text.size(); at += length) {
        length = lengthAfterLead(text[at]);
        // A length of 0 would leave `at` where it is, and the loop would never end.
        if (length == 0)
            throw std::runtime_error("Bad utf-8 character in input");
        // A space instead of nothing keeps words apart: "a,b" becomes "a b", and later "a-b".
        if (length == 1)
            folded += survivesFolding(text[at]) ? text[at] : ' ';
        else
            folded += get(characterAt(text, at, length));
    }
    return folded;
}

std::string Diacritics_t::spacesToDashes(const std::string& text) const
{
    return joinWithDashes(text, encode({noBreakSpace}));
}

std::string Diacritics_t::lower(const std::string& text) const
{
    // `smalls` is keyed by the capital letter, `capitals` by the small one.
    return changeCase(text, smalls, asciiLower);
}

std::string Diacritics_t::upper(const std::string& text) const
{
    return changeCase(text, capitals, asciiUpper);
}

DiacriticsUnicode_t::DiacriticsUnicode_t()
{
    fill(*this, [](wchar_t letter) { return letter; });
}

wchar_t DiacriticsUnicode_t::get(wchar_t letter) const
{
    return lookUp(folds, letter, L'\0');
}

std::wstring DiacriticsUnicode_t::fold(const std::wstring& text) const
{
    std::wstring folded;
    // A 0 from `get` fails the condition, so the character is left out: "a,b" gives "ab" here.
    for (const wchar_t letter : text)
        if (const wchar_t plain = survivesFolding(letter) ? letter : get(letter))
            folded += plain;
    return folded;
}

std::wstring DiacriticsUnicode_t::spacesToDashes(const std::wstring& text) const
{
    return joinWithDashes(text, std::wstring{noBreakSpace});
}

std::wstring DiacriticsUnicode_t::lower(const std::wstring& text) const
{
    return changeCase(text, smalls, asciiLower);
}

std::wstring DiacriticsUnicode_t::upper(const std::wstring& text) const
{
    return changeCase(text, capitals, asciiUpper);
}

std::string fold(const std::string& text)
{
    return forUtf8().fold(text);
}

std::string spacesToDashes(const std::string& text)
{
    return forUtf8().spacesToDashes(text);
}

std::string lower(const std::string& text)
{
    return forUtf8().lower(text);
}

std::string upper(const std::string& text)
{
    return forUtf8().upper(text);
}

// For example, "A, b" folds to "A" and "b" with two spaces between, these become one dash, and
// lowering gives "a-b".
std::string normalize(const std::string& text)
{
    return forUtf8().normalize(text);
}

std::wstring fold(const std::wstring& text)
{
    return forWide().fold(text);
}

std::wstring spacesToDashes(const std::wstring& text)
{
    return forWide().spacesToDashes(text);
}

std::wstring lower(const std::wstring& text)
{
    return forWide().lower(text);
}

std::wstring upper(const std::wstring& text)
{
    return forWide().upper(text);
}

std::wstring normalize(const std::wstring& text)
{
    return forWide().normalize(text);
}

} // namespace diacritics

// The declaration in the header gives it C linkage, so it must stay included for the symbol to
// keep its plain name.
void libdiacritics_present() {}
