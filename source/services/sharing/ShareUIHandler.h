#pragma once

#include "platform/engine/base/WeakRef.h"
#include "services/sharing/ShareDialog.h"

namespace KavoSocial {

/// Opens the dialogs of the sharing flow. The platform's side of `ShareBridge` reports through it.
///
/// It remembers the consent or progress dialog, weakly, to close it when the next one comes. Messages of success and
/// failure are closed by the person. GL thread.
class ShareUIHandler : public pelio2d::Object {
public:
    static ShareUIHandler* getInstance();

    /// The answer gets true at most once, however often the button is pressed.
    void showWillShareDialog(std::function<void(bool)> answer);
    void showStartedSharingDialog(bool unused);
    void updateProgress(float fraction);
    void closeDialog();
    void closeDialogCallback() { dialog = {}; }

    /// Failures are told half a second later, by the operations that end in "AfterDelay".
    void showSharingFinishedDialog(bool success);
    void showSharingFinishedDialogAfterDelay();
    void showVideoDownloadedToDeviceFinishedDialog(bool success);
    void showVideoDownloadedToDeviceFinishedDialogAfterDelay();
    void showShareNoFBAccountOnDevice();
    void showShareNoFBAccountOnDeviceAfterDelay();

private:
    void keep(zu::StandardDialog* opened);
    void afterDelay(void (ShareUIHandler::*operation)());

    pelio2d::WeakRef<zu::StandardDialog> dialog;
    /// The "How" of the analytics event.
    std::string method;
};

} // namespace KavoSocial
