/*
 * Checks the application-wide state behind Shared: choice of language, search paths, achievements
 * and points, progress per profile and a few smaller answers. The SharedState fixture prepares
 * empty texts for five languages, a restarted debugger with its switches off, and a small book of
 * three levels. A test then writes settings or fixture variables, calls Shared, and compares its
 * getters, the stored values and the calls noted in the fixture. Shared is reached through static
 * calls, so the steps within a test build on each other and their order matters.
 */
#include "ServicesFixture.h"
#include "core/Translator.h"
#include "platform/engine/scene/Node.h"

namespace zu {
namespace {

using namespace testing;
using pelio2d::UserDefaults;

struct SharedState : ServicesFixture {
    SharedState()
    {
        for (const std::string code : {"en", "de", "pt", "ar", "es"})
            for (const std::string folder : {"zulang/", "lang/"})
                putInPackage(folder + code + ".json", "{}");
        // Debugger keeps its switches in static members, which outlive a test. They are reset here
        // so that a language forced by one test does not decide the next.
        Debugger::end();
        Debugger::init();
        Debugger::languageOnOff = Debugger::flag9 = false;
        Shared::enableRtlDirection();
        // Level 1 has its own achievement and an extra one, level 2 has the placeholder "#", which
        // has no points, and level 3 is the last, so it also brings the final one. Together that
        // is 6 + 26 + 6 + 50 = 88 points.
        book.levelAchievements = {"one", "#", "three"};
        book.extraAchievements = {{1, "extra"}};
        book.achievementPoints = {{"one", 6}, {"extra", 26}, {"three", 6}, {"final", 50}};
        book.finalAchievement = "final";
        Shared::setAchievements(&book);
    }

    // An empty generate() leaves the tables filled by the constructor as they are. As a member,
    // the book exists before the constructor's body hands its address to Shared.
    struct Book : Achievements {
        void generate() override {}
    } book;
};

TEST_F(SharedState, ChoosesTheFirstLanguageWithTexts)
{
    // A chosen language goes before the one of the device, and a device's "pt_BR" finds the texts
    // of "pt". A debug language goes before both, and if it has no texts the result is "en", not
    // the chosen "de".
    const struct {
        std::string chosen, device, debug, expected;
    } rows[] = {
        {"de", "fr", "", "de"}, {"", "pt_BR", "", "pt"},  {"xx", "yy", "", "en"},
        {"", "", "", "en"},     {"de", "fr", "es", "es"}, {"de", "fr", "xx", "en"},
    };
    for (const auto& row : rows) {
        UserDefaults::setText(keys::chosenLanguage, row.chosen);
        // A text stands where a number belongs; choosing a language must cope with it.
        PersistentData[keys::testLanguageIndex] = "no number";
        deviceLanguages.clear();
        if (!row.device.empty())
            deviceLanguages = {row.device};
        Debugger::languageOnOff = !row.debug.empty();
        Debugger::languageText = row.debug;
        Shared::initLang();
        EXPECT_EQ(Shared::getLang(), row.expected) << row.chosen << " " << row.device << " " << row.debug;
        EXPECT_EQ(calls.back(), "dimension 7 " + row.expected);
    }
}

TEST_F(SharedState, TestsTheNextLanguageAtEachStart)
{
    const struct {
        int index;
        std::string language;
        // The index for the next start is stored at once. 7 is the last index and wraps to 0,
        // while 12 and -1 lie outside and count as 0, so that 1 follows.
        int next;
    } rows[] = {{1, "en", 2}, {2, "es", 3}, {7, "en", 0}, {12, "en", 1}, {-1, "en", 1}};
    Debugger::flag9 = true;
    for (const auto& row : rows) {
        PersistentData[keys::testLanguageIndex] = row.index;
        Shared::initLang();
        EXPECT_EQ(Shared::getLang(), row.language) << row.index;
        EXPECT_EQ(int(PersistentData[keys::testLanguageIndex]), row.next) << row.index;
    }
}

TEST_F(SharedState, SearchesDownloadsBeforeThePackage)
{
    // Expected order: the plain folders, then SD, then zuSD. Within each group the tmp folder
    // precedes the writable one and "all" precedes the language. The package's own SD and zuSD
    // come last, so a downloaded file hides the packaged one.
    const std::string t = writable + "tmp/assets/", w = writable + "/assets/";
    Shared::setLangString("ar");
    EXPECT_TRUE(Shared::isRtlActive());
    EXPECT_THAT(pelio2d::Files::searchPaths(),
                ElementsAre(t + "all", w + "all", t + "ar", w + "ar", t + "all/SD", w + "all/SD", t + "ar/SD",
                            w + "ar/SD", t + "all/zuSD", w + "all/zuSD", t + "ar/zuSD", w + "ar/zuSD", "SD", "zuSD"));
    Shared::pushCustomDir("custom");
    EXPECT_EQ(pelio2d::Files::searchPaths().back(), "custom");
    Shared::setLangString("ar_EG");
    EXPECT_FALSE(Shared::isRtlActive());
    // Changing the language builds the list anew. The custom folder, appended at the end before,
    // now leads the 14 regular paths, which makes 15.
    EXPECT_EQ(pelio2d::Files::searchPaths().front(), "custom");
    EXPECT_EQ(pelio2d::Files::searchPaths().size(), 15u);
}

TEST_F(SharedState, ALevelGrantsWhatBelongsToItOnce)
{
    Shared::setNumberOfFinishedLevel(1);
    EXPECT_EQ(Shared::getPoints(), 32);
    // The extra achievement is granted after the level's own, so its 26 points are the last
    // increment, not the sum of 32.
    EXPECT_EQ(Shared::getLastIncrementedPoints(), 26);
    EXPECT_EQ(UserDefaults::getText("sharedNumberOfFinishedLevel"), "1");

    Shared::sendAchievements(1);
    EXPECT_EQ(Shared::getPoints(), 32) << "points count once";
    Shared::setNumberOfFinishedLevel(2);
    Shared::setNumberOfFinishedLevel(3);
    EXPECT_EQ(Shared::getPoints(), 32 + 6 + 50);
    Shared::setNumberOfFinishedLevel(1);
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 3) << "a count does not fall";
    // Zero is the exception to the rule that the count does not fall: it starts progress again.
    // The points already earned stay, as the check for 88 below shows.
    Shared::setNumberOfFinishedLevel(0);
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 0);

