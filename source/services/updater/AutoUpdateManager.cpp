/*
 * Runs a loop on a background thread: update the mirror, pause for as long as the result calls
 * for, then let the GL thread copy the updater's shared state before the next run. The thread
 * starts only after setUp has built the updater, and stop destroys the updater only after the
 * thread has ended. Progress reports leave their result in state and hasNewFiles, from which
 * runOnce chooses the pause and decides whether loaded files must be forgotten.
 */
#include "services/updater/AutoUpdateManager.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Log.h"
#include "services/updater/FileOperations.h"
#include "services/updater/LoadedFiles.h"

#include <boost/date_time/posix_time/posix_time_duration.hpp>

#include <utility>

namespace zu {

using namespace std::chrono_literals;
using pelio2d::logError;
using pelio2d::logLine;

AutoUpdateManager* AutoUpdateManager::shared()
{
    static auto* instance = new AutoUpdateManager;
    return instance;
}

AutoUpdateManager::AutoUpdateManager()
    : sleep([](std::chrono::seconds time) { boost::this_thread::sleep(boost::posix_time::seconds(time.count())); })
{
}

void AutoUpdateManager::run(const std::string& game)
{
    // The thread stays joinable until stop has joined it, so a second call cannot replace a
    // running updater.
    if (thread.joinable())
        return;
    try {
        setUp(game);
        thread = boost::thread([this] { doUpdate(); });
    } catch (const std::exception& error) {
        logError("[AUTOUPDATER] exception: %s", error.what());
    }
}

void AutoUpdateManager::setUp(const std::string& game)
{
    const std::string root = Shared::getWritablePath();
    logLine("kavo: making root");
    if (makeDirectory(root))
        logLine("kavo: root made");
    if (Shared::getLang().empty())
        logError("Assert failed: %s", "You have to init languages before initing updater.");
    // For the game "x" and the language "en" this gives "auto.x/en/android".
    const std::string id = "auto." + game + "/" + Shared::getLang() + "/android";
    logLine("[AUTOUPDATER] setup: %s", id.c_str());
    updater = std::make_shared<Updater>(Updater::serviceUrl(), id, root + "/assets", false);
    errorCounter = 0;
}

void AutoUpdateManager::stop()
{
    if (!thread.joinable())
        return;
    updater->abort();
    // A run swallows the interruption that ends it, so the pause behind it needs another.
    do
        thread.interrupt();
    while (!thread.timed_join(boost::posix_time::milliseconds(10)));
    // The thread has been joined, so nothing uses the updater there. A copy still queued for the
    // GL thread holds only a weak pointer and skips it.
    updater.reset();
}

void AutoUpdateManager::doUpdate()
{
    for (;;) {
        sleep(runOnce());
        copySharedStateOnGlThread();
    }
}

void AutoUpdateManager::updateState(Updater::State reported, double)
{
    state = reported;
    // Once set, the flag survives failed runs until a run ends in Done or NothingNew.
    hasNewFiles |= reported == Updater::State::Progress;
}

/// Returns the pause before the next run.
std::chrono::seconds AutoUpdateManager::runOnce()
{
    using State = Updater::State;
    // Without this reset, a run that reports nothing would be judged by the result of the one
    // before.
    state = State::None;
    try {
        const auto report = [this](State reported, double progress) { updateState(reported, progress); };
        runBackgroundTask([&] { updater->update(report, true, false); });
    } catch (const std::exception& error) {
        logError("[AUTOUPDATER] exception: %s", error.what());
        return 10s;
    }

    switch (state) {
    case State::Done:
    case State::NothingNew:
        // Those of earlier runs that failed in the end, too.
        if (std::exchange(hasNewFiles, false))
            pelio2d::Director::shared().runOnGlThread(forgetLoadedFiles);
        logLine("[AUTOUPDATER] finished: %s", state == State::Done ? "OK" : "nothing new");
        return 1h;
    case State::ServerError:
        logLine("[AUTOUPDATER] failed: server error");
        // The pause grows by 10 seconds with each server error since setUp: 10, 20, and so on up
        // to 110 from the eleventh.
        errorCounter = std::min(errorCounter + 1, 11);
        return errorCounter * 10s;
    case State::ConnectionError:
        logLine("[AUTOUPDATER] failed: connection error");
        return 60s;
    default:
        return 0s;
    }
}

void AutoUpdateManager::copySharedStateOnGlThread()
{
    // Shared with the queued function, because an interruption can end this method before the GL
    // thread has run it.
    const auto copied = std::make_shared<std::atomic<bool>>(false);
    pelio2d::Director::shared().runOnGlThread([weak = std::weak_ptr(updater), copied] {
        if (const auto alive = weak.lock())
            alive->copySharedState();
        *copied = true;
    });
    // Frames stand still while the application is in the background, so this may take long.
    while (!*copied)
        boost::this_thread::sleep(boost::posix_time::milliseconds(50));
}

} // namespace zu
