#include "services/playtime/GameplayTimer.h"

#include "core/DataStorage.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/SceneTransition.h"
#include "services/playtime/TimerRunoutDialog.h"

#include <algorithm>
#include <climits>
#include <ctime>

namespace zu {

namespace {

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
    getInstance()->load();
    PlayTimeServices::install(getInstance());
}

void GameplayTimer::load()
{
    running = dialogOpened = inBackground = false;
    active = storedOr(activeKey, false);
    if (!newDay())
        remaining = storedOr(remainingKey, quarterHour);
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

int GameplayTimer::remainingNow() const
{
    const int64_t elapsed = running && !inBackground ? std::max(stopWatch.getTime(), 0) : 0;
    return int(std::clamp<int64_t>(remaining - elapsed, INT_MIN, INT_MAX));
}

void GameplayTimer::setRemaining(int value)
{
    remaining = value;
    stopWatch.start();
    PersistentData[remainingKey] = value;
}

int GameplayTimer::getTime()
{
    newDay();
    // Play scenes ask in every frame. Counted time is taken off each second, so a clock that is set back cannot return
    // it. Doing so in every frame would drop a fraction of a millisecond each time.
    constexpr int second = 1000;
    if (const int elapsed = stopWatch.getTime(); elapsed < 0 || elapsed >= second) {
        remaining = remainingNow();
        stopWatch.start();
    }
    return std::max(remainingNow(), 0);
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
    stopWatch.start();
    running = true;
}

void GameplayTimer::stop()
{
    if (running)
        setRemaining(remainingNow());
    running = false;
}

void GameplayTimer::applicationDidEnterBackground()
{
    if (running)
        setRemaining(remainingNow());
    inBackground = true;
}

void GameplayTimer::applicationWillEnterForeground()
{
    if (std::exchange(inBackground, false))
        stopWatch.start();
}

bool GameplayTimer::checkTimeout(const std::string& place, Callback onExit, Callback onPostpone)
{
    if (getTime() > 0 || !active)
        return false;
    stop();
    if (dialogOpened || isSceneChanging())
        return true;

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
