/*
 * Puts a StandardButtons bar into a running scene and checks where its buttons stand, what a press
 * does and when the bar is disabled. The start helper begins the book anew with a fresh bar, and
 * presses go to the place that the bar itself reports for an id. Some buttons lead through a gate,
 * which a test passes by holding a picture or leaves with the Back key. Muting, volume, play time
 * and the web page are reached through shared objects outside the bar, so their state has to be
 * set or checked separately.
 */
#include "screens/buttonbar/StandardButtons.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/scene/Sprite.h"
#include "screens/buttonbar/MuteToggle.h"
#include "services/playtime/GameplayTimer.h"
#include "services/web/WebViewReact.h"
#include "sound/MusicMute.h"
#include "sound/SoundsController.h"
#include "support/Assertions.h"
#include "support/BookFixture.h"
#include "ui/dialogs/NoSoundWarningDialog.h"

#include <set>

using namespace pelio2d;
using namespace zu;

namespace {

constexpr support::Device fourToThree{"tablet", 512, 384, 70};

class ButtonBar : public support::BookFixture {
protected:
    void TearDown() override
    {
        // The test's reference goes before the book stops, so that it does not keep the bar alive
        // beyond it.
        bar = nullptr;
        stop();
    }

    void startWithBar(const std::string& language = "en", const support::Device& device = fourToThree)
    {
        start(language, device);
        bar = place(*scene, StandardButtons::create(), {});
    }

    /// From the middle of the window.
    std::pair<float, float> placeOf(int id) const
    {
        // (683, 384) is the middle of the 1366 x 768 design area, so a button at (1125, 698) is
        // reported as (442, 314). Rounding allows the exact comparison with whole numbers.
        const Vec2 point = bar->getButtonPosition(id) - Vec2(683, 384);
        return {std::round(point.x), std::round(point.y)};
    }
    void press(int id)
    {
        seconds(0.15);
        tap(bar->getButtonPosition(id));
    }

