/*
 * Runs the content download over a book page. Starting a flow blocks input, puts up a please-wait
 * dialog and adds the updater as a child; from then on the callbacks of the flow and of the dialog
 * decide what follows. Both endings and the closing of the dialog give input back, and then the
 * scene shows content, hides the content view or stays as it was. The dialog and the flow are held
 * by weak references that are emptied before the objects are ended.
 */
#include "screens/book/MainScene.h"

#include "core/Product.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "services/updater/UpdaterDialog.h"
#include "services/updater/UpdaterManager.h"

using namespace pelio2d;
using zu::Shared;
using zu::UpdaterManager;

void MainScene::updaterInvocation()
{
    if (isLeaving || !currentPage)
        return;
    setInputEnabled(false);
    removeUpdater();
    removeLoadingDialog();
    const auto calling = [this](void (MainScene::*member)()) {
        return whileAlive(this, [this, member] { (this->*member)(); });
    };

    auto* waiting = zu::UpdaterDialog::create(zu::updaterMessage::textOnly, {}, zu::tr["INAPP_PLEASEWAIT"], false);
    waiting->setCloseCallback(calling(&MainScene::updaterLoadingClosed));
    waiting->open();
    loadingDialog = waiting;

    const std::string package = Shared::autoUpdaterKey + ".full";
    logLine("keyForFullDownload %s", package.c_str());
    UpdaterManager* flow = UpdaterManager::create(package, this, false, true, false, "");
    flow->setCallback(calling(&MainScene::updaterCallback));
    flow->setOnSuccessCallback(calling(&MainScene::updaterOnSuccessCallback));
    flow->setOnCancelCallback(calling(&MainScene::updaterOnCancelCallback));
    flow->setOnLoadedCallback(calling(&MainScene::closeLoadingDialog));
    updaterManager = flow;
    addChild(flow);
    // Comes last, so that a callback that runs during this call finds both references and the
    // child in place.
    flow->update();
}

void MainScene::updaterInvocationFromSLS(int page, bool byUser)
{
    startDownload("sls page" + std::to_string(page), byUser);
}

void MainScene::updaterInvocationFromPage(bool byUser)
{
    startDownload("last page", byUser);
}

void MainScene::startDownload(const std::string& source, bool byUser)
{
    updaterInvocation();
    // The lock can fail: updaterInvocation() starts nothing while the scene is leaving or has no
    // page, and a callback may already have emptied the reference.
    if (const auto flow = updaterManager.lock())
        flow->setLocalyticsInfo(source, byUser ? "user" : "automatic");
}

void MainScene::closeLoadingDialog()
{
    removeLoadingDialog();
    setInputEnabled(true);
}

void MainScene::updaterCallback()
{
    closeLoadingDialog();
    removeUpdater();
    hideContentView();
}

void MainScene::updaterOnSuccessCallback()
{
    UserDefaults::setBool(zu::keys::addContentDownloaded, true);
    closeLoadingDialog();
    // With a content view open, setInputEnabled() reaches that view alone, so the page has to be
    // resumed separately.
    currentPage->resume();
    showDownloadedContent();
}

void MainScene::updaterOnCancelCallback()
{
    closeLoadingDialog();
    removeUpdater();
    // A cancelled flow can still show what an earlier download brought.
    if (UserDefaults::getBool(zu::keys::addContentDownloaded))
        showDownloadedContent();
}

void MainScene::updaterLoadingClosed()
{
    logLine("MainScene::updaterLoadingClosed");
    // The dialog is closing by itself here, so the reference is just dropped;
    // removeLoadingDialog() would close it a second time.
    loadingDialog = {};
    removeUpdater();
    setInputEnabled(true);
    if (!contentView)
        sendToPage("resume");
}

void MainScene::setInputEnabled(bool on)
{
    if (contentView)
        return contentView->setTouchesEnabled(on);
    currentPage->setTouchesEnabled(on);
    on ? currentPage->resume() : currentPage->pause();
}

void MainScene::removeLoadingDialog()
{
    if (const auto dialog = std::exchange(loadingDialog, {}).lock()) {
        // Without this, close() would report back to updaterLoadingClosed(), which ends the flow
        // as if the user had closed the dialog.
        dialog->setCloseCallback({});
        dialog->close();
    }
}

void MainScene::removeUpdater()
{
    // The member is empty at once, so a repeated call does nothing and a new flow can be stored
    // before the old node leaves.
    if (const auto flow = std::exchange(updaterManager, {}).lock()) {
        flow->dismiss();
        // In the next frame, since this may be a call from the flow.
        pelio2d::Director::shared().runOnGlThread(WeakRef<Node>(flow.get()),
                                                  [](Node& node) { node.removeFromParent(); });
    }
}

void MainScene::showDownloadedContent()
{
    if (const Ref<RML> view = contentView)
        view->sendEvent("updateContentView");
    else if (const std::string page = zu::Product::pageAfterDownload(); !page.empty())
        replaceScene(page, NextPage);
    else
        logLine("NASTAV prechod ve MainScene::updaterOnSuccessCallback()");
}
