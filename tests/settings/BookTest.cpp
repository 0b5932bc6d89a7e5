/*
 * Plays through the sample book from its menu: changing the language, muting the music, clearing
 * the progress and running out of play time. Each test begins with startAtMenu, and the steps
 * after it wait for log messages through await, which also demands that no failure was logged.
 * Calling startAtMenu again within a test restarts the book and shows what was really stored.
 * Every test runs on a small tablet and on a small phone.
 */
#include "SettingsFixture.h"
#include "screens/book/MainScene.h"
#include "screens/book/MenuScene.h"
#include "screens/book/SplashScene.h"
#include "screens/settings/SoundSliders.h"
#include "services/playtime/GameplayTimer.h"
#include "services/playtime/TimerRunoutDialog.h"
#include "sound/MusicMute.h"
#include "sound/SoundsController.h"
#include "support/TestClock.h"

using namespace pelio2d;
using namespace std::chrono_literals;
using namespace zu;

namespace support {
// Googletest finds this by the argument's namespace, so it has to stand in support. It makes the
// test's parameter print as the device's name.
void PrintTo(const Device& device, std::ostream* stream)
{
    *stream << device.name;
}
} // namespace support

namespace {

/// The settings as a family meets them, inside the sample book.
class InTheBook : public SettingsFixture, public testing::WithParamInterface<support::Device> {
protected:
    static constexpr Vec2 menuLantern{683, 224}, house{683, 200};

    // Has to come before the start: with these values and marker files the book opens without a
    // first run, and the packs "all" and "ar" count as downloaded.
    void SetUp() override
    {
        UserDefaults::setBool("isFirstRun", false);
        for (const char* pack : {"all", "ar"})
            support::writeFile(files.writable + "assets/" + pack + "/.ready", "");
    }

    // Flushing comes before reloading, or changes that were not yet written would be lost. The
    // language is the device's; one that was chosen and stored earlier wins over it.
    void startAtMenu(const std::string& language = "en")
    {
        stop();
        UserDefaults::flush();
        UserDefaults::reload();
        start(language, GetParam());
        SplashScene::goToMenu();
        awaitMenu();
    }
    // Waits for at most 100 steps of 0.09 seconds, so 9 seconds of the book's time. Clearing the
    // log at the end means that the next await for the same message needs it to be logged again. A
    // failed ASSERT leaves only this method, and the calling test goes on.
    void await(const std::string& logged)
    {
        for (int step = 0; step < 100 && !log.contains(logged); step++)
            seconds(0.09);
        ASSERT_TRUE(log.contains(logged)) << logged;
        EXPECT_THAT(log.failures(), testing::IsEmpty());
        log.clear();
    }
    void awaitMenu()
    {
        await("The menu is open");
        // Without a server, a right-to-left menu says that it could not look for updates.
        if (Shared::isRtlActive()) {
            ASSERT_TRUE(runUntil([] { return desktop::findNode("close"); }));
            tap("close");
        }
        seconds(0.7);
    }
    // The wait after the message covers the turning of the page.
    void openBook()
    {
        tap(menuLantern);
        await("Page 1 has started");
        seconds(1.7);
    }
    void openSettingsFromBar()
    {
        tap("settings");
        passGate();
        ASSERT_TRUE(find<Settings>());
    }
    // The device's name is part of the file's name, so the two runs do not overwrite each other's
    // pictures.
    void keep(const std::string& name) { save(GetParam().name + ("-" + name)); }