    Ref<StandardButtons> bar;
};

TEST_F(ButtonBar, ButtonsStandInTheirCornersAndSlideOverTheirEdges)
{
    // `in` is the place after adding, `out` the one after moveOut. Buttons slide 140 units over
    // their nearest side edge, 442 to 582, and the lower mute button over the bottom, -314 to
    // -454; the home button stays. Arabic mirrors the x values.
    const struct {
        const char* language;
        support::Device device;
        int id;
        std::pair<float, float> in, out;
    } cases[] = {
        {"en", fourToThree, STANDARD_BUTTON_SETTINGS, {442, 314}, {582, 314}},
        {"ar", fourToThree, STANDARD_BUTTON_SETTINGS, {-442, 314}, {-582, 314}},
        {"ar", fourToThree, STANDARD_BUTTON_HELP, {442, -314}, {582, -314}},
        {"en", fourToThree, STANDARD_BUTTON_HOME, {-442, 314}, {-442, 314}},
        {"en", fourToThree, STANDARD_BUTTON_MUTE_BOTTOM, {321, -314}, {321, -454}},
        {"en", {"tablet", 640, 400, 80}, STANDARD_BUTTON_PHOTO, {-544, -314}, {-684, -314}},
        {"en", {"phone", 720, 360, 200}, STANDARD_BUTTON_PAUSE, {-613, 272}, {-753, 272}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(std::to_string(one.id) + " " + one.language);
        // Language and device are given at the start, so every case needs a new one.
        startWithBar(one.language, one.device);
        bar->addButton(one.id, {});
        EXPECT_EQ(placeOf(one.id), one.in);
        bar->moveOut();
        seconds(0.7);
        EXPECT_EQ(placeOf(one.id), one.out);
    }
}

TEST_F(ButtonBar, RestartYieldsItsCornerToPlayNext)
{
    startWithBar();
    bar->addButton(STANDARD_BUTTON_RESTART, {});
    bar->addButton(STANDARD_BUTTON_PLAY_NEXT, {});
    // While the next button is shown, restart stands 121 units further in; hiding the other moves
    // it out to 442.
    EXPECT_EQ(placeOf(STANDARD_BUTTON_RESTART).first, 321);
    bar->setButtonVisible(STANDARD_BUTTON_PLAY_NEXT, false);
    EXPECT_EQ(placeOf(STANDARD_BUTTON_RESTART).first, 442);
}

TEST_F(ButtonBar, RefusesUnknownIdsAndIsEmptyAfterItsScene)
{
    startWithBar();
    {
        // The inner block ends the expectation at once, so an assertion later in the test is not
        // covered by it.
        const support::ExpectedAssertions expected;
        EXPECT_FALSE(bar->addButton(3008, {}));
    }
    bar->addButton(STANDARD_BUTTON_MUTE, {});
    // `bar` keeps the object alive, but its menu is gone. The calls below must do without one, and
    // the simulated press must not mute the music.
    bar->removeFromParent();
    EXPECT_FALSE(bar->getMenu());
    EXPECT_FALSE(bar->addButton(STANDARD_BUTTON_HELP, {}));
    bar->moveIn();
    bar->setTouchEnabled(true);
    bar->setMuteButtonVertical();
    bar->simulatePressButton(STANDARD_BUTTON_MUTE);
    EXPECT_FALSE(isMusicMuted());
}

TEST_F(ButtonBar, MutingKeepsTheVolumeAndShowsOnLaterBars)
{
    startWithBar();
    SoundsController& sounds = *SoundsController::shared();
    sounds.setBackgroundMusicVolume(0.6f, true);
    std::vector<bool> heard;
    // Records the mute state at the moment of the call, which is how the order of callback and
    // muting can be seen.
    bar->addButton(STANDARD_BUTTON_MUTE, [&](Object*) { heard.push_back(isMusicMuted()); });
    press(STANDARD_BUTTON_MUTE);
    EXPECT_TRUE(isMusicMuted());
    EXPECT_EQ(sounds.getBackgroundMusicVolume(), 0);
    EXPECT_THAT(heard, testing::ElementsAre(false)) << "the caller's callback comes first";

    startWithBar();
    // Index 1 is the muted picture: the new bar has to take over a state that was set through the
    // old one. Unmuting then restores the 0.6 from before.
    EXPECT_EQ(static_cast<MuteToggle*>(bar->addButton(STANDARD_BUTTON_MUTE_BOTTOM, {}))->selectedIndex(), 1);
    press(STANDARD_BUTTON_MUTE_BOTTOM);
    EXPECT_FALSE(isMusicMuted());
    EXPECT_FLOAT_EQ(sounds.getBackgroundMusicVolume(), 0.6f);

    // The volume is now 0 without being muted, so there is nothing to mute and the new button is
    // disabled.
    sounds.setBackgroundMusicVolume(0, true);
    EXPECT_FALSE(bar->addButton(STANDARD_BUTTON_MUTE, {})->isEnabled());
}

TEST_F(ButtonBar, TheMuteHintExplainsASilentDevice)
{
    startWithBar();
    bar->addButton(STANDARD_BUTTON_SETTINGS, {});
    // Only the settings button was added, so the hint must have come with it. It stays without
    // effect until muteCallback reports a silent device.
    press(STANDARD_BUTTON_MUTE_HINT);
    EXPECT_FALSE(find<NoSoundWarningDialog>());
    bar->muteCallback(true);
    press(STANDARD_BUTTON_MUTE_HINT);
    EXPECT_TRUE(find<NoSoundWarningDialog>());
}

TEST_F(ButtonBar, PlayWaitsForAParentWhenTheTimeIsUp)
{
    startWithBar();
    int plays = 0;
    bar->addButton(STANDARD_BUTTON_PLAY, [&](Object*) { plays++; });
    // A timer of 0 has run out at once, so play opens the gate instead of calling back. Leaving by
    // the Back key must not start the game.
    GameplayTimer::getInstance()->setTimer(true, 0);
    press(STANDARD_BUTTON_PLAY);
    key(KeyCode::Back);
    EXPECT_EQ(plays, 0);

    // This time the gate is passed, and the callback runs once. The bar then stays disabled, so a
    // third press changes nothing.
    press(STANDARD_BUTTON_PLAY);
    tap("postpone");
    hold(desktop::centreOf(*desktop::findNode("gate-picture-1")), 1.3);
    EXPECT_EQ(plays, 1);
    press(STANDARD_BUTTON_PLAY);
    EXPECT_EQ(plays, 1) << "the bar stays disabled after a start";
}

TEST_F(ButtonBar, AFailedGateEnablesTheBarAgain)
{
    startWithBar();
    bar->addButton(STANDARD_BUTTON_FOR_PARENTS, {});
    press(STANDARD_BUTTON_FOR_PARENTS);
    EXPECT_FALSE(bar->getMenu()->isEnabled());
    key(KeyCode::Back);
    EXPECT_TRUE(bar->getMenu()->isEnabled());
}

TEST_F(ButtonBar, AButtonWhoseActionThrowsEnablesTheBarAgain)
{
    startWithBar();
    for (const int id : {STANDARD_BUTTON_HOME, STANDARD_BUTTON_PLAY}) {
        // The exception must not leave the press: its text goes to the log, and the menu can be
        // used again.
        bar->addButton(id, [](Object*) { throw std::runtime_error("there is no such scene"); });
        press(id);
        EXPECT_TRUE(bar->getMenu()->isEnabled());
    }
    EXPECT_TRUE(log.contains("there is no such scene"));
}

TEST_F(ButtonBar, AWebPageDisablesTheBarUntilItClosesAndLeavesWithIt)
{
    startWithBar();
    bar->addButton(STANDARD_BUTTON_MORE_GAMES, {});
    bar->addButton(STANDARD_BUTTON_FOR_PARENTS, {});
    press(STANDARD_BUTTON_MORE_GAMES);
    seconds(1.2);
    EXPECT_TRUE(find<WebViewReact>());
    EXPECT_FALSE(bar->getMenu()->isEnabled());
    key(KeyCode::Back);
    // Closing the page takes some frames, so the menu is awaited instead of checked at once.
    ASSERT_TRUE(runUntil([&] { return bar->getMenu()->isEnabled(); }));

    press(STANDARD_BUTTON_FOR_PARENTS);
    hold(desktop::centreOf(*desktop::findNode("gate-picture-1")), 1.3);
    seconds(0.4);
    EXPECT_TRUE(find<WebViewReact>());
    // The second page is still open here and has to go together with the bar.
    bar->removeFromParent();
    EXPECT_FALSE(WebViewReact::isInitiated());
}

TEST_F(ButtonBar, MoreGamesPrefersBooksThenPromotedProducts)
{
    // `promoted` is "true" or "false" and becomes an empty plist tag such as <true/>.
    const auto product = [](const std::string& id, const std::string& promoted) {
        return "<key>" + id + "</key><dict><key>promo</key><" + promoted +
               "/><key>icon</key><string>snow</string></dict>";
    };
    const std::string book = product("kites", "false"), promoted = product("race", "true");
    const std::string others = product("maze", "false") + product("quiz", "false");
    // Kites has the same entry as maze and quiz, so its rank as a book does not come from this
    // list. Without products the name is empty.
    const std::pair<std::string, std::set<std::string>> cases[] = {
        {book + promoted + others, {"kites"}}, {promoted + others, {"race"}}, {others, {"maze", "quiz"}}, {"", {""}}};
    for (const auto& [products, expected] : cases) {
        files.put("zulists/Promo.plist", "<plist version=\"1.0\"><dict>" + products + "</dict></plist>");
        start("en", fourToThree);
        std::set<std::string> names;
        // Every new bar chooses again, and forty choices collect the names that can come up. With
        // two equally likely ones, missing either is practically impossible.
        for (int draw = 0; draw < 40; draw++)
            names.insert(StandardButtons::create()->addButton(STANDARD_BUTTON_MORE_GAMES, {})->getName());
        EXPECT_EQ(names, expected);
    }
}

} // namespace
