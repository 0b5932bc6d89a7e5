/*
 * Checks the string classes and their helpers, mostly with tables of inputs and expected results.
 * The string tests change one object step by step and compare text, length or hash after each
 * change, which shows whether the inline store, the heap and the remembered hash stay in
 * agreement. The wide string tests go from UTF-8 to 16-bit units and back, with malformed input
 * among them.
 */
#include "document/Host.h"
#include "document/values/StringUtilities.h"
#include "document/values/WString.h"

#include <gtest/gtest.h>

using namespace Folio::Core;

namespace {

// Splits a text and joins the items with '|', so that the expected texts show where the cuts fell.
// An empty item shows as two bars side by side.
String Joined(const char* text, char delimiter)
{
    StringList items;
    StringUtilities::ExpandString(items, text, delimiter);
    String joined;
    StringUtilities::JoinString(joined, items, '|');
    return joined;
}

TEST(String, GrowsFromTheInlineStoreToTheHeapAndBack)
{
    String text;
    std::string expected;
    for (char c = 'a'; c <= 'z'; ++c) {
        text += c;
        expected += c;
        // A copy is made at every length from 1 to 26, so both kinds of storage get copied, and so
        // does the step from one to the other.
        const String copy = text;
        ASSERT_EQ(text.CString(), expected);
        ASSERT_EQ(copy, text);
        ASSERT_EQ(copy.Length(), expected.size());
    }
    // Appending a zero character adds nothing, so the length stays 26.
    text += '\0';
    EXPECT_EQ(text.Length(), 26u);

    String moved = std::move(text);
    EXPECT_STREQ(moved.CString(), "abcdefghijklmnopqrstuvwxyz");
    EXPECT_TRUE(text.Empty());
    moved = "";
    EXPECT_TRUE(moved == "" && moved.Empty());
}

TEST(String, TakesTextFromItself)
{
    String text("abcdefg");
    text += text;
    // The source lies in the string's own buffer, which may move while it grows. From 14
    // characters, the 7 behind the offset are added, giving 21.
    text.Append(text.CString() + 7);
    EXPECT_STREQ(text.CString(), "abcdefgabcdefgabcdefg");
    // One character, then all 21, then the other 20 make 42. The offset of 36 below therefore
    // leaves the last 6.
    text.Insert(1, text);
    EXPECT_STREQ(text.CString(), "aabcdefgabcdefgabcdefgbcdefgabcdefgabcdefg");
    text = text.CString() + 36;
    EXPECT_STREQ(text.CString(), "bcdefg");
    text = *&text;
    EXPECT_STREQ(text.CString(), "bcdefg");
}

TEST(String, FindsWithinItsEnds)
{
    const String text("hello");
    const auto npos = String::npos;
    // An empty text is found nowhere. The second argument of RFind is a bound that a match has to
    // start before: with 3 the 'l' at 2 is found, with 2 none is.
    const struct {
        String::size_type found, expected;
    } cases[] = {
        {text.Find("lo"), 3},       {text.Find(""), npos},       {text.Find("l", 4), npos},
        {text.Find("h", 99), npos}, {text.Find("hello!"), npos}, {String().Find("a"), npos},
        {text.RFind("l"), 3},       {text.RFind("l", 3), 2},     {text.RFind("l", 2), npos},
        {text.RFind("hello"), 0},   {String().RFind("a"), npos},
    };
    for (const auto& [found, expected] : cases)
        EXPECT_EQ(found, expected) << "case " << &found - &cases[0].found;
}

TEST(String, CutsAndReplaces)
{
    const auto erased = [](String::size_type index, String::size_type count) {
        String text("hello");
        text.Erase(index, count);
        return text;
    };
    // An index behind the end cuts nothing, and a count that is too large stops at the end.
    // Replace goes on behind what it put in, so "aaaa" becomes "aa" and not "a". ToLower leaves
    // bytes outside ASCII as they are.
    const struct {
        String result;
        const char* expected;
    } cases[] = {
        {String("hello").Substring(2), "llo"},
        {String("hello").Substring(9), ""},
        {String("hello").Substring(1, 100), "ello"},
        {erased(1, 2), "hlo"},
        {erased(1, String::npos), "h"},
        {erased(0, String::npos), ""},
        {erased(9, 1), "hello"},
        {String("banana").Replace("a", "bb"), "bbbnbbnbb"},
        {String("aaaa").Replace("aa", "a"), "aa"},
        {String("aaaa").Replace("", "b"), "aaaa"},
        {String("Hello W\xC3\x96RLD").ToLower(), "hello w\xC3\x96rld"},
        {"a" + String("b") + "c", "abc"},
    };
    for (const auto& [result, expected] : cases)
        EXPECT_EQ(result, expected);
}

TEST(String, ResizeAddsZeros)
{
    String text("abc");
    text.Resize(40);
    // Compared with an explicit length, since a comparison of C strings would stop at the first of
    // the 37 zeros.
    EXPECT_EQ(std::string(text.CString(), 40), std::string("abc") + std::string(37, '\0'));
}

TEST(String, ABadIndexIsReportedAndHarmless)
{
    LogKeeper host;
    String text("abc");
    // Index 3 equals the length, so it is already out of range. The write is reported and doesn't
    // reach the text.
    text[3] = 'x';
    EXPECT_STREQ(text.CString(), "abc");
    EXPECT_EQ(host.Take(), std::vector<std::string>{"FOLIO_ASSERT(index < length)"});
}

TEST(String, RemembersItsHashOnlyWhileTheTextStays)
{
    String text("colour");
    EXPECT_EQ(text.GetHash(), StringUtilities::FNVHash("colour"));
    // The hash was asked for just before, so a remembered value that survived this write through a
    // reference would show below.
    text[0] = 'C';
    EXPECT_EQ(text.GetHash(), StringUtilities::FNVHash("Colour"));
    text += "s";
    EXPECT_EQ(text.GetHash(), StringUtilities::FNVHash("Colours"));
    text.Erase(6);
    EXPECT_EQ(text.GetHash(), StringUtilities::FNVHash("Colour"));
    EXPECT_EQ(String().GetHash(), 0u);
}

TEST(String, FormattingCutsAtTheSizeAndSaysSo)
{
    LogKeeper host;
    String text;
    EXPECT_EQ(text.FormatString(8, "%s", "lantern"), 7);
    EXPECT_STREQ(text.CString(), "lantern");
    EXPECT_TRUE(host.lines.empty());
    // The size includes the terminating zero: 8 holds all of "lantern", 5 leaves "lant". The
    // result is 7 both times, the length of the whole text.
    EXPECT_EQ(text.FormatString(5, "%s", "lantern"), 7);
    EXPECT_STREQ(text.CString(), "lant");
    EXPECT_EQ(host.Take(), std::vector<std::string>{"String::sprintf: String truncated to 5 bytes when processing %s"});
    EXPECT_EQ(String(5000, "%04000d", 7).Length(), 4000u);
}

TEST(StringUtilities, ExpandStringSplitsTrimsAndUnquotes)
{
    // Quotes group text where they open an item, not in the middle of one, and the other kind of
    // quote is plain text inside them. An escaped quote doesn't close the item and keeps its
    // backslash. An empty item between two delimiters counts, one behind the last delimiter
    // doesn't.
    const struct {
        const char* text;
        char delimiter;
        const char* expected;
    } cases[] = {
        {"visible, hidden", ',', "visible|hidden"},
        {"a,,b,", ',', "a||b"},
        {" 'a, b' , \"c ' d\" ", ',', "a, b|c ' d"},
        {"a 'b, c'", ',', "a 'b|c'"},
        {"'a\\'b', c", ',', "a\\'b|c"},
        {"", ',', ""},
        {"one two", ' ', "one|two"},
    };
    for (const auto& [text, delimiter, expected] : cases)
        EXPECT_STREQ(Joined(text, delimiter).CString(), expected);
}

TEST(StringUtilities, StripWhitespaceLeavesInnerBlanks)
{
    EXPECT_STREQ(StringUtilities::StripWhitespace(" \t\r\na b\n ").CString(), "a b");
    EXPECT_STREQ(StringUtilities::StripWhitespace(" \n ").CString(), "");
}

TEST(WString, ReadsAndWritesUtf8)
{
    // A leading byte order mark is dropped. A character of four bytes doesn't fit one unit and is
    // skipped, while malformed bytes end the reading: a stray continuation, a cut sequence, an
    // encoded surrogate or an overlong zero. Some literals are split because 'b' and 'c' would
    // otherwise be read as further hex digits.
    const struct {
        const char* utf8;
        std::vector<unsigned short> units;
        const char* back;
    } cases[] = {
        {"", {}, ""},
        {"\xEF\xBB\xBF", {}, ""},
        {"\xEF\xBB\xBF\xC3\xA9", {0xE9}, "\xC3\xA9"},
        {"a\xE2\x82\xAC", {'a', 0x20AC}, "a\xE2\x82\xAC"},
        {"a\xF0\x9F\x8F\xAE"
         "b",
         {'a', 'b'},
         "ab"},
        {"ab\x80"
         "c",
         {'a', 'b'},
         "ab"},
        {"ab\xE2\x82", {'a', 'b'}, "ab"},
        {"a\xED\xA0\x80", {'a'}, "a"},
        {"a\xC0\x80", {'a'}, "a"},
    };
    for (const auto& [utf8, units, back] : cases) {
        const WString text(utf8);
        EXPECT_EQ(std::vector<unsigned short>(text.CString(), text.CString() + text.Length()), units) << utf8;
        // Without a second argument the target is overwritten, so the "x" must be gone afterwards.
        String written("x");
        EXPECT_STREQ(text.ToUTF8(written).CString(), back);
        EXPECT_TRUE(text == back);
    }
}

TEST(WString, EndsAtASurrogateAndSkipsTheByteOrderMark)
{
    // The mark in front is left out and the lone surrogate ends the output, so 'b' isn't written.
    // With true as second argument the result goes behind the ">".
    const unsigned short units[] = {0xFEFF, 'a', 0xD83C, 'b'};
    String text(">");
    WString(units, units + 4).ToUTF8(text, true);
    EXPECT_STREQ(text.CString(), ">a");
}

TEST(WString, InsertsAndFindsUnits)
{
    WString text("cd");
    text.Insert(0, WString("ab"));
    // The text has 4 units here, and an index behind the end appends.
    text.Insert(9, WString("ef"));
    EXPECT_TRUE(text == "abcdef");
    EXPECT_EQ(text.Find('c'), 2u);
    EXPECT_EQ(text.Find(static_cast<unsigned short>(0)), WString::npos);
    EXPECT_TRUE(text != WString("abcdeg"));
}

} // namespace