    // Levels count from 1 to 3 here; numbers on either side of that range grant nothing.
    for (const int outside : {0, -1, 4})
        Shared::sendAchievements(outside);
    EXPECT_EQ(Shared::getPoints(), 88);
}

TEST_F(SharedState, TheSampleBookRewardsEveryLevel)
{
    const std::filesystem::path sample = BOOK_TEST_DATA "/../../../content/package";
    pelio2d::Package::setFolder(sample.lexically_normal());
    MyAchievements lanterns;
    lanterns.generate();
    EXPECT_EQ(lanterns.levelAchievements.size(), 29u);
    // 29 levels, the final, the family and one extra achievement make the 32 entries.
    EXPECT_EQ(lanterns.achievementPoints.size(), 32u);
    std::vector<std::string> ids = lanterns.levelAchievements;
    ids.insert(ids.end(), {lanterns.finalAchievement, lanterns.familyAchievement});
    ids.push_back(lanterns.extraAchievements[1]);
    for (const std::string& id : ids)
        EXPECT_GT(lanterns.achievementPoints[id], 0) << id;
}

TEST_F(SharedState, OnlyANewLevelRaisesTheCount)
{
    Shared::setNumberOfFinishedLevel(1);
    Shared::setLastOpenedLevel(1);
    // Level 1 is already counted, so finishing it again changes nothing. Opening level 2 first
    // makes the same call raise the count to 2.
    Shared::incrementFinishedLevel();
    EXPECT_FALSE(Shared::isLastIncrementExecuted());
    Shared::setLastOpenedLevel(2);
    Shared::incrementFinishedLevel();
    EXPECT_TRUE(Shared::isLastIncrementExecuted());
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 2);

    Shared::setMaxFinishedLevel(7);
    Shared::setMaxFinishedLevel(3);
    EXPECT_EQ(Shared::getMaxFinishedLevel(), 7);
    UserDefaults::setInt("old", 3);
    // The old value 3 is taken over because it exceeds the current 2. The old key then holds -5
    // instead of the progress.
    Shared::initDeprecatedProgres("old");
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 3);
    EXPECT_EQ(UserDefaults::getInt("old"), -5);
}