    support::TestClock clock;
};

TEST_P(InTheBook, TheMenuComesBackInTheChosenLanguageAndKeepsIt)
{
    startAtMenu();
    for (const std::string code : {"ar", "en_GB", "zh"}) {
        openSettingsFromBar();
        // On a phone the flags are behind a button of their own.
        if (isPhone())
            tapText("LABEL_SETTINGS_LANGUAGES");
        tap("flag-" + code);
        tapText("LABEL_LOGOUT_YES");
        awaitMenu();
        keep("menu-" + code);
        EXPECT_FALSE(find<Abstract_Dialog>());
        EXPECT_EQ(tr.getLanguage(), code);
        EXPECT_TRUE(desktop::findNode(tr["MAINPAGE_TITLE"].getText()));
        // The bar is mirrored for Arabic alone, so only there is the button left of the middle.
        EXPECT_EQ(desktop::centreOf(*desktop::findNode("settings")).x < 683, code == "ar");
    }
    // The device says English, but the last choice in the loop was "zh".
    startAtMenu();
    EXPECT_TRUE(desktop::findNode("灯笼"));
}

TEST_P(InTheBook, TheSliderAndTheContentsShareOneMute)
{
    startAtMenu("zh");
    openSettingsFromBar();
    MuteSlider* slider = find<MuteSlider>();
    slider->setValue(10);
    // One press takes off 10, so the slider goes from 10 to 0, and 0 mutes.
    slider->onMinus(nullptr);
    EXPECT_TRUE(isMusicMuted());

    startAtMenu("zh");
    openSettingsFromBar();
    EXPECT_EQ(find<MuteSlider>()->getPercentage(), 0);
    keep("settings-muted");
    tap("close");
    openBook();
    find<MainScene>()->showContentView();
    await("The contents are open");
    seconds(1.2);
    keep("contents-muted");
    tap(Vec2(683, director.visibleArea().getMaxY() - 75));
    EXPECT_FALSE(isMusicMuted());
    // Unmuting in the contents brings back the 10 percent from before the mute, although the book
    // was restarted in between.
    EXPECT_FLOAT_EQ(SoundsController::shared()->getBackgroundMusicVolume(), 0.1f);
}

TEST_P(InTheBook, ResetMakesTheLanternsDark)
{
    const auto lanterns = [&] { return support::readFile(files.writable + "lanterns.txt"); };
    startAtMenu();
    openBook();
    tap(house);
    // The page must be finished before going back, or there would be no lit lantern to reset.
    ASSERT_TRUE(runUntil([&] { return log.contains("Page 1 is done"); }));
    key(KeyCode::Back);
    awaitMenu();
    seconds(1);

    // By the keys this time.
    for (const int code : {KeyCode::Right, KeyCode::Right, KeyCode::Centre})
        key(code);
    passGate();
    tapText("LABEL_SETTINGS_CLEARALLLEVELS");
    keep("reset");
    tapText("LABEL_LOGOUT_NO");
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 1);
    EXPECT_THAT(lanterns(), testing::HasSubstr("lantern1 lit"));

    tapText("LABEL_SETTINGS_CLEARALLLEVELS");
    tapText("LABEL_LOGOUT_YES");
    awaitMenu();
    EXPECT_THAT(lanterns(), testing::HasSubstr("lantern1 dark"));
    openSettingsFromBar();
    // With nothing left to clear, the button is not offered.
    EXPECT_FALSE(desktop::findNode(tr["LABEL_SETTINGS_CLEARALLLEVELS"].getText()));
}

TEST_P(InTheBook, OneMinuteRunsOutIsPostponedAndRunsOutAgain)
{
    startAtMenu("zh");
    GameplayTimer::getInstance()->setTimer(true, millisecondsPerMinute);
    tap(menuLantern);
    await("Page 1 has started");
    const auto frame = [this] { frames(1); };
    clock.pass(1min, frame);
    // The minute is over, but the dialog waits until the page has turned.
    EXPECT_FALSE(find<TimerRunoutDialog>()) << "the page is still turning";
    seconds(1.7);
    keep("time-is-up");
    tap("postpone");
    passGate();
    EXPECT_FALSE(find<Abstract_Dialog>());
    // Postponing gave 15 more minutes, and now they are used up as well.
    clock.pass(15min, frame);
    tap("close");
    awaitMenu();

    // The menu's own timers run: the bar has come in, and the back key asks.
    key(KeyCode::Back);
    tapText("LABEL_LOGOUT_NO");
    openSettingsFromBar();

    // The used-up time outlives the restart: the lantern opens the dialog instead of the page, and
    // the page starts only after postponing.
    startAtMenu("zh");
    tap(menuLantern);
    seconds(2);
    EXPECT_FALSE(log.contains("Page 1 has started"));
    tap("postpone");
    passGate();
    await("Page 1 has started");
}

INSTANTIATE_TEST_SUITE_P(On, InTheBook, testing::Values(support::smallTablet, smallPhone));

} // namespace
