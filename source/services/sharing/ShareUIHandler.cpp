/*
 * Shows one message box for each stage of sharing: consent, progress, then success or failure. The
 * consent and progress boxes go through keep, which stores them in the single weak reference
 * dialog, so the next stage can close them first. Result boxes are opened without being
 * remembered. Failure boxes come through afterDelay, as an action on the running scene.
 */
#include "services/sharing/ShareUIHandler.h"

#include "device/KLocalytics.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"

namespace KavoSocial {

using namespace pelio2d;
using namespace zu;

namespace {

StandardDialog* openMessage(MessageType type, const char* textKey, ShareDialog::Answer answer = {})
{
    StandardDialog* dialog = ShareDialog::create(type, std::move(answer), tr[textKey].getText());
    if (dialog)
        dialog->open();
    return dialog;
}

} // namespace

ShareUIHandler* ShareUIHandler::getInstance()
{
    static auto* instance = new ShareUIHandler;
    return instance;
}

void ShareUIHandler::showWillShareDialog(std::function<void(bool)> answer)
{
    // Copies of this callback share one answer through the shared_ptr. The first press takes it
    // out before calling it, so a second press, or one made during the call, finds null and does
    // nothing.
    const auto once = [waiting = std::make_shared<ShareDialog::Answer>(std::move(answer))](bool agreed) {
        if (const ShareDialog::Answer first = std::exchange(*waiting, nullptr))
            first(agreed);
    };
    keep(openMessage(shareMessage::consent, "SHARE_CONTENT", once));
}

void ShareUIHandler::showStartedSharingDialog(bool)
{
    closeDialog();
    keep(openMessage(shareMessage::sharing, "SHARING_IN_PROGRESS"));
}

void ShareUIHandler::keep(StandardDialog* opened)
{
    dialog = opened;
    if (opened)
        opened->setCloseCallback([this] { closeDialogCallback(); });
}

void ShareUIHandler::updateProgress(float fraction)
{
    // Progress that arrives after the dialog has gone is dropped: the lock then gives null, and
    // the cast passes it on.
    if (auto* shown = dynamic_cast<ShareDialog*>(dialog.lock().get()))
        shown->setProgress(fraction);
}

void ShareUIHandler::closeDialog()
{
    // The member is emptied before close, and the strong reference keeps the dialog alive during
    // the call, even if the close callback clears the member again.
    if (const Ref<StandardDialog> shown = std::exchange(dialog, {}).lock())
        shown->close();
}

void ShareUIHandler::afterDelay(void (ShareUIHandler::*operation)())
{
    // The scene's actions do the waiting, so without a running scene the message is not shown.
    if (Scene* scene = pelio2d::Director::shared().runningScene())
        scene->runAction(Sequence::create({Delay::create(0.5f), Call::create([=] { (this->*operation)(); })}));
}

void ShareUIHandler::showSharingFinishedDialog(bool success)
{
    closeDialog();
    if (!success)
        return afterDelay(&ShareUIHandler::showSharingFinishedDialogAfterDelay);
    openMessage(shareMessage::finished, "SHARE_COMPLETED");
    KLocalytics::tagEvent("Video Sharing successful", "How", method);
    KLocalytics::incrementValue("Videos Shared", 1, Localytics_Scope(1));
}

void ShareUIHandler::showSharingFinishedDialogAfterDelay()
{
    openMessage(shareMessage::failed, "SOMETHING_WENT_WRONG");
}

void ShareUIHandler::showVideoDownloadedToDeviceFinishedDialog(bool success)
{
    closeDialog();
    if (!success)
        return afterDelay(&ShareUIHandler::showVideoDownloadedToDeviceFinishedDialogAfterDelay);
    openMessage(shareMessage::finished, "VIDEO_DOWNLOADED");
}

void ShareUIHandler::showVideoDownloadedToDeviceFinishedDialogAfterDelay()
{
    openMessage(shareMessage::failed, "NO_ACCESS_PHOTOS");
}

void ShareUIHandler::showShareNoFBAccountOnDevice()
{
    closeDialog();
    afterDelay(&ShareUIHandler::showShareNoFBAccountOnDeviceAfterDelay);
}

void ShareUIHandler::showShareNoFBAccountOnDeviceAfterDelay()
{
    openMessage(shareMessage::failed, "NO_FB_ACCOUNT");
}

} // namespace KavoSocial
