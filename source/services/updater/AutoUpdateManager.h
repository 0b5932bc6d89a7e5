#pragma once

#include "platform/engine/base/Object.h"
#include "services/updater/Updater.h"

#include <boost/thread/thread_only.hpp>

#include <chrono>

namespace zu {

/// Keeps a second mirror, "tmp/assets" in the writable folder, up to date on a thread of its own, without asking.
///
/// It checks every hour, and sooner after a failure. It stays with the language that was current when it started.
class AutoUpdateManager : public pelio2d::Object {
public:
    static AutoUpdateManager* shared();

    /// Does nothing while it is running. GL thread.
    void run(const std::string& game);
    /// Cancels the run or the pause, and waits for the thread. GL thread.
    void stop();

    /// Makes the pauses, and must be an interruption point. Tests replace it before `run`.
    std::function<void(std::chrono::seconds)> sleep;

private:
    AutoUpdateManager();
    void setUp(const std::string& game);
    [[noreturn]] void doUpdate();
    std::chrono::seconds runOnce();
    void copySharedStateOnGlThread();
    void updateState(Updater::State reported, double);

    boost::thread thread;
    std::shared_ptr<Updater> updater;
    /// These belong to the thread.
    int errorCounter = 0;
    Updater::State state = Updater::State::None;
    bool hasNewFiles = false;
};

} // namespace zu
