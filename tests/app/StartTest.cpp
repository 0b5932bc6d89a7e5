/*
 * Starts the book again and again within one process and checks what it takes from the package,
 * the downloads and the saved settings. Each test first puts its files in place, then start builds
 * a new host and launches the book, and the results are read from the shared objects. The two
 * parts of start can be used apart, as the listener test does, which prepares a host but installs
 * the application itself. Launching uses global state, so everything left by the previous start
 * has to be replaced first.
 */
#include "SmallBookFixture.h"
#include "app/BookApplication.h"
#include "app/StartOrder.h"
#include "core/Achievements.h"
#include "core/AppLifeListener.h"
#include "core/DataStorage.h"
#include "core/Debugger.h"
#include "core/Shared.h"
#include "core/Translator.h"
#include "desktop/HeadlessHost.h"
#include "device/JavaClass.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/java/Java.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "sound/SimpleEngine.h"
#include "sound/SoundsController.h"
#include "sound/WinEngine.h"
#include "support/CapturedLog.h"

#include <memory>
#include <optional>

namespace zu {
namespace {

using pelio2d::Director;
using pelio2d::UserDefaults;
using std::string;
using testing::ElementsAre;

struct Start : SmallBookFixture {
    void start(const string& language = "en")
    {
        prepare(language);
        // This takes over the achievements of the previous start and deletes them only on leaving
        // the function, after the launch has run. On the first start there may be none, which a
        // unique pointer accepts.
        const std::unique_ptr<Achievements> earlier(Shared::getAchievements());
        launch();
    }
    /// As in a new process.
    void prepare(const string& language = "en")
    {
        Debugger::end();
        // The old host has to be gone before the search paths are cleared and the next one is
        // made, so that two never exist side by side.
        host.reset();
        desktop::HostOptions options;
        options.language = language;
        options.package = folder + "/package";
        options.writableFolder = writable;
        pelio2d::Files::setSearchPaths({});
        host.emplace(options);
        // Values held in memory would otherwise survive into the next start. Now only what was
        // written to the writable folder counts.
        UserDefaults::reload();
        TempData["__writablePath"] = writable;
    }

    string titleIn(const string& language)
    {
        start(language);
        return tr["MAINPAGE_TITLE"].getText();
    }

