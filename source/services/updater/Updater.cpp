/*
 * Brings a book's mirror up to date with the content service, for the common part and one
 * language, or for all languages in turn. update wraps one run and turns its result or exception
 * into the final callback. The run compares the lists, waits for confirmation if something must be
 * downloaded, then downloads, renames, deletes and marks the parts ready, in that order. Requests
 * share one connection while the service keeps it alive. confirm and abort may come from other
 * threads, so the mutex guards the confirmation and the replacing of the connection.
 */
#include "services/updater/Updater.h"

#include "core/Debugger.h"
#include "core/Shared.h"
#include "network/http/Addresses.h"
#include "network/http/HttpClient.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/ScopedValue.h"
#include "platform/package/Log.h"
#include "services/updater/ABTestingManager.h"
#include "services/updater/Mirror.h"
#include "sound/SoundsController.h"

#include <boost/system/system_error.hpp>
#include <boost/thread/thread_only.hpp>

namespace zu {

using httpclient::HttpClient;
using pelio2d::logError;
using pelio2d::logLine;
using pelio2d::logWarning;
using updates::Mirror;

namespace {

// These come on top of the first attempt, so downloadFiles tries six times in all.
constexpr int retries = 5;
constexpr unsigned longestLine = 65536;
/// Room for more than 100,000 files.
constexpr size_t longestList = 16 << 20;
/// Where the steps of a run end on its progress scale.
constexpr double downloadEnd = 0.75, renameEnd = 0.95, deleteEnd = 0.99;

// Keeps a reference to the callback, which must outlive the result. Between 0.75 and 0.95, a share
// of 0.5 becomes 0.85.
Mirror::Progress scaled(const Updater::Callback& callback, double from, double to)
{
    return [&callback, from, to](double share) { callback(Updater::State::Progress, from + (to - from) * share); };
}

/// A book is often read without a network, and that is no fault.
bool meansOffline(const std::exception& error)
{
    const auto* failure = dynamic_cast<const boost::system::system_error*>(&error);
    if (!failure)
        return false;
    using namespace boost::system::errc;
    // Failed host lookups are recognised by the name of their category. Other failures, a timeout
    // among them, are logged as errors.
    const auto& code = failure->code();
    return code == connection_refused || code == network_unreachable || code == host_unreachable ||
           code.category().name() == std::string_view("asio.netdb");
}

} // namespace

std::string Updater::serviceUrl()
{
    return Debugger::usesDevelopmentContent() ? Addresses::updatesDevelopment() : Addresses::updates();
}

Updater::Updater(std::string baseUrl, const std::string& id, std::string contentDirectory, bool installedLanguageOnly)
    : baseUrl(std::move(baseUrl)), contentDirectory(std::move(contentDirectory)),
      installedLanguageOnly(installedLanguageOnly)
{
    // In "ruzoza/es_MX/ios" the slashes are at 6 and 12, which gives "ruzoza", "es_MX" (5
    // characters from 7) and "ios". Without a slash, first + 1 wraps round to 0 and the second
    // search fails too, so the one test covers both cases.
    const size_t first = id.find('/'), second = id.find('/', first + 1);
    if (second == id.npos)
        throw std::runtime_error("Invalid id (use id in form GAME/LANGUAGE/PLATFORM, eg. ruzoza/es_MX/ios)");
    game = id.substr(0, first);
    language = id.substr(first + 1, second - first - 1);
    platform = id.substr(second + 1);
    Mirror::prepare(this->contentDirectory, language);
    copySharedState();
}

Updater::~Updater() = default;

// A run works with these copies and does not ask Shared again. The list of languages is filled
// only when all of them are wanted.
void Updater::copySharedState()
{
    packages = Shared::getPackages();
    downloadAllLanguages = Shared::downloadAllLanguages;
    if (downloadAllLanguages)
        allLanguages = Shared::getAllLanguages();
}

bool Updater::ready(const std::string& code, const std::string& directory)
{
    return Mirror::isReady(directory, code);
}

void Updater::confirm()
{
    // The flag outlasts the notification, so a confirmation that comes before awaitConfirmation
    // has begun to wait still counts. update resets it for each run.
    const boost::lock_guard lock(mutex);
    confirmed = true;
    confirmation.notify_one();
}

void Updater::abort()
{
    // openClient tests the flag under the same mutex, so an abort either finds the connection here
    // or keeps the next one from being opened.
    const boost::lock_guard lock(mutex);
    aborted = true;
    if (connection)
        connection->abort();
}

void Updater::update(const Callback& callback, bool autoConfirm, bool nested)
{
    if (downloadAllLanguages && !autoConfirm && !nested)
        return updateAllLanguages(callback);
    {
        const boost::lock_guard lock(mutex);
        confirmed = autoConfirm;
    }

    // Holds for an exception that sets nothing else. An interruption ends as Done with progress 0,
    // a completed run as Done with 1, and an error after an abort makes no final call.
    std::optional<State> end = State::ConnectionError;
    double progress = 0;
    try {
        end = run(callback);
        progress = end == State::Done;
    } catch (const boost::thread_interrupted&) {
        logLine("Updater error: Interrupted");
        end = State::Done;
    } catch (const std::exception& error) {
        if (aborted)
            end.reset();
        else
            (meansOffline(error) ? logLine : logError)("Updater error: %s", error.what());
    } catch (...) {
        logError("Updater error: Unknown exception");
        logLine("throw 567");
    }
    dropConnection();
    // With downloadAllLanguages set, a run that changed files returns Progress, which it has
    // reported already. updateAllLanguages reports Done itself after its loop.
    if (end && end != State::Progress)
        callback(*end, progress);
}

void Updater::updateAllLanguages(const Callback& callback)
{
    auto& director = pelio2d::Director::shared();
    director.runOnGlThread([&director] {
        director.pause();
        SoundsController::shared()->pauseBackgroundMusic();
    });
    for (const std::string& code : allLanguages) {
        // After an abort the loop passes over the remaining languages instead of returning, so
        // that the game and its music are still resumed below.
        if (code == "en" || aborted)
            continue;
        const pelio2d::ScopedValue other(language, code);
        update(callback, true, true);
    }
    callback(State::Done, 1);
    director.runOnGlThread([&director] {
        director.resume();
        SoundsController::shared()->resumeBackgroundMusic();
    });
}

Updater::State Updater::run(const Callback& callback)
{
    callback(State::Started, 0);
    Mirror::prepare(contentDirectory, language);
    Mirror mirror(contentDirectory, language);
    if (const auto end = compareWithLists(mirror)) {
        // The progress tells callers that files have changed.
        if (end == State::NothingNew && mirror.showPackageFiles(game, updates::Versions::read().app))
            callback(State::Progress, 1);
        return *end;
    }
    // Only a download waits for the confirmation; files that merely have to be renamed or deleted
    // do not.
    if (mirror.needsDownload()) {
        callback(State::NeedsConfirmation, 0);
        awaitConfirmation();
    }
    if (mirror.isUpToDate()) {
        // An earlier run may have been stopped before it had tidied up.
        mirror.deleteObsoleteFiles([](double) {});
        markReady(mirror);
        return State::Done;
    }

    callback(State::Progress, 0);
    if (!downloadFiles(mirror, callback))
        return State::ServerError;
    logLine("Updater: download done");
    callback(State::Progress, downloadEnd);

    logLine("Renaming files");
    mirror.moveIntoPlace(scaled(callback, downloadEnd, renameEnd));
    callback(State::Progress, renameEnd);

    logLine("Deleting old files");
    mirror.deleteObsoleteFiles(scaled(callback, renameEnd, deleteEnd));
    logLine("Updater: delete done");
    callback(State::Progress, 1);

    // Comes last, since the mark says that the part has been complete; an exception in an earlier
    // step leaves it unwritten.
    markReady(mirror);
    logLine("Updater: set as ready");
    logLine("Updater: calling callback");
    logLine("Updater done");
    return downloadAllLanguages ? State::Progress : State::Done;
}

std::optional<Updater::State> Updater::compareWithLists(Mirror& mirror)
{
    bool hasFiles = false;
    for (const auto part : {Mirror::Part::Common, Mirror::Part::Language}) {
        // When the language is skipped the result is never NothingNew, even after an empty common
        // list, so run does not reach showPackageFiles.
        if (part == Mirror::Part::Language && skipsLanguage())
            return {};
        boost::this_thread::interruption_point();
        // For the id "ruzoza/es_MX/ios" the paths are "/ruzoza/all/ios" and then
        // "/ruzoza/es_MX/ios".
        const std::string url = baseUrl + "/" + game + "/" + mirror.nameOf(part) + "/" + platform;
        logLine("Download %s", url.c_str());
        const std::string query = fileListQuery(updates::Versions::read(), ABTestingManager::getID(), packages);
        logLine("build versions=%s", query.c_str());
        HttpClient* reply = download(url + query, "");
        if (!reply)
            return State::ServerError;

        const std::string text = reply->readBody(longestList);
        const updates::FileList list = updates::parseFileList(text);
        logLine("json=%s", text.c_str());
        if (list.isError)
            return State::ServerError;
        if (list.buildNumber)
            serverGameVersion = *list.buildNumber;
        hasFiles |= !list.files.empty();
        mirror.compare(part, list.files);
    }
    return hasFiles ? std::nullopt : std::optional(State::NothingNew);
}

void Updater::awaitConfirmation()
{
    boost::unique_lock lock(mutex);
    // The predicate covers both a confirmation that has already come and a spurious wake-up. The
    // wait is also an interruption point, so interrupting the thread ends it.
    confirmation.wait(lock, [this] { return confirmed; });
}

/// False when the service refused the last attempt.
bool Updater::downloadFiles(Mirror& mirror, const Callback& callback)
{
    // Built once, so each retry asks for all the digests again.
    const std::string request = updates::multiFileRequest(mirror.missingDigests());
    for (int retriesLeft = retries;; retriesLeft--) {
        try {
            boost::this_thread::interruption_point();
            if (HttpClient* reply = download(baseUrl + "/file/multiget", request)) {
                mirror.receive(*reply->rdbuf(), scaled(callback, 0, downloadEnd));
                return true;
            }
            if (retriesLeft == 0)
                return false;
            // Caught just below, so that a refusal is retried like a broken connection. On the
            // last attempt a refusal returns false and ends as ServerError, while another failure
            // is rethrown and ends as ConnectionError.
            throw std::runtime_error("The service refused the request");
        } catch (const boost::thread_interrupted&) {
            logLine("throw 556");
            throw;
        } catch (const std::exception& error) {
            if (aborted)
                throw;
            if (retriesLeft == 0) {
                logLine("throw 565");
                logLine("throw 569");
                throw;
            }
            logWarning("Updater warning: Download failed: %s; retrying", error.what());
            // The reply may be half read, so the next attempt must start on a new connection.
            dropConnection();
        }
    }
}

void Updater::markReady(const Mirror& mirror) const
{
    const int build = updates::Versions::read().app;
    mirror.markReady(Mirror::Part::Common, game, build);
    if (!skipsLanguage())
        mirror.markReady(Mirror::Part::Language, game, build);
}

// An empty body makes this a GET, any other a POST. The result is null for a status other than
// 200; otherwise it belongs to the connection member and is valid until the next openClient or
// dropConnection.
HttpClient* Updater::download(const std::string& url, const std::string& body)
{
    openClient(url, !body.empty());
    connection->headersOut().set("Connection", "keep-alive");
    if (!body.empty()) {
        connection->headersOut().set("Content-Type", "application/json");
        *connection << body << std::flush;
        logLine("SEND %s", body.c_str());
    }
    const httpclient::Headers& headers = connection->headersIn();
    if (connection->status() != 200) {
        logWarning("Status %d", int(connection->status()));
        dropConnection();
        return nullptr;
    }
    const auto header = headers.get("Connection");
    connectionHeader = header ? std::optional(*header) : std::nullopt;
    return connection.get();
}

void Updater::openClient(const std::string& url, bool hasBody)
{
    const auto method = hasBody ? httpclient::Method::POST : httpclient::Method::GET;
    // The header is noted only while there is a connection, and dropConnection clears both, so the
    // old client can be dereferenced below. The first request has no header and opens a new
    // connection.
    const bool keepsConnection = connectionHeader == "keep-alive";
    if (!keepsConnection) {
        if (connectionHeader)
            logLine("Updater warning: not using keepalive");
        dropConnection();
    }

    const boost::this_thread::disable_interruption uninterrupted;
    const boost::lock_guard lock(mutex);
    if (aborted)
        throw std::runtime_error("Aborted");
    const boost::posix_time::seconds silence(patience);
    // The new client is built from the old one before the assignment destroys that.
    connection = keepsConnection ? std::make_unique<HttpClient>(method, url, *connection)
                                 : std::make_unique<HttpClient>(method, url, silence, silence, silence, longestLine);
}

void Updater::dropConnection()
{
    const boost::this_thread::disable_interruption uninterrupted;
    const boost::lock_guard lock(mutex);
    // Aborted first, since a client's destructor would otherwise wait to send what is left.
    if (connection)
        connection->abort();
    connection.reset();
    connectionHeader.reset();
}

} // namespace zu