TEST_F(SharedState, ProgressBelongsToTheSelectedProfile)
{
    // This choice is made without an email. It is hidden while one is set and comes back once the
    // email is cleared, so the two choices are kept apart.
    Shared::setSelectedProfileId("somebody");
    email = "family@example.org";
    isFamilyChildless = true;
    EXPECT_EQ(Shared::getSelectedProfileId(), email);
    EXPECT_EQ(Shared::getSelectedProfileColorAsColor3B(), pelio2d::RgbColour(0x4D, 0xC4, 0xBB));
    isFamilyChildless = false;
    EXPECT_EQ(Shared::getSelectedProfileId(), "");
    Shared::setSelectedProfileId("c1");
    Shared::setNumberOfFinishedLevel(1);
    // The profile's id is put before the key, which keeps the progress of profiles separate.
    EXPECT_EQ(UserDefaults::getText("c1sharedNumberOfFinishedLevel"), "1");
    EXPECT_THAT(granted, ElementsAre("c1extra", "c1one"));
    EXPECT_THAT(calls, IsSupersetOf({"send one", "send extra"}));

    email.clear();
    EXPECT_EQ(Shared::getSelectedProfileId(), "somebody");
    Shared::resetSelectedProfileId();
    EXPECT_EQ(Shared::getSelectedProfileId(), "");
    EXPECT_EQ(calls.back(), "forget ''");
}

TEST_F(SharedState, AnswersForTheWholeApplication)
{
    Shared::setAudioType(3);
    // 7 is no valid type and falls back to 0, which also reaches the sound engine.
    Shared::setAudioType(7);
    EXPECT_EQ(Shared::getAudioType(), 0);
    putInPackage("KavoInfo.plist", "<plist><dict><key>GameName</key><string>Lanterns</string><key>languages</key>"
                                   "<array><string>zh</string><string>ar</string></array></dict></plist>");
    // One entry has no urlscheme and must be passed over. A scheme is logged without its "://".
    putInPackage("zulists/Promo.plist", "<plist><dict>"
                                        "<key>a</key><dict><key>urlscheme</key><string>kites://</string></dict>"
                                        "<key>b</key><dict><key>urlscheme</key><string>snow://</string></dict>"
                                        "<key>c</key><dict/></dict></plist>");
    Shared::logLocalyticsInstalledGames();
    EXPECT_THAT(calls, ElementsAre("sound engine 3", "sound engine 0", "Lanterns [Android]:", "snow"));
    EXPECT_THAT(Shared::getAllLanguages(), ElementsAre("zh", "ar"));
    EXPECT_EQ(Shared::rand(5, 5), 5);
}

TEST(DebugLog, PrintsAStampedLineAndCutsALongOne)
{
    internal::CaptureStdout();
    // The text is longer than a line may get: it is cut below 17000 characters but still ends with
    // a line break.
    Debugger::log("%d %s", 29, std::string(20000, 'x').c_str());
    const std::string line = internal::GetCapturedStdout();
    EXPECT_THAT(line, MatchesRegex("[0-9-]{10} [0-9:]{8}\\.[0-9]{1,3} :: 29 x+\n"));
    EXPECT_LT(line.size(), 17000u);
}

TEST_F(SharedState, AddsUpTheOffsetsOfANode)
{
    using pelio2d::Node;
    const pelio2d::Ref<Node> root = Node::create();
    Node* middle = Node::create();
    Node* leaf = Node::create();
    root->addChild(middle);
    middle->addChild(leaf);
    root->setPosition(100, 0);
    middle->setPosition(10, 0);
    middle->setScale(2);
    middle->setRotation(90);
    middle->setContentSize({4, 0});
    middle->setAnchorPoint({0.5f, 0});
    leaf->setPosition(3, 0);
    // The leaf lies 3 - 4 * 0.5 = 1 from the middle node's anchor. The scale doubles that to 2 and
    // the quarter turn moves it to the y axis, so the sum is (100 + 10, 2).
    const pelio2d::Vec2 place = Shared::getAbsolutePosition(leaf);
    EXPECT_NEAR(place.x, 110, 1e-4);
    EXPECT_NEAR(place.y, 2, 1e-4);
}

} // namespace
} // namespace zu
