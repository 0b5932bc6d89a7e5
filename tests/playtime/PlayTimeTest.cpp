/*
 * Lets minutes pass on a clock of its own and checks how much of a daily allowance of play is left
 * and when the dialog for its end appears. Tests either let time pass with frames in between,
 * which counts as play in a play scene, or make the clock jump with none, as when the device
 * sleeps. Restarting the book reads the stored settings again, which shows what outlives a
 * process. The fixture also stands in for the account services, so it can see when the book leaves
 * for the menu.
 */
#include "core/AppLifeController.h"
#include "core/GameScene.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/scene/SceneTransition.h"
#include "platform/package/UserDefaults.h"
#include "services/playtime/GameplayTimer.h"
#include "services/playtime/TimerRunoutDialog.h"
#include "support/BookFixture.h"
#include "support/TestClock.h"
#include "ui/widgets/ContextMenu.h"

using namespace pelio2d;
using namespace std::chrono_literals;
using zu::TimerRunoutDialog;

namespace {

constexpr int minute = zu::millisecondsPerMinute;

class PlayTime : public support::BookFixture, zu::AccountServices {
protected:
    void SetUp() override
    {
        restart();
        timer.setTimer(true, 10 * minute);
    }
    void TearDown() override
    {
        stop();
        AccountServices::install(nullptr);
    }

    void restart()
    {
        // Also the first start of a test, so stop() has to cope with a book that isn't running.
        stop();
        UserDefaults::reload();
        start("en", support::smallTablet);
        AccountServices::install(this);
    }

    static Scene* playScene()
    {
        Scene* scene = Scene::create();
        scene->addChild(pooled(new zu::GameScene));
        return scene;
    }
    void play()
    {
        director.replaceScene(playScene());
        frames(1);
    }
    void read(std::chrono::seconds span)
    {
        // A frame runs at each step of the clock, so the timer sees the time go by;
        // clock.advance() alone jumps over it.
        clock.pass(span, [this] { frames(1); });
    }
    void runOut()
    {
        play();
        // Exactly the allowance that SetUp gives.
        read(10min);
        ASSERT_TRUE(find<TimerRunoutDialog>());
    }
    SceneTransition* beginTransition()
    {
        auto* transition = pooled(new SceneTransition);
        transition->initWithDuration(1, playScene());
        director.replaceScene(transition);
        frames(1);
        return transition;
    }

    zu::Callback goToMenu() override
    {
        return [this] {
            menus++;
            Scene* menu = Scene::create();
            // Kept to show that the menu gets the ordinary scheduler and not one that the dialog
            // put in its place.
            menuScheduler = &menu->scheduler();
            director.replaceScene(menu);
        };
    }

