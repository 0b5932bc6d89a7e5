/*
 * Checks how Translator reads its .res, .ini, .json and .cfg files and which text wins when
 * several define a key. Files are written into the fixture's package, loaded one by one or through
 * setLanguage() over the search paths, and compared as a map, as JSON or as single results.
 * Damaged input must be reported in the log without spoiling what other files offer.
 */
#include "core/Translator.h"
#include "ServicesFixture.h"
#include "support/Assertions.h"

namespace zu {
namespace {

using testing::Contains;
using testing::HasSubstr;

struct TranslatorFiles : ServicesFixture {
    Translator translator;
};

TEST_F(TranslatorFiles, ReadsTextsOverSeveralLines)
{
    // Indented lines continue the text above, blanks at line ends go, and a comment between them
    // is skipped. The empty line becomes a line with one blank. The second "greeting" loses
    // "other" to the first definition, yet its continuation "more" is still appended.
    putInPackage("en.res", "# comment\r\n"
                           "greeting Hello  \n"
                           "  world\n"
                           "# still the same text\n"
                           "\n"
                           "  again\n"
                           "empty\n"
                           "greeting other\n"
                           "  more\n");
    ASSERT_TRUE(translator.load("en.res"));
    EXPECT_EQ(translator.getData()["greeting"], "Hello\nworld\n \nagain\nmore");
    EXPECT_EQ(translator.getData()["empty"], "");
    EXPECT_FALSE(translator.load("missing.res"));
}

TEST_F(TranslatorFiles, ReadsEveryFormOfAnIniLine)
{
    // One blank on either side of the equals sign belongs to the separator, so a second blank
    // stays in the value. Without a blank the whole line becomes the key, with an empty value and
    // two reports.
    const support::ExpectedAssertions expected;
    const struct {
        std::string line, key, value;
        size_t reports;
    } rows[] = {
        {"title = Hello", "title", "Hello", 0},   {"title =Hello", "title", "Hello", 0},
        {"title =  Hello", "title", " Hello", 0}, {"title =", "title", "", 0},
        {"title Hello", "title", "Hello", 1},     {"title=Hello", "title=Hello", "", 2},
        {"title = a\\nb", "title", "a\r\nb", 0},
    };
    for (const auto& row : rows) {
        putInPackage("en.ini", "[section]\n" + row.line);
        log.clear();
        // A new translator for each row, since the whole map is compared and texts of earlier rows
        // would show up in it.
        Translator single;
        single.loadIni("en.ini");
        const std::map<std::string, std::string> expected = {{row.key, row.value}};
        EXPECT_EQ(single.getData(), expected) << row.line;
        const auto lines = log.lines();
        EXPECT_EQ(
            std::count_if(lines.begin(), lines.end(), [](auto& line) { return line.find("Parser") != line.npos; }),
            row.reports)
            << row.line;
    }
}

TEST_F(TranslatorFiles, TheFirstDefinitionWins)
{
    // Within a folder .res goes before .json, and the first folder goes before the second. So "a"
    // comes from the .res file, "b" from the first folder, and "c" is filled in by the second.
    putInPackage("first/en.res", "a res\n");
    putInPackage("first/en.json", R"({"a":"json","b":"first"})");
    putInPackage("second/en.json", R"({"b":"second","c":"\u00e9/"})");
    translator.addSearchPath("first");
    translator.addSearchPath("second");
    ASSERT_TRUE(translator.setLanguage("en"));
    EXPECT_EQ(translator.getAsJson(), R"({"a":"res","b":"first","c":"\u00e9\/"})");

    EXPECT_FALSE(translator.setLanguage("de")) << "no texts for it";
    EXPECT_EQ(translator.getLanguage(), "en");
}

TEST_F(TranslatorFiles, ADamagedFileGivesWayToTheNextKind)
{
    // The second text is valid JSON, but 5 is no text. The file is then dropped as a whole: its
    // good "a" must not hide the one from the .ini file.
    for (const char* damaged : {"{\"a\":", "{\"a\":\"json\",\"b\":5}", ""}) {
        putInPackage("lang/en.json", damaged);
        putInPackage("lang/en.ini", "a = ini");
        Translator fresh;
        fresh.addSearchPath("lang");
        ASSERT_TRUE(fresh.setLanguage("en"));
        EXPECT_EQ(fresh.getData()["a"], "ini");
        EXPECT_THAT(log.lines(), Contains(HasSubstr("translator: bad .json file: lang/en.json")));
    }
}

TEST_F(TranslatorFiles, LabelsHaveTheirLayout)
{
    putInPackage("zulang/en.json", "{}");
    putInPackage("lang/en.json", R"({"button_ok":"OK","plain":"text"})");
    // The entry "z" is no object, so the file is reported as bad, but its other entries still
    // apply.
    putInPackage("lang/en.cfg", R"({"labels":{"*":{"scale":0.5},"button_ok":{"fontSize":"12"},"z":5}})");
    tr.addSearchPath("lang");
    ASSERT_TRUE(tr.setLanguage("en"));
    EXPECT_THAT(log.lines(), Contains("translator: bad .cfg file: lang/en.cfg"));

    Translator::Result ok = tr("button", "ok");
    EXPECT_STREQ(ok, "OK");
    EXPECT_EQ(ok.getMeta().fontSize, 12);
    // An own entry without a scale gets 1, not the 0.5 of "*". A label without an entry has -1,
    // and an unknown key serves as its own text.
    EXPECT_EQ(ok.getMeta().scale, 1);
    EXPECT_EQ(tr["plain"].getMeta().scale, -1);
    EXPECT_EQ(tr["no key"].getText(), "no key");
    ASSERT_TRUE(tr.getAllMeta());
    EXPECT_EQ(tr.getAllMeta()->scale, 0.5f);
}

TEST_F(TranslatorFiles, CanShowTheKeys)
{
    putInPackage("lang/en.json", R"({"title":"Hello"})");
    Debugger::languageOnOff = true;
    Debugger::languageText = "labels";
    translator.loadJson("lang/en");
    // The switch counts while loading: the key has already replaced the text, and turning it off
    // afterwards does not bring "Hello" back.
    Debugger::languageOnOff = false;
    EXPECT_EQ(translator.getData()["title"], "title");
}

} // namespace
} // namespace zu
