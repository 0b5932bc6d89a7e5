#pragma once

#include "services/updater/Updater.h"

#include <utility>

namespace pelio2d {
class Node;
}

namespace zu {

/// The one updater of the on-screen flow, with its worker thread. Its mirror is "assets" in the writable folder.
///
/// The flow calls `setLang`, `set` and `update`, polls `state` in every frame, and ends the run with `done` or `abort`.
/// GL thread, except for `callback`.
class UpdaterWrapper {
public:
    /// Empty means the current language.
    static void setLang(const std::string& code);
    static std::string getLang();
    /// Aborts an earlier run. Throws as the constructor of `Updater` does.
    static void set(const std::string& game, bool installedLanguageOnly);

    /// Starts a run, and calls `updateProgress` of the node in every frame until it ends. Throws while one is active.
    template <class Manager>
    static void update(Manager* manager, bool autoConfirm)
    {
        start(autoConfirm, *manager, [manager](float seconds) { manager->updateProgress(seconds); });
    }
    static std::pair<Updater::State, double> state();
    /// Whether a run has changed the downloads since the last call.
    static bool takeHasNewFiles();
    static void callback(Updater::State state, double progress);
    static void confirm();

    /// Waits for the worker, stops the poll, and rebuilds the search paths so that new files are found.
    static void done();
    /// Cancels the run first, and discards the updater.
    static void abort();

    /// Whether the language's content is complete, by download or in the package.
    static bool ready(const std::string& code);
    static bool isDownloaded(const std::string& code);
    /// As an installed copy says with an empty file "lang/CODE.ready".
    static bool isInPackage(const std::string& code);

private:
    static void start(bool autoConfirm, pelio2d::Node& manager, std::function<void(float)> poll);
};

} // namespace zu
