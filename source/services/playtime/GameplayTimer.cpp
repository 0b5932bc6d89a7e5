/*
 * Counts today's play time down by the clock and keeps the rest in the user defaults. `install`
 * has `countFrame` called in every frame, but time is used up only between `run` and `stop`.
 * Reading the time through `getTime` first renews the allowance if the day has changed.
 * `checkTimeout` builds on that: with nothing left it stops the count and opens the dialog, whose
 * postpone path starts the count again.
 */
#include "services/playtime/GameplayTimer.h"

#include "core/DataStorage.h"
#include "core/StopWatch.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/scene/SceneTransition.h"
#include "platform/package/UserDefaults.h"
#include "services/playtime/TimerRunoutDialog.h"

#include <algorithm>
#include <ctime>

namespace zu {

using namespace std::chrono_literals;

namespace {

// These strings name values already stored on devices. Another spelling would make `load` fall
// back to the defaults.
constexpr auto allowanceKey = "gameplayTimerDefaultValue", remainingKey = "gameplayTimerCurrentVaule";
constexpr auto activeKey = "gameplayTimerActive", dayKey = "gameplayTimerCurrentDay";
constexpr int quarterHour = 15 * millisecondsPerMinute;

int dayOfYear()
{
    const std::time_t now = std::chrono::system_clock::to_time_t(StopWatch::now());
    std::tm local{};
    localtime_r(&now, &local);
    return local.tm_yday;
}

/// A dialog would leave with the old scene, or freeze a transition during which nobody can touch it.
bool isSceneChanging()
{
    const pelio2d::Director& director = pelio2d::Director::shared();
    return director.nextScene() || !director.runningScene() ||
           dynamic_cast<pelio2d::SceneTransition*>(director.runningScene());
}

} // namespace

GameplayTimer* GameplayTimer::getInstance()
{
    static auto* timer = new GameplayTimer;
    return timer;
}

void GameplayTimer::install()
{
    GameplayTimer* timer = getInstance();
    timer->load();
    PlayTimeServices::install(timer);
    // Dialogs stop the main scheduler, but the time goes on.
    pelio2d::Director::shared().services().addUpdate(timer, [timer](float) { timer->countFrame(); });
}

void GameplayTimer::load()
{
    running = dialogOpened = false;
    active = storedOr(activeKey, false);
    // On a new day `newDay` has already set and stored the full allowance, so the old rest must
    // not be read over it.
    if (!newDay())
        remaining = stored = std::chrono::milliseconds(storedOr(remainingKey, quarterHour));
}

bool GameplayTimer::newDay()
{
    // A damaged day is no day, so it is replaced at once and not reported in every frame.
    const int today = dayOfYear();
    if (PersistentData(dayKey, "0") == std::to_string(today))
        return false;
    setRemaining(getDefaultTime());
    PersistentData[dayKey] = today;
    return true;
}

void GameplayTimer::countFrame()
{
    constexpr auto longestFrame = 10s;
    const Clock::time_point now = StopWatch::now();
    // `lastFrame` moves on even while the timer stands, so a pause is not charged later. A gap
    // that is negative or above ten seconds is dropped whole, not shortened: 16 ms count, 11 s
    // count as nothing.
    const Clock::duration passed = now - std::exchange(lastFrame, now);
    if (!running || passed < 0s || passed > longestFrame)
        return;
    remaining = std::max<Clock::duration>(remaining - passed, 0s);
    // Compares with the value last written: after a save at 15 minutes, the next comes once 14 or
    // less are left.
    if (stored - remaining >= 1min)
        store();
}

void GameplayTimer::setRemaining(int milliseconds)
{
    remaining = std::chrono::milliseconds(milliseconds);
    store();
}

void GameplayTimer::store()
{
    stored = remaining;
    pelio2d::UserDefaults::setText(remainingKey, std::to_string(remaining / 1ms));
    pelio2d::UserDefaults::flushLater();
}

int GameplayTimer::getTime()
{
    newDay();
    return std::max(int(remaining / 1ms), 0);
}

int GameplayTimer::getDefaultTime() const
{
    return storedOr(allowanceKey, quarterHour);
}

void GameplayTimer::setTimer(bool on, int allowance)
{
    PersistentData[allowanceKey] = allowance;
    PersistentData[activeKey] = on;
    setRemaining(allowance);
    active = on;
    // Switching the limit off ends the count, but switching it on does not start one; that takes a
    // call of `run`.
    running = running && on;
}

void GameplayTimer::postpone()
{
    setRemaining(quarterHour);
}

void GameplayTimer::run()
{
    if (!active || running)
        return;
    lastFrame = StopWatch::now();
    running = true;
}

void GameplayTimer::stop()
{
    if (std::exchange(running, false))
        store();
}

void GameplayTimer::applicationDidEnterBackground()
{
    if (running)
        store();
}

void GameplayTimer::applicationWillEnterForeground()
{
    lastFrame = StopWatch::now();
}

bool GameplayTimer::checkTimeout(const std::string& place, Callback onExit, Callback onPostpone)
{
    // The time is asked first, so a new day is noticed even while the limit is off.
    if (getTime() > 0 || !active)
        return false;
    stop();
    // Still true without a new dialog, as the time is up all the same. A later call can open it
    // once the scene has settled.
    if (dialogOpened || isSceneChanging())
        return true;

    // The count was stopped above, so playing on has to start it again, after the caller's own
    // callback.
    const auto playOn = [this, onPostpone = std::move(onPostpone)] {
        if (onPostpone)
            onPostpone();
        run();
    };
    if (TimerRunoutDialog* dialog = TimerRunoutDialog::create(place, std::move(onExit), playOn)) {
        dialog->open();
        dialogOpened = true;
    }
    return true;
}

} // namespace zu
