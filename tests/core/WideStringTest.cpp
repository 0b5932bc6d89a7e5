/*
 * Checks zu::string, which counts in characters but takes and returns UTF-8, and the diacritics
 * functions that turn texts into plain keys. The string cases are built first and compared as
 * UTF-8 in one loop; the diacritics cases run through both the narrow and the wide form.
 */
#include "core/WideString.h"

#include "core/Diacritics.h"

#include <gmock/gmock.h>
#include <sstream>

TEST(WideString, WorksOnCharactersAndMeetsBytesAsUtf8)
{
    const zu::string word("Kůň");
    std::istringstream stream("žába kůň");
    zu::string read;
    stream >> read;
    // strip() takes a set of characters, not a word, and an empty set strips nothing. replace()
    // goes from the left without overlaps, so "aaa" gives "ba", and an empty pattern changes
    // nothing. A broken end of the UTF-8 becomes one question mark. lexical_cast keeps the blank,
    // while reading from a stream stops at it.
    const std::pair<zu::string, std::string> cases[] = {{word.substr(1, 1), "ů"},
                                                        {word.upper() + " ł" + L"ß", "KŮŇ łß"},
                                                        {word.lower() * 2, "kůňkůň"},
                                                        {word * 0, ""},
                                                        {zu::string("xx a x ").strip(" x"), "a"},
                                                        {zu::string(" a ").lstrip(), "a "},
                                                        {zu::string(" a ").rstrip(""), " a "},
                                                        {zu::string("aaa").replace("aa", "b"), "ba"},
                                                        {word.replace("", "b"), "Kůň"},
                                                        {zu::string("A\xE2\x82"), "A?"},
                                                        {boost::lexical_cast<zu::string>(std::string("a é")), "a é"},
                                                        {read, "žába"}};
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text.str(), expected);

    // The index counts characters; in bytes it would be 3.
    EXPECT_EQ(word.find("ň"), 2u);
    EXPECT_TRUE(word == "Kůň" && word == std::wstring(L"Kůň") && zu::string(L"é") != "\xE9");
    EXPECT_TRUE(word.startswith("") && word.endswith("ň") && !word.endswith("xKůň"));
    // Empty pieces at both ends are kept: "", "a" and "".
    EXPECT_EQ(zu::string(",a,").split(",").pieces().size(), 3u);
}

TEST(Diacritics, BothFormsMakeKeysAndDifferOnlyInPunctuation)
{
    const struct {
        // Runs of blanks and dashes shrink to one dash, with none at the ends. The forms differ in
        // "a,b": the narrow one turns the comma into a dash, the wide one drops it.
        std::string text, key, wideKey;
    } cases[] = {{"Žluťoučký kůň, 2x!", "zlutoucky-kun-2x", "zlutoucky-kun-2x"},
                 {"  a --\u00A0b\t", "a-b", "a-b"},
                 {"a,b", "a-b", "ab"},
                 {"ßŁ€😀---", "", ""}};
    for (const auto& one : cases) {
        EXPECT_EQ(diacritics::normalize(one.text), one.key);
        EXPECT_EQ(zu::string(diacritics::normalize(std::wstring(zu::string(one.text)))).str(), one.wideKey);
    }
    EXPECT_EQ(diacritics::spacesToDashes("a\u00A0é\xC2"), "a-é\xC2");
    // Upper-casing leaves the Cyrillic letter and the cut sequence at the end as they are, whereas
    // lower() and fold() throw on such an end.
    EXPECT_EQ(diacritics::upper("žluťoučký ж\xE2"), "ŽLUŤOUČKÝ ж\xE2");
}

TEST(Diacritics, BrokenUtf8IsRefused)
{
    using testing::StrEq;
    const auto atEnd = testing::ThrowsMessage<std::runtime_error>(StrEq("Bad utf-8 character at end of input"));
    EXPECT_THAT([] { diacritics::fold("\xE2\x82"); }, atEnd);
    EXPECT_THAT([] { diacritics::lower("a\xC5"); }, atEnd);
    // 0xC0 can never begin a valid sequence, so it is reported as a bad character rather than as a
    // missing rest.
    EXPECT_THAT([] { diacritics::fold("\xC0"); },
                testing::ThrowsMessage<std::runtime_error>(StrEq("Bad utf-8 character in input")));
}
