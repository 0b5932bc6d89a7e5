/*
 * Tests the settings dialog and its parts: the gate in front of it, the play time limit, the
 * sliders and mute buttons, the logout and the start with damaged files. Most tests start the book
 * on a device, open the settings through the gate, and then tap nodes by their names or by their
 * translated texts. The timer, the sounds, the mute state and the mute manager are shared by the
 * whole program, so tests set the values they rely on themselves. Effects are read from these
 * shared objects as well as from what is on the screen.
 */
#include "SettingsFixture.h"
#include "screens/buttonbar/MuteToggle.h"
#include "screens/buttonbar/StandardButtons.h"
#include "screens/settings/BubbleDialog.h"
#include "screens/settings/SettingsAnalyticsController.h"
#include "screens/settings/SoundSliders.h"
#include "screens/settings/TimerSettingsDialog.h"
#include "services/playtime/GameplayTimer.h"
#include "sound/MusicMute.h"
#include "sound/SoundsController.h"

using namespace pelio2d;
using namespace zu;
using testing::HasSubstr;

namespace {

using SettingsDialog = SettingsFixture;

SoundsController& sounds()
{
    return *SoundsController::shared();
}

TEST_F(SettingsDialog, AGateThatIsGivenUpTellsTheOwnerOnceAndFreesTheDialog)
{
    start("en", support::smallTablet);
    // The last way holds the second picture for as long as passGate holds the first: a wrong
    // answer gives up just like closing does.
    const std::function<void()> ways[] = {[&] { tap("close"); }, [&] { key(KeyCode::Back); },
                                          [&] { hold(desktop::centreOf(*desktop::findNode("gate-picture-2")), 1.3); }};
    for (const auto& giveUp : ways) {
        int closings = 0;
        // Only a weak reference is kept, so that the test does not itself keep the dialog alive
        // and the last check can tell whether it was freed.
        const WeakRef<StandardDialog> settings = Settings::create();
        settings.lock()->setCloseButtonCallback([&] { closings++; });
        settings.lock()->open();
        frames(1);
        // While the gate is up, the settings themselves are not yet open.
        EXPECT_FALSE(find<Settings>());
        giveUp();
        EXPECT_EQ(closings, 1);
        EXPECT_FALSE(settings.lock());
    }
}

TEST_F(SettingsDialog, NoTouchReachesTheSceneBehindATabletsDialog)
{
    // The button is tapped twice where it lies behind a dialog, first behind the settings and then
    // with the timer's dialog open too. Neither tap may be counted.
    start("en", support::smallTablet);
    int presses = 0;
    StandardButtons* bar = place(*scene, StandardButtons::create(), {});
    bar->addButton(STANDARD_BUTTON_HELP, [&](Object*) { presses++; });
    openSettings();
    tap(bar->getButtonPosition(STANDARD_BUTTON_HELP));
    tap("timer");
    tap(bar->getButtonPosition(STANDARD_BUTTON_HELP));
    EXPECT_EQ(presses, 0);

    tap("timer");
    EXPECT_FALSE(find<TimerSettingsDialog>()) << "its own switch closes it";
    EXPECT_FALSE(GameplayTimer::getInstance()->isActive());
}

TEST_F(SettingsDialog, AWideTabletShowsTheTitleBarAndThePlayTimeWhole)
{
    start("en", {"wide tablet", 1280, 540, 80});
    openSettings();
    const Rect screen = director.visibleArea();
    for (const char* part : {"close", "timer"}) {
        const Node* node = desktop::findNode(part);
        ASSERT_TRUE(node) << part;
        // The node's own rectangle is carried through all its parents into the world, so their
        // scales and offsets count. Only the upper and lower edges are compared, since the screen
        // is wide and low.
        const Rect area = node->nodeToWorld().transform(Rect({0, 0}, node->getContentSize()));
        EXPECT_GE(area.getMinY(), screen.getMinY()) << part;
        EXPECT_LE(area.getMaxY(), screen.getMaxY()) << part;
    }
}

TEST_F(SettingsDialog, OnlyStartLeavesTheLimitOn)
{
    GameplayTimer& timer = *GameplayTimer::getInstance();
    for (const support::Device& device : {support::smallTablet, smallPhone}) {
        SCOPED_TRACE(device.name);
        start("en", device);
        // The timer outlives a restart, and the first round leaves it running, so each round sets
        // it back.
        timer.setTimer(false, 15 * millisecondsPerMinute);
        openSettings();
        tap("timer");
        tap("less-time");
        key(KeyCode::Back);
        EXPECT_FALSE(timer.isActive());
        // The times go round in a circle: one step below 15 minutes is 120. Leaving by the back
        // key keeps this as the default but does not switch the limit on.
        EXPECT_EQ(timer.getDefaultTime(), 120 * millisecondsPerMinute);
        EXPECT_FALSE(desktop::findNode("120 minutes"));

        tap("timer");
        // From 120 the first step leads round to 15 and the second to 30, which the start then
        // shows.
        tap("more-time");
        tap("more-time");
        tapText("BUTTON_START");
        EXPECT_TRUE(timer.isActive());
        EXPECT_TRUE(desktop::findNode("30 minutes"));
    }
}

TEST_F(SettingsDialog, ABubbleClosesOnlyForATouchOutside)
{
    // Set before the start, so that the bubble has a text by which it can be tapped.
    UserDefaults::setText("application_version", "7.1");
    start("en", smallPhone);
    openSettings();
    tap("version");
    tap("7.1");
    EXPECT_TRUE(find<BubbleDialog>());
    // The touch outside is used up by the bubble: it closes, but the button under the finger does
    // not, and the settings stay open.
    tap("close");
    EXPECT_FALSE(find<BubbleDialog>());
    EXPECT_TRUE(find<Settings>());
}

TEST_F(SettingsDialog, ALoggedInParentSeesTheAddressAndLogsOutAfterAQuestion)
{
    start("en", support::phone);
    TempData[keys::loginEmail] = "nur@example.org";
    TempData[keys::loginPassword] = "light";
    openSettings();
    save("logged-in");
    EXPECT_TRUE(desktop::findNode("nur@example.org"));
    EXPECT_FALSE(desktop::findNode(tr["FP2_LOGOUT"].getText())) << "the button is hidden";

    // The button cannot be tapped while it is hidden, so its callback is called directly. A no
    // must leave the login as it was.
    find<Settings>()->logoutButtonCallback();
    tapText("LABEL_LOGOUT_NO");
    EXPECT_EQ(Shared::getLoginEmail(), "nur@example.org");
    find<Settings>()->logoutButtonCallback();
    tapText("LABEL_LOGOUT_YES");
    EXPECT_EQ(Shared::getLoginEmail(), "");
    EXPECT_FALSE(find<Abstract_Dialog>());
}

TEST_F(SettingsDialog, ASliderFollowsTheFingerFromTheSideWhereReadingBegins)
{
    // For Arabic every horizontal distance is negated, so one set of numbers tests both
    // directions.
    for (const auto& [language, side] : {std::pair{"en", 1.f}, {"ar", -1.f}}) {
        SCOPED_TRACE(language);
        start(language, support::smallTablet);
        const Vec2 middle(600, 300);
        Slider* slider = place(*scene, Slider::create(true), middle);
        // -1 is no percentage, so it shows that the listener has not been called.
        int value = -1;
        slider->setOnValueChangedListener([&](int now) { value = now; });
        drag(middle + Vec2(0, 100), {0, -100});
        EXPECT_EQ(value, -1) << "the touch began beside the track";
        tap(middle + Vec2(-90 * side, 0));
        EXPECT_EQ(value, 25);
        tap("minus");
        // The minus button takes off 10.
        EXPECT_EQ(value, 15);
        // It begins 20 beside the middle of the track, which still grips it, unlike the 100 above.
        // It goes far beyond the other end, where the value stops at 100.
        drag(middle + Vec2(-127 * side, 20), {500 * side, 0});
        EXPECT_EQ(value, 100);
        // 25 was the value before the minus button, and the drag did not replace it.
        EXPECT_EQ(slider->getPrevValue(), 25) << "a drag stores nothing";
    }
}

TEST_F(SettingsDialog, TheMusicSliderAndEveryToggleShowWhatIsHeard)
{
    start("en", support::smallTablet);
    Shared::setMuteManager(nullptr);
    setMusicMuted(true);
    StandardButtons* bar = place(*scene, StandardButtons::create(), {});
    const MuteToggle* toggles[] = {dynamic_cast<MuteToggle*>(bar->addButton(STANDARD_BUTTON_MUTE, {})),
                                   dynamic_cast<MuteToggle*>(bar->addButton(STANDARD_BUTTON_MUTE_BOTTOM, {}))};
    // Compares the shared state and both buttons at once; a toggle shows its second picture, index
    // 1, while the music is muted.
    const auto expectMuted = [&](bool muted) {
        EXPECT_EQ(isMusicMuted(), muted);
        for (const MuteToggle* toggle : toggles)
            EXPECT_EQ(toggle->selectedIndex(), int(muted));
    };
    const Vec2 middle(600, 300);
    MuteSlider* slider = place(*scene, MuteSlider::create(), middle);
    // Any value above zero that is set here also ends the mute from the beginning.
    slider->setValue(40);
    expectMuted(false);
    EXPECT_FLOAT_EQ(sounds().getBackgroundMusicVolume(), 0.4f);

    drag(middle + Vec2(-30, 0), {-300, 0});
    EXPECT_EQ(slider->getPercentage(), 0);
    expectMuted(true);
    bar->simulatePressButton(STANDARD_BUTTON_MUTE_BOTTOM);
    expectMuted(false);
    EXPECT_FLOAT_EQ(sounds().getBackgroundMusicVolume(), 0.4f) << "as before the drag, and not its last step";
}

TEST_F(SettingsDialog, OpeningChangesNoVolumeAndMutesNoSecondTime)
{
    // Counts what reaches the scripts' side. It lives on the stack, so the manager is set back to
    // nullptr before the test ends, or a pointer to a dead object would remain.
    struct Scripts : Shared::MuteManager {
        void mute() override { calls++; }
        void unmute() override { calls++; }
        int calls = 0;
    } scripts;
    start("en", support::smallTablet);
    Shared::setMuteManager(&scripts);
    setMusicMuted(true);
    // A crooked value, which would show if creating the dialog rounded it to a step of the slider.
    sounds().setEffectsVolume(0.53f, true);
    Settings::create();
    Shared::setMuteManager(nullptr);
    EXPECT_EQ(scripts.calls, 0);
    EXPECT_FLOAT_EQ(sounds().getEffectsVolume(), 0.53f);
}

TEST_F(SettingsDialog, OpensWithDamagedFilesAndValues)
{
    // Both helpers only prepare the damage and return it as a function, because it must be done
    // between stop and start. "soon" is neither a number nor a yes or no.
    const auto store = [](const char* key) { return [key] { UserDefaults::setText(key, "soon"); }; };
    const auto list = [this](const char* text) { return [=] { files.put("zulists/Languages.plist", text); }; };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"gameplayTimerDefaultValue", store("gameplayTimerDefaultValue")},
        {"gameplayTimerActive", store("gameplayTimerActive")},
        {"EffectsVolume", store("EffectsVolume")},
        {"flags/zh.png", [this] { files.remove("images/flags/zh.png"); }},
        {"lacks its code or name", list("<plist><array><integer>3</integer></array></plist>")},
        {"Languages.plist", list("<plist><arr")},
    };
    for (const auto& [reported, damage] : cases) {
        SCOPED_TRACE(reported);
        stop();
        damage();
        // Cleared after the damage, so that only failures from this start count. Nothing in the
        // loop undoes earlier damage, so other failures may stand beside the expected one, and it
        // is enough that one of them names it.
        log.clear();
        start("en", support::smallTablet);
        openSettings();
        EXPECT_TRUE(find<Settings>());
        EXPECT_THAT(log.failures(), testing::Contains(HasSubstr(reported)));
    }
}

TEST(SettingsAnalytics, VolumesFallIntoRanges)
{
    // 0 and 100 have ranges of their own. The other pairs stand at the borders, where an error by
    // one would show: 20 still belongs to the first range and 21 to the second.
    for (const auto& [percent, range] :
         {std::pair{0, "0"}, {1, "1 - 20"}, {20, "1 - 20"}, {21, "21 - 40"}, {99, "81 - 99"}, {100, "100"}})
        EXPECT_EQ(SettingsAnalyticsController::getRangeForValue(percent), range);
}

} // namespace
