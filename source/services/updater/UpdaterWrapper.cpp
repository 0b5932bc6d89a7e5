/*
 * Runs one updater on a worker thread and lets the GL thread follow it by polling. The worker
 * reports through callback, which stores state and progress under a mutex; state reads them under
 * the same lock. A run needs set before start, and done or abort after it: the thread stays
 * joinable until one of them has joined it, and start throws until then. After done the updater is
 * still there and can run again, while abort discards it.
 */
#include "services/updater/UpdaterWrapper.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/base/WeakRef.h"
#include "platform/engine/scene/Node.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <boost/thread/thread_only.hpp>

#include <mutex>

namespace zu {
namespace {

constexpr auto pollName = "updateProgress";

struct Session {
    std::string lang;
    std::unique_ptr<Updater> updater;
    boost::thread updaterThread;
    pelio2d::WeakRef<pelio2d::Node> polling;
    /// Guards what follows.
    std::mutex mutex;
    std::pair<Updater::State, double> state;
    bool hasNewFiles = false;
};

Session& session()
{
    // Never destroyed, so that the mutex and a thread that may still run outlive static
    // destruction.
    static auto* only = new Session;
    return *only;
}

std::string contentDirectory()
{
    return Shared::getWritablePathLibrary() + "assets";
}

} // namespace

void UpdaterWrapper::setLang(const std::string& code)
{
    session().lang = code;
}

std::string UpdaterWrapper::getLang()
{
    return session().lang.empty() ? Shared::getLang() : session().lang;
}

void UpdaterWrapper::set(const std::string& game, bool installedLanguageOnly)
{
    abort();
    // The game "abc" in the language "en" gives "abc/en/android".
    const std::string id = game + "/" + getLang() + "/android";
    pelio2d::logLine("Setup updater: %s", id.c_str());
    session().updater = std::make_unique<Updater>(Updater::serviceUrl(), id, contentDirectory(), installedLanguageOnly);
}

void UpdaterWrapper::start(bool autoConfirm, pelio2d::Node& manager, std::function<void(float)> poll)
{
    Session& current = session();
    if (current.updaterThread.joinable())
        throw std::runtime_error("Updater thread already active");
    if (!current.updater)
        throw std::runtime_error("The updater has not been set up");
    // Reset before the worker starts, so the first poll cannot see the final state of an earlier
    // run.
    callback(Updater::State::None, 0);
    current.updater->copySharedState();
    // The worker holds a plain pointer. That works because abort joins the thread before it frees
    // the updater.
    current.updaterThread = boost::thread([updater = current.updater.get(), autoConfirm] {
        runBackgroundTask([&] { updater->update(callback, autoConfirm, false); });
    });
    manager.schedule(pollName, 0, std::move(poll));
    current.polling = &manager;
}

std::pair<Updater::State, double> UpdaterWrapper::state()
{
    const std::lock_guard lock(session().mutex);
    return session().state;
}

void UpdaterWrapper::callback(Updater::State state, double progress)
{
    const std::lock_guard lock(session().mutex);
    session().state = {state, progress};
    // Sticky: a later state such as None leaves it set, and only takeHasNewFiles clears it.
    session().hasNewFiles |= state == Updater::State::Progress;
}

bool UpdaterWrapper::takeHasNewFiles()
{
    const std::lock_guard lock(session().mutex);
    return std::exchange(session().hasNewFiles, false);
}

void UpdaterWrapper::confirm()
{
    if (session().updater)
        session().updater->confirm();
}

void UpdaterWrapper::done()
{
    Session& current = session();
    if (current.updaterThread.joinable())
        current.updaterThread.join();
    // The node may have been destroyed during the run, so it is held weakly and unscheduled only
    // if it still exists.
    if (const auto manager = std::exchange(current.polling, {}).lock())
        manager->unschedule(pollName);
    // Comes after the join, since a running worker could overwrite it.
    callback(Updater::State::None, 0);
    // Not the language of the run: the book may be read in another, or have changed to one meanwhile.
    Shared::initSearchPaths(Shared::getLang());
}

void UpdaterWrapper::abort()
{
    Session& current = session();
    if (!current.updater)
        return;
    // The updater is told to stop and the thread is interrupted before done joins it; otherwise
    // the GL thread would wait for the whole run.
    current.updater->abort();
    if (current.updaterThread.joinable()) {
        current.updaterThread.interrupt();
        done();
    }
    current.updater.reset();
}

bool UpdaterWrapper::ready(const std::string& code)
{
    return isDownloaded(code) || isInPackage(code);
}

bool UpdaterWrapper::isDownloaded(const std::string& code)
{
    return Updater::ready(code, contentDirectory());
}

bool UpdaterWrapper::isInPackage(const std::string& code)
{
    return pelio2d::Files::exists("assets/lang/" + code + ".ready");
}

} // namespace zu
