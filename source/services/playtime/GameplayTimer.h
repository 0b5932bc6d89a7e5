#pragma once

#include "core/AppLifeListener.h"
#include "core/Services.h"
#include "core/StopWatch.h"

namespace zu {

constexpr int millisecondsPerMinute = 60000;

/// The daily limit of play time: whether it is on, the allowance, and what is left of today.
///
/// Time counts on the wall clock between `run` and `stop`, and never in the background. Every change of the local day
/// of the year brings a fresh allowance, also when somebody sets the clock. All of it survives a restart. Times are in
/// milliseconds. GL thread.
class GameplayTimer : public AppLifeListener, public PlayTimeServices {
public:
    static GameplayTimer* getInstance();
    /// At start-up: reads the stored state, and lets the play scenes ask this timer.
    static void install();

    bool isActive() override { return active; }
    /// What is left of today, at least 0.
    int getTime();
    int time() override { return getTime(); }
    /// The allowance of a day.
    int getDefaultTime() const;
    /// Today begins anew with this allowance.
    void setTimer(bool on, int allowance);
    /// Leaves a quarter of an hour, whatever the allowance is.
    void postpone();

    void run() override;
    void stop() override;

    /// True when the limit is on and used up. Then the time-is-up dialog opens and later runs one of the callbacks,
    /// unless it is open already or the scene is changing. The place is for the analytics.
    bool checkTimeout(const std::string& place, Callback onExit, Callback onPostpone) override;
    void setDialogOpened(bool opened) { dialogOpened = opened; }
    /// True once for each change of the day, which renews the allowance.
    bool newDay();

    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

private:
    GameplayTimer() { load(); }

    void load();
    int remainingNow() const;
    /// Stores it, and counts on from there.
    void setRemaining(int value);

    /// When the stopwatch was started last. Below 0 after an overrun.
    int remaining = 0;
    bool running = false, active = false, dialogOpened = false, inBackground = false;
    StopWatch stopWatch;
};

} // namespace zu
