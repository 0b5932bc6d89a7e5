/*
 * Turns the polled states of a background update run into dialogs and one final callback. Creating
 * a flow sets up the shared wrapper and puts the flow in charge of it; the run starts after the
 * network check, and `updateProgress` then hands each state to its handler. A handler swaps the
 * held dialog for the next one or goes on to `end`, where the worker is stopped and a flag lets
 * only the first ending through. Only the flow in charge may stop the worker, so a new flow takes
 * that right from its predecessor.
 */
#include "services/updater/UpdaterManager.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "device/KLocalytics.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "services/updater/BuildNumbers.h"
#include "services/updater/LoadedFiles.h"
#include "services/updater/UpdaterDialog.h"
#include "services/updater/UpdaterWrapper.h"

namespace zu {

using namespace pelio2d;

namespace {

/// The flow for which the wrapper is set up. An earlier one that leaves its scene late must not abort that run.
const UpdaterManager* flowInCharge = nullptr;

// Called only when a run succeeded or found nothing new, so a failed run leaves the stored number
// as it was.
void storeBuildNumber()
{
    UserDefaults::setInt(keys::currentBuildNumber, serverGameVersion);
    UserDefaults::flush();
}

const Node* rootOf(const Node& node)
{
    return node.getParent() ? rootOf(*node.getParent()) : &node;
}

void runAfter(float seconds, Node& node, std::function<void()> function)
{
    node.runAction(Sequence::create({Delay::create(seconds), Call::create(std::move(function))}));
}

} // namespace

UpdaterManager* UpdaterManager::create(const std::string& game, Node*, bool notifyIfNothingNew, bool automatic,
                                       bool installedLanguageOnly, const std::string& language)
{
    auto* manager = pooled(new UpdaterManager);
    manager->notifyIfNothingNew = notifyIfNothingNew;
    manager->automatic = automatic;
    manager->forCurrentLanguage = language.empty();
    manager->language = language.empty() ? Shared::getLang() : language;
    // Cleared before the setup, so that nobody is in charge if it throws. The flow remains usable:
    // `checkInternetConnection` sees the mismatch and goes to `onConnectionError`.
    flowInCharge = nullptr;
    try {
        UpdaterWrapper::setLang(manager->language);
        UpdaterWrapper::set(game, installedLanguageOnly);
        flowInCharge = manager;
    } catch (const std::exception& error) {
        // As on a full disk. The flow will end as a failed run does.
        logError("Updater error: %s", error.what());
    }
    return manager;
}

UpdaterManager::~UpdaterManager()
{
    stopUpdater();
}

void UpdaterManager::setLocalyticsInfo(const std::string& source, const std::string& trigger)
{
    localyticsInfo = {{"source", source}, {"trigger", trigger}};
}

void UpdaterManager::update()
{
    asked = false;
    checkInternetConnection(true, false);
}

void UpdaterManager::downloadDirectly()
{
    asked = true;
    checkInternetConnection(true, true);
}

void UpdaterManager::checkInternetConnection(bool check, bool autoConfirm)
{
    const Ref<UpdaterManager> alive(this);
    if (!check)
        return end(callback);
    if (!connectedToNetwork())
        return onNoNetwork();
    if (flowInCharge != this)
        return onConnectionError();
    if (asked)
        openDialog(updaterMessage::progress, textForCurrentLanguage("UPDATER_DOWNLOADING"));
    UpdaterWrapper::update(this, asked || autoConfirm);
}

void UpdaterManager::onNoNetwork()
{
    // After consent the user is told in any case. Unasked, the notice appears only if the language
    // needs its content, and its close button then counts as a refusal. Otherwise the flow ends
    // without a dialog.
    if (asked)
        openDialog(updaterMessage::noInternet, tr["UPDATER_NEED_INTERNET_CONNECTION"]);
    else if (needsDownload())
        cancelOnCloseButton(openDialog(updaterMessage::noInternet, tr["DLC_NO_INTERNET"]));
    else
        end(automatic ? onCancelCallback : callback);
}

void UpdaterManager::updateProgress(float)
{
    // During a transition a dialog would open on the transition's scene, and vanish with it.
    if (rootOf(*this) != pelio2d::Director::shared().runningScene())
        return;
    const auto [state, progress] = UpdaterWrapper::state();
    switch (state) {
    case Updater::State::NeedsConfirmation:
        return onNeedsConfirmation();
    case Updater::State::Progress:
        if (auto* shown = dynamic_cast<UpdaterDialog*>(dialog.lock().get()))
            shown->setProgress(float(progress));
        return;
    case Updater::State::Done:
        return onDone();
    case Updater::State::ServerError:
        return onServerError();
    case Updater::State::ConnectionError:
        return onConnectionError();
    case Updater::State::NothingNew:
        return onNothingNew();
    default:
        return;
    }
}

void UpdaterManager::onNeedsConfirmation()
{
    // This state can be polled many times before the answer arrives. Only a poll that finds
    // `asked` false goes on to ask; the later ones just check that the dialog is still there.
    if (std::exchange(asked, true)) {
        // Closing all dialogs at once runs no close callback, and nobody could answer any more.
        if (const auto shown = dialog.lock(); !shown || !shown->getParent())
            closeDialogCallback();
        return;
    }
    const bool isInstalled = UpdaterWrapper::ready(language);
    tagEvent("Language Updater Started", {{"status", isInstalled ? "Update" : "New"}, {"language", language}});
    if (isInstalled)
        openDialog(updaterMessage::question, tr["UPDATER_ASK_UPDATE"]);
    else if (automatic)
        startDownloadContent();
    else
        cancelOnCloseButton(openDialog(updaterMessage::question, tr["UPDATER_ASK_DOWNLOAD"]));
}

void UpdaterManager::confirmDownload(bool yes)
{
    if (yes)
        return downloadConfirmed(true);
    tagEvent("Language Updater Closed");
    closeHeldDialog();
    end(callback);
}

void UpdaterManager::downloadConfirmed(bool yes)
{
    // The question is closed without its close callback, which would otherwise end the flow just
    // as the download begins.
    closeHeldDialog();
    if (!yes)
        return closeDialogCallback();
    StandardDialog& shown = openDialog(updaterMessage::progress, textForCurrentLanguage("UPDATER_DOWNLOADING"));
    if (Shared::isRtlActive())
        cancelOnCloseButton(shown);
    UpdaterWrapper::confirm();
}

void UpdaterManager::startDownloadContent()
{
    StandardDialog& shown = openDialog(updaterMessage::progress, tr["DLC_DOWNLOADING"]);
    // While the dialog lives, the flow is not destroyed, and so its destructor cannot abort the
    // run.
    dynamic_cast<UpdaterDialog&>(shown).setOwner(this);
    cancelOnCloseButton(shown, "downloading");
    UpdaterWrapper::confirm();
}

void UpdaterManager::onDone()
{
    UpdaterWrapper::done();
    storeBuildNumber();
    closeHeldDialog();
    // The order matters: with `asked` first, a true value would skip the call to
    // `takeHasNewFiles`.
    if (UpdaterWrapper::takeHasNewFiles() || asked)
        forgetLoadedFiles();
    if (asked && !automatic) {
        StandardDialog& shown = openDialog(updaterMessage::completed, textForCurrentLanguage("UPDATER_DOWNLOADED"));
        shown.setCloseCallback(whileAlive(this, [this] { end(downloadedCallback ? downloadedCallback : callback); }));
        tagEvent("Language Updater Finished");
    }

    // With a success callback the flow ends here even while the completion message is open;
    // closing that message later runs nothing, as `hasEnded` is set. Without one, a flow that
    // asked and is not automatic passes all three branches and waits for the message to be closed.
    if (onSuccessCallback)
        end(onSuccessCallback);
    else if (automatic)
        end(onCancelCallback);
    else if (!asked)
        closeDialogCallback();
}

void UpdaterManager::onServerError()
{
    stopUpdater();
    closeHeldDialog();
    if (asked)
        openDialog(updaterMessage::serverError, tr["UPDATER_ERROR_SERVER"]);
    else
        closeDialogCallback();
}

void UpdaterManager::onConnectionError()
{
    stopUpdater();
    if (const Ref<StandardDialog> progress = std::exchange(dialog, {}).lock()) {
        // The cast picks the `close` that only stops the bar. The frame's own `close` follows 0.05
        // seconds later, by then without a callback that could end the flow.
        dynamic_cast<UpdaterDialog&>(*progress).close();
        progress->setCloseCallback({});
        runAfter(0.05f, *progress, [progress = progress.get()] { closeDialog(progress); });
    }
    if (!automatic && !needsDownload() && !asked)
        return closeDialogCallback();

    StandardDialog& notice = openDialog(updaterMessage::noInternet, tr["UPDATER_ERROR_CONNECTION"]);
    if (automatic) {
        cancelOnCloseButton(notice, "autoUpdate");
        // The notice closes itself after two seconds as if its button had been pressed, so an
        // automatic flow ends without the user.
        runAfter(2, notice, [&notice] { notice.onCloseButton(); });
    } else if (Shared::isRtlActive()) {
        cancelOnCloseButton(notice);
    }
}

void UpdaterManager::onNothingNew()
{
    stopUpdater();
    storeBuildNumber();
    closeHeldDialog();
    if (notifyIfNothingNew)
        cancelOnCloseButton(openDialog(updaterMessage::inPreparation, tr["UPDATER_INPREPARATION"]));
    else
        closeDialogCallback();
}

/// Closing it ends the flow, unless the flow closes it itself.
StandardDialog& UpdaterManager::openDialog(MessageType type, const Translator::Result& text)
{
    if (const auto loaded = onLoadedCallback)
        loaded();
    StandardDialog* shown =
        UpdaterDialog::create(type, whileAlive(this, [this](bool yes) { confirmDownload(yes); }), text);
    shown->setCloseCallback(whileAlive(this, [this] { closeDialogCallback(); }));
    shown->open();
    dialog = shown;
    return *shown;
}

// A press then leads to the cancel callback whatever is installed, whereas `closeDialogCallback`
// prefers the downloaded callback for a complete language. If both arrive, the first one wins in
// `end`.
void UpdaterManager::cancelOnCloseButton(StandardDialog& shown, const std::string& label)
{
    shown.setCloseButtonCallback(whileAlive(this, [this, label] { dialogClosedByBtn(label); }));
}

void UpdaterManager::closeHeldDialog()
{
    if (const Ref<StandardDialog> held = std::exchange(dialog, {}).lock()) {
        held->setCloseCallback({});
        closeDialog(held);
    }
}

void UpdaterManager::closeDialog(StandardDialog* dialog)
{
    dialog->close();
}

void UpdaterManager::closeDialogCallback()
{
    const Ref<UpdaterManager> alive(this);
    // First, since the worker may be writing the markers just now.
    stopUpdater();
    closeHeldDialog();
    end(downloadedCallback && UpdaterWrapper::ready(language) ? downloadedCallback : onCancelCallback);
}

void UpdaterManager::dialogClosedByBtn(const std::string&)
{
    end(onCancelCallback);
}

// The callback is taken by value, so it survives when it replaces the member it came from or
// removes the node.
void UpdaterManager::end(Callback ending)
{
    const Ref<UpdaterManager> alive(this);
    stopUpdater();
    // The first call decides, even with an empty callback; later ones find `hasEnded` set.
    // `dismiss` relies on this before it closes the dialog.
    if (!std::exchange(hasEnded, true) && ending)
        ending();
}

void UpdaterManager::dismiss()
{
    const Ref<UpdaterManager> alive(this);
    end({});
    closeHeldDialog();
}

void UpdaterManager::stopUpdater()
{
    if (flowInCharge != this)
        return;
    // Given up before the abort, so a second call, such as the one from `end` after
    // `closeDialogCallback`, returns at once, even when the abort threw.
    flowInCharge = nullptr;
    try {
        UpdaterWrapper::abort();
    } catch (const std::exception& error) {
        logError("UpdaterWrapper::abort() thrown an exception: %s", error.what());
    }
    // Two empty lists may have deleted some, and a run that failed may have moved some.
    if (UpdaterWrapper::takeHasNewFiles())
        forgetLoadedFiles();
}

void UpdaterManager::onExitTransitionDidStart()
{
    Node::onExitTransitionDidStart();
    // Set without running a callback, so that a dialog closed after this point stays silent.
    hasEnded = true;
    stopUpdater();
}

bool UpdaterManager::needsDownload() const
{
    return Shared::isRtlActive() && !UpdaterWrapper::isInPackage(language);
}

Translator::Result UpdaterManager::textForCurrentLanguage(const char* key) const
{
    return forCurrentLanguage ? tr[key] : Translator::emptyResult;
}

void UpdaterManager::tagEvent(const std::string& event, std::map<std::string, std::string> attributes) const
{
    // `insert` keeps keys that exist, so the event's own attributes win. The started event with
    // source and trigger carries four in all.
    attributes.insert(localyticsInfo.begin(), localyticsInfo.end());
    if (attributes.empty())
        KLocalytics::tagEvent(event);
    else
        KLocalytics::tagEvent(event, attributes);
}

} // namespace zu
