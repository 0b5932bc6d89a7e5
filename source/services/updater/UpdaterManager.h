#pragma once

#include "core/KeyDelegate.h"
#include "platform/engine/base/WeakRef.h"
#include "ui/dialogs/IconInfo.h"
#include "ui/dialogs/StandardDialog.h"

#include <map>

namespace zu {

/// The update flow on screen: polls one run of `UpdaterWrapper` and turns its states into dialogs and callbacks.
///
/// Set the callbacks, add the node to the running scene, then call `update` once. The flow asks before it downloads.
/// An automatic flow asks only when the language is installed already, and shows no message of completion.
///
/// However the flow ends, exactly one callback is run, after the worker has stopped. It may remove the node.
///
///     the run succeeded       the success callback, at once. Without one: for an automatic flow the cancel callback,
///                             else the downloaded callback when the last dialog closes
///     a first download, or a notice about it, was refused with the close button       the cancel callback
///     no network, or `confirmDownload(false)`                                         the flow-end callback
///     anything else           the downloaded callback if the language is complete, else the cancel callback
///
/// Only a flow that leaves the scene, or is dismissed, runs none.
class UpdaterManager : public pelio2d::Node, public KeyDelegate {
public:
    using Callback = std::function<void()>;

    /// An empty language is the current one. The host is not used.
    static UpdaterManager* create(const std::string& game, pelio2d::Node* host, bool notifyIfNothingNew, bool automatic,
                                  bool installedLanguageOnly, const std::string& language);
    ~UpdaterManager() override;

    void setCallback(Callback value) { callback = std::move(value); }
    void setOnCancelCallback(Callback value) { onCancelCallback = std::move(value); }
    void setDownloadedCallback(Callback value) { downloadedCallback = std::move(value); }
    void setOnSuccessCallback(Callback value) { onSuccessCallback = std::move(value); }
    /// Runs before each dialog of the flow opens, so that the caller can close its own. It does not end the flow.
    void setOnLoadedCallback(Callback value) { onLoadedCallback = std::move(value); }
    /// Two more attributes for the flow's analytics events.
    void setLocalyticsInfo(const std::string& source, const std::string& trigger);

    using Node::update;
    void update();
    /// As if the user had agreed.
    void downloadDirectly();
    /// Stops the worker and closes the dialog, without a callback.
    void dismiss();

    /// Starts the worker's run, and checks no connection. Without `check` the flow ends instead.
    void checkInternetConnection(bool check, bool autoConfirm);
    void updateProgress(float seconds);
    void confirmDownload(bool yes);
    void downloadConfirmed(bool yes);
    void startDownloadContent();
    /// Ends the flow as closing its dialog does.
    void closeDialogCallback();
    static void closeDialog(StandardDialog* dialog);
    /// Ends the flow with the cancel callback. The label names the dialog.
    void dialogClosedByBtn(const std::string& label);

    void onExitTransitionDidStart() override;

private:
    UpdaterManager() = default;

    void onNoNetwork();
    void onNeedsConfirmation();
    void onDone();
    void onServerError();
    void onConnectionError();
    void onNothingNew();

    StandardDialog& openDialog(MessageType type, const Translator::Result& text);
    void cancelOnCloseButton(StandardDialog& shown, const std::string& label = "");
    void closeHeldDialog();
    /// A right-to-left language cannot be read without its content.
    bool needsDownload() const;
    Translator::Result textForCurrentLanguage(const char* key) const;
    void tagEvent(const std::string& event, std::map<std::string, std::string> attributes = {}) const;
    void stopUpdater();
    void end(Callback ending);

    std::string language;
    bool notifyIfNothingNew = false, automatic = false, forCurrentLanguage = false;
    /// The user has been asked, or somebody agreed in the user's place.
    bool asked = false;
    bool hasEnded = false;
    pelio2d::WeakRef<StandardDialog> dialog;
    Callback callback, onCancelCallback, downloadedCallback, onSuccessCallback, onLoadedCallback;
    std::map<std::string, std::string> localyticsInfo;
};

} // namespace zu
