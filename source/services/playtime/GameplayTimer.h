#pragma once

#include "core/AppLifeListener.h"
#include "core/Services.h"

#include <chrono>

namespace zu {

constexpr int millisecondsPerMinute = 60000;

/// The daily limit of play time: whether it is on, the allowance, and what is left of today.
///
/// Between `run` and `stop` each frame uses up the time since the one before. A long gap is none that anybody played:
/// the book was in the background, the device slept, or somebody set the clock. What is left is stored once a minute,
/// so a killed process gives no more than that back. Every change of the local day of the year brings a fresh
/// allowance. Times are in milliseconds. GL thread.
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

    using Clock = std::chrono::system_clock;

    void load();
    void countFrame();
    void setRemaining(int milliseconds);
    void store();

    /// Finer than milliseconds, of which each frame would drop a fraction.
    Clock::duration remaining{}, stored{};
    Clock::time_point lastFrame;
    bool running = false, active = false, dialogOpened = false;
};

} // namespace zu