    support::TestClock clock;
    zu::GameplayTimer& timer = *zu::GameplayTimer::getInstance();
    int menus = 0;
    const Scheduler* menuScheduler = nullptr;
};

TEST_F(PlayTime, CountsOnlyInPlayScenesAndInTheForeground)
{
    read(1min);
    play();
    read(2min);
    for (const auto away : {3s, 3600s}) {
        zu::AppLifeController::applicationDidEnterBackground();
        clock.advance(away);
        zu::AppLifeController::applicationWillEnterForeground();
    }
    read(1min);
    // The first minute passed before there was a play scene and the absences don't count: 10 - 2 -
    // 1 = 7.
    EXPECT_EQ(timer.getTime(), 7 * minute);

    // The system ends the book while it is in the background.
    zu::AppLifeController::applicationDidEnterBackground();
    clock.advance(60min);
    restart();
    EXPECT_TRUE(timer.isActive());
    EXPECT_EQ(timer.getTime(), 7 * minute);
}

TEST_F(PlayTime, ASleepingDeviceOrAStoppedProcessUsesUpNothing)
{
    play();
    read(1min);
    // The jump lies between two frames. Neither the short nor the long one may count, so 10 - 1 -
    // 1 = 8 are left.
    for (const auto gap : {30s, 3600s}) {
        clock.advance(gap);
        frames(1);
    }
    read(1min);
    EXPECT_EQ(timer.getTime(), 8 * minute);
}

TEST_F(PlayTime, AKilledProcessGivesBackNoMoreThanTheLastMinute)
{
    play();
    read(5min + 30s);
    // Looks into the file, since that is all a killed process leaves. After five and a half
    // minutes it must hold the 5 minutes that were left at the last full one, and it may be
    // written a little later, hence the waiting.
    const auto kept = [&] {
        const std::string settings = support::readFile(files.writable + "defaults.plist");
        return settings.find("<string>" + std::to_string(5 * minute) + "</string>") != settings.npos;
    };
    EXPECT_TRUE(support::waitUntil(kept));
}

TEST_F(PlayTime, CountGoesOnFromOnePlaySceneToTheNext)
{
    play();
    read(1min);
    beginTransition()->finish();
    frames(1);
    read(2min);
    EXPECT_EQ(timer.getTime(), 7 * minute);
}

TEST_F(PlayTime, AnotherDayOrAllowanceStartsTheCountAnew)
{
    play();
    // One jump goes to the next day, the other to the day before the first. Each brings back all
    // 10 minutes, of which one is then used.
    for (const auto jump : {24h, -48h}) {
        read(4min);
        clock.advance(jump);
        frames(1);
        read(1min);
        EXPECT_EQ(timer.getTime(), 9 * minute);
    }
    timer.setTimer(true, 30 * minute);
    EXPECT_EQ(timer.getTime(), 30 * minute);

    timer.setTimer(false, 0);
    frames(1);
    EXPECT_FALSE(find<TimerRunoutDialog>());
}

TEST_F(PlayTime, AClockSetBackWithinTheDayGivesNoTime)
{
    play();
    // The steps give nothing back: 10 - 3 - 3 - 1 = 3. The test clock has to start late enough for
    // all steps back, including the hour below, to stay within one day.
    for (const auto step : {-1min, -120min}) {
        read(3min);
        clock.advance(step);
        frames(1);
    }
    read(1min);
    EXPECT_EQ(timer.getTime(), 3 * minute);
    clock.advance(-60min);
    restart();
    EXPECT_EQ(timer.getTime(), 3 * minute);
}

TEST_F(PlayTime, ANewDayFoundAtStartSurvivesAnotherRestart)
{
    runOut();
    stop();
    clock.advance(24h);
    restart();
    // The first start finds the new day; the second must read the renewed allowance and not the 0
    // stored the day before.
    restart();
    EXPECT_EQ(timer.getTime(), 10 * minute);
}

TEST_F(PlayTime, NoWayOutOfTheDialogGivesMoreTime)
{
    const Scheduler* main = &director.scheduler();
    runOut();
    zu::AppLifeController::applicationDidEnterBackground();
    zu::AppLifeController::applicationWillEnterForeground();
    tap("postpone");
    // The second picture is the wrong one, so the gate gives no time.
    hold(desktop::centreOf(*desktop::findNode("gate-picture-2")), 1.3);
    tap("postpone");
    // This one closes only the gate; the next one leaves the dialog for the menu.
    key(KeyCode::Back);
    ASSERT_TRUE(find<TimerRunoutDialog>());
    EXPECT_EQ(timer.getTime(), 0);

    key(KeyCode::Back);
    EXPECT_EQ(menus, 1);
    EXPECT_EQ(menuScheduler, main);
    EXPECT_FALSE(find<TimerRunoutDialog>());
    EXPECT_EQ(zu::storedOr("TimerDisplayCount", 0), 2) << "once for the background, once for the back key";

    // With nothing left, a play scene shows the dialog at once, even after a restart.
    for (int round = 0; round < 2; round++) {
        play();
        frames(1);
        EXPECT_TRUE(find<TimerRunoutDialog>());
        restart();
    }
    EXPECT_THAT(log.failures(), testing::IsEmpty());
}

TEST_F(PlayTime, PostponingThawsTheSceneForAQuarterOfAnHour)
{
    const Ref<Node> mover = Node::create();
    runOut();
    director.runningScene()->addChild(mover);
    // The scene is frozen under the dialog, so the action stands still until the gate is passed.
    mover->runAction(MoveBy::create(0.1f, {100, 0}));
    tap("postpone");
    EXPECT_EQ(mover->getPositionX(), 0);

    hold(desktop::centreOf(*desktop::findNode("gate-picture-1")), 1.3);
    seconds(0.2);
    EXPECT_FALSE(find<zu::Abstract_Dialog>());
    EXPECT_EQ(mover->getPositionX(), 100);
    EXPECT_EQ(menus, 0);
    read(5min);
    // Fifteen minutes were added to nothing, and five are used.
    EXPECT_EQ(timer.getTime(), 10 * minute);
}

TEST_F(PlayTime, TheNextDayTheDialogIsGoneAndThePageGoesOn)
{
    runOut();
    const Scene* page = director.runningScene();
    zu::AppLifeController::applicationDidEnterBackground();
    clock.advance(24h);
    zu::AppLifeController::applicationWillEnterForeground();
    frames(2);
    EXPECT_FALSE(find<TimerRunoutDialog>());
    EXPECT_EQ(director.runningScene(), page);
    read(1min);
    EXPECT_EQ(timer.getTime(), 9 * minute);
}

TEST_F(PlayTime, TheDialogDoesNotEndThePauseOfAnOpenContextMenu)
{
    const Scheduler* main = &director.scheduler();
    const Ref<zu::ContextMenu> menu = zu::ContextMenu::create();
    scene->addChild(menu);
    menu->showMenu();
    seconds(1);
    // With no allowance the time is out at once, so the dialog opens over the menu.
    timer.setTimer(true, 0);
    timer.checkTimeout("level", {}, {});
    tap("close");
    EXPECT_FALSE(find<TimerRunoutDialog>());
    // The menu's pause began before the dialog and must last until the menu itself is hidden.
    EXPECT_NE(&director.scheduler(), main);
    menu->hideMenu();
    EXPECT_EQ(&director.scheduler(), main);
}

TEST_F(PlayTime, TheDialogWaitsForTheEndOfASceneChange)
{
    SceneTransition* transition = beginTransition();
    // More than the whole allowance, but the dialog can't belong to a scene that is still on its
    // way in.
    read(11min);
    EXPECT_FALSE(find<TimerRunoutDialog>());
    transition->finish();
    EXPECT_TRUE(timer.checkTimeout("level", {}, {}));
    frames(2);
    EXPECT_TRUE(find<TimerRunoutDialog>());
    EXPECT_EQ(zu::storedOr("TimerDisplayCount", 0), 0) << "no earlier dialog has come and gone";
}

} // namespace
