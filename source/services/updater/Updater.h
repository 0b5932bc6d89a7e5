#pragma once

#include <boost/thread/condition_variable.hpp>
#include <boost/thread/mutex.hpp>

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace httpclient {
class HttpClient;
}

namespace zu {

namespace updates {
class Mirror;
}

/// The newest build of the application that a file list has announced.
inline std::atomic<int> serverGameVersion{0};

/// Keeps a folder equal to what the content service offers for one game, language and platform.
///
/// A run fetches the file lists of the common part and of the language, compares them with the mirror's cache, asks
/// before it downloads, gets all missing content in one request, and only then moves and deletes files. See
/// UpdateProtocol.h for the messages and Mirror.h for the folder.
///
/// A run blocks, so it belongs on a `boost::thread`. To cancel it, call `abort` and interrupt the thread.
class Updater {
public:
    enum class State { None, Started, NeedsConfirmation, Progress, Done, ServerError, ConnectionError, NothingNew };
    /// Called on the run's thread, with the progress from 0 to 1. An interrupted run ends with `Done` and 0.
    using Callback = std::function<void(State state, double progress)>;

    /// How many seconds the service may stay silent before a request fails.
    inline static int patience = 5;

    /// That of the package, or its development address while the debug flag asks for it. GL thread.
    static std::string serviceUrl();

    /// The id is GAME/LANGUAGE/PLATFORM. With `installedLanguageOnly`, a language that is not ready is left out. Throws
    /// for a malformed id and when the directories cannot be created. GL thread.
    Updater(std::string baseUrl, const std::string& id, std::string contentDirectory, bool installedLanguageOnly);
    ~Updater();

    /// Copies what runs need of `Shared`, as the constructor does. GL thread, between runs.
    void copySharedState();

    /// One run. No exception leaves it. `nested` marks the runs of the debug mode that downloads every language.
    void update(const Callback& callback, bool autoConfirm, bool nested);

    /// These two are thread-safe. After `abort` every request fails, and a failure is no longer reported.
    void confirm();
    void abort();

    /// Whether the language's content has been complete once.
    bool ready(const std::string& code) const { return ready(code, contentDirectory); }
    static bool ready(const std::string& code, const std::string& directory);

private:
    void updateAllLanguages(const Callback& callback);
    /// The final state, or `Progress` when there is none to report.
    State run(const Callback& callback);
    /// The final state when the lists end the run.
    std::optional<State> compareWithLists(updates::Mirror& mirror);
    void awaitConfirmation();
    [[nodiscard]] bool downloadFiles(updates::Mirror& mirror, const Callback& callback);
    void markReady(const updates::Mirror& mirror) const;
    bool skipsLanguage() const { return installedLanguageOnly && !ready(language); }

    /// A GET, or with a body a POST. Null for any status but 200.
    httpclient::HttpClient* download(const std::string& url, const std::string& body);
    void openClient(const std::string& url, bool hasBody);
    void dropConnection();

    const std::string baseUrl, contentDirectory;
    const bool installedLanguageOnly;
    std::string game, language, platform;

    std::vector<std::string> packages, allLanguages;
    bool downloadAllLanguages = false;

    /// Guards `confirmed` and the replacing of `connection`.
    boost::mutex mutex;
    boost::condition_variable confirmation;
    bool confirmed = false;
    std::atomic<bool> aborted{false};
    std::unique_ptr<httpclient::HttpClient> connection;
    /// Of the last reply.
    std::optional<std::string> connectionHeader;
};

} // namespace zu