    // Declared before the host and so destroyed after it, which lets the log also catch what the
    // host reports at its end.
    support::CapturedLog log;
    std::optional<desktop::HeadlessHost> host;
};

TEST_F(Start, speaksTheLanguageOfTheDeviceInItsDirection)
{
    // The region in zh_CN is ignored, and French, which the package lacks, falls back to English.
    // The Chinese title comes from an ini file, the others from JSON.
    const std::tuple<string, string, bool> cases[] = {
        {"en", "Lanterns", false}, {"zh_CN", "灯笼", false}, {"ar", "الفوانيس", true}, {"fr", "Lanterns", false}};
    for (const auto& [language, name, fromRight] : cases) {
        EXPECT_EQ(titleIn(language), name);
        EXPECT_EQ(Shared::isRtlActive(), fromRight) << language;
    }
}

TEST_F(Start, countsLaunches)
{
    start();
    const int64_t first = UserDefaults::getInt("firstSessionTimestamp");
    EXPECT_GT(first, 1700000000);
    EXPECT_EQ(UserDefaults::getInt("currentSessionTimestamp"), first);
    // An unlikely value shows that the second launch keeps the first timestamp instead of writing
    // the current time again.
    UserDefaults::setInt("firstSessionTimestamp", 7);
    // Without this the next start would reload the settings from the file and lose the 7.
    UserDefaults::flush();
    start();
    EXPECT_EQ(UserDefaults::getInt("numberOfSessions"), 2);
    EXPECT_EQ(UserDefaults::getInt("numberOfRuns"), 2);
    EXPECT_EQ(UserDefaults::getInt("firstSessionTimestamp"), 7);
    EXPECT_EQ(Shared::getNumberOfLevelsCount(), 29);
}

TEST_F(Start, prefersDownloadedTextsAndStagedOnesMost)
{
    put("writable/assets/en/lang/en.json", R"({"MAINPAGE_TITLE": "Downloaded"})");
    EXPECT_EQ(titleIn("en"), "Downloaded");
    // The downloaded file is still there, so this shows which of the two wins and not just that a
    // staged one is found.
    put("writable/tmp/assets/en/lang/en.json", R"({"MAINPAGE_TITLE": "Staged"})");
    EXPECT_EQ(titleIn("en"), "Staged");
}

TEST_F(Start, readsTheBooksOwnListsFromTheDownloadsWherePossible)
{
    const auto list = [](const string& entries) {
        return "<plist version=\"1.0\"><dict>" + entries + "</dict></plist>";
    };
    const string final = "<key>final</key><string>feast</string>", achievements = "zulists/Achievements.plist";
    // The levels may be empty but the key has to be there: this list is accepted, while the one
    // further down, with the final entry alone, is not.
    put("writable/assets/all/" + achievements, list("<key>levels</key><array/>" + final));
    const string name = "<key>GameName</key><string>Kites</string>";
    put("writable/assets/all/KavoInfo.plist",
        list(name + "<key>GameId</key><string>k</string><key>LevelsCount</key><integer>30</integer>"));
    start();
    EXPECT_EQ(Shared::getAchievements()->finalAchievement, "feast");
    EXPECT_EQ(Shared::getGameName() + Shared::getGameId(), "Kitesk");
    EXPECT_EQ(Shared::getNumberOfLevelsCount(), 30);

    // The package's list names no final achievement, so an empty answer below proves that the
    // downloaded feast was refused.
    put("package/" + achievements, list(""));
    put("writable/assets/all/" + achievements, list(final));
    put("writable/assets/all/KavoInfo.plist", list(name));
    start();
    // The downloaded name is not mixed with the package's id, which would give Kitesx: an
    // incomplete list is dropped as a whole.
    EXPECT_EQ(Shared::getGameName() + Shared::getGameId(), "xx") << "an incomplete list must not stop the book";
    EXPECT_EQ(Shared::getAchievements()->finalAchievement, "");
}

TEST_F(Start, goesOnWithDamagedFiles)
{
    // The text breaks off after the colon, so the Arabic title is lost and the English one takes
    // its place.
    put("writable/assets/ar/lang/ar.json", R"({"MAINPAGE_TITLE": )");
    EXPECT_EQ(titleIn("ar"), "Lanterns");
    EXPECT_THAT(log.lines(), testing::Contains(testing::HasSubstr("ar.json")));

    // Each value has a type other than the one expected. The text in numberOfRuns counts as 0, so
    // the launch makes it 1.
    const string settings = "<plist version=\"1.0\"><dict><key>numberOfRuns</key><string>many</string>"
                            "<key>testLanguageIndex</key><string>x</string><key>set-0</key><integer>4</integer>";
    put("writable/defaults.plist", settings + "</dict></plist>");
    EXPECT_EQ(titleIn("zh"), "灯笼");
    EXPECT_EQ(UserDefaults::getInt("numberOfRuns"), 1);
    // Now the closing tags are missing too, so the file is no longer well-formed XML.
    put("writable/defaults.plist", settings);
    EXPECT_EQ(titleIn("en"), "Lanterns");
}

TEST_F(Start, needsTheKeysThatMakeABook)
{
    // Each case leaves out one key, and the error has to name just that one.
    const std::pair<std::vector<string>, string> cases[] = {{{"GameId", "LevelsCount"}, "GameName"},
                                                            {{"GameName", "GameId"}, "LevelsCount"},
                                                            {{"GameName", "LevelsCount"}, "GameId"}};
    for (const auto& [keys, missing] : cases) {
        put("package/KavoInfo.plist", properties(keys));
        try {
            start();
            FAIL() << "a start without " << missing;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("KavoInfo.plist has no " + missing));
        }
    }
}

TEST_F(Start, tellsListenersWhileTheFramesStandStillAndThenPlaysMusic)
{
    std::vector<string> heard;
    const auto hear = [&](const string& what) {
        // Noting whether the frames run at the moment of the call lets one list check both the
        // order and the state of the loop.
        heard.push_back(what + (Director::shared().isLoopRunning() ? " (frames run)" : ""));
    };
    using Hear = std::function<void(string)>;
    struct Listener : AppLifeListener {
        Listener(string name, Hear hear) : name(std::move(name)), hear(std::move(hear)) {}
        void applicationDidEnterBackground() override { hear(name + " out"); }
        void applicationWillEnterForeground() override { hear(name + " in"); }
        const string name;
        const Hear hear;
    };
    struct Engine : SoundEngine::WinEngine {
        explicit Engine(Hear hear) : hear(std::move(hear)) {}
        void resumeBackgroundMusic() override { hear("music"); }
        const Hear hear;
    };
    // Nobody is handed these listeners: being constructed is enough for them to be called, in the
    // order of their construction.
    const Listener first("1", hear), second("2", hear);
    static Engine engine(hear);

    prepare();
    BookApplication::install();
    // An earlier test in the same process may have started the application already, and then it is
    // used as it is.
    ASSERT_TRUE(pelio2d::Application::current() || pelio2d::Application::start(*host));
    SoundsController::shared()->setAudioEngine(&engine);
    pelio2d::Application::toBackground();
    EXPECT_TRUE(Director::shared().isPaused());
    pelio2d::Application::toForeground();
    EXPECT_FALSE(Director::shared().isPaused());
    // Both listeners come back before the loop does, and the music follows once the frames run
    // again.
    EXPECT_THAT(heard, ElementsAre("1 out", "2 out", "1 in", "2 in", "music (frames run)"));

    heard.clear();
    UserDefaults::setBool("inHTML", true);
    pelio2d::Application::toForeground();
    // The web page is taken away again so that in the second round only the sound setting can keep
    // the music silent.
    UserDefaults::setBool("inHTML", false);
    UserDefaults::setBool("soundEnabled", false);
    pelio2d::Application::toForeground();
    // Two returns to the foreground with two listeners each make 4 entries; any music would be a
    // fifth.
    EXPECT_EQ(heard.size(), 4u) << "music plays under a web page, or although it is off";
    // Later tests share this controller and must not play through the engine of this one.
    SoundsController::shared()->setAudioEngine(SoundEngine::SimpleEngine::getInstance());
}

#ifdef BOOK_DEVICE_JAR
TEST_F(Start, asksJavaInTheOrderThatTheDeviceExpects)
{
    put("package/zulists/Promo.plist", "<plist version=\"1.0\"><dict><key>kites</key><dict><key>urlscheme</key>"
                                       "<string>kites://</string></dict></dict></plist>");
    // The machine has to run before the book starts, or the calls made during the launch would not
    // be recorded.
    if (!pelio2d::Java::start(BOOK_DEVICE_JAR, {{"book.folder", writable}, {"java.awt.headless", "true"}}))
        GTEST_SKIP() << "no Java machine";
    start("zh");

    // The scheme comes from the promotion list written above, and the dimension china from
    // starting in Chinese.
    string expected = "Pelio2dHelperExt.canOpenUrl(kites://)\nLocalyticsBridge.setDimension(china, 8)\n";
    for (int flag = 1; flag <= 9; flag++)
        expected += "Pelio2dHelperExt.getFlagByNumber(" + std::to_string(flag) + ")\n";
    for (const string call :
         {"isLanguageOn", "initLanguageDisplay", "initVersionNumberDisplay", "initMemoryDisplay", "initFlagsDisplay"})
        expected += "Pelio2dHelperExt." + call + "()\n";
    // Each question whether somebody is logged in.
    for (int question = 0; question < 3; ++question)
        expected += "LocalyticsBridge.setDimension(Unregistered, 3)\n";
    expected += "LocalyticsBridge.setDimension(zh, 7)\nLocalyticsBridge.setDimension(Debug, 0)\n"
                "LocalyticsBridge.screenFlow(SplashScene)\nLocalyticsBridge.tagEvent(Splash Screen Started)\n";
    // The whole text is compared, so an extra, missing or displaced call fails the test.
    EXPECT_EQ(JavaClass{"com/brightmoss/util/Device"}.call<string>("takeCalls"), expected);
}
#endif

} // namespace
} // namespace zu
