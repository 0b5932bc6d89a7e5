/*
 * Runs the menu's update flow and handles a right-to-left language whose content is missing.
 * lockWithoutContent() blocks the document when the menu enters, updaterInvocation() starts the
 * flow, and the flow's ending either unlocks this menu or switches the language and replaces the
 * scene. The running flow is kept as a tagged child rather than in a member, so removeUpdater()
 * and announceNewBuild() look it up by that tag.
 */
#include "screens/book/MenuScene.h"

#include "core/Product.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "device/NativeManager.h"
#include "platform/engine/actions/Actions.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "services/updater/UpdaterManager.h"
#include "services/updater/UpdaterWrapper.h"

#include <algorithm>

using namespace pelio2d;
using zu::Shared;
using zu::UpdaterManager;

namespace {

constexpr int updaterTag = 123123, updaterZ = 1000;
// Outlives the menu, so that a new menu can tell whether the language has changed since the last
// flow.
std::string lastUpdaterLanguage;

/// A right-to-left language cannot be read without its content.
bool lacksContent(const std::string& code)
{
    return Shared::isRtl(code) && !zu::UpdaterWrapper::ready(code);
}

/// Back to the language that was read before or, without one, to the first of the book's that the package can show.
/// False when no content is missing, or no language can be shown.
bool leaveLanguageWithoutContent()
{
    const std::string current = Shared::getLang();
    if (!lacksContent(current))
        return false;
    std::vector<std::string> codes = Shared::getAllLanguages();
    // The language read before goes to the front to be tried first. It may be empty, which the
    // search skips.
    codes.insert(codes.begin(), UserDefaults::getText(zu::keys::readLanguage));
    const auto found = std::find_if(codes.begin(), codes.end(), [](const std::string& code) {
        // setLang_() switches the language as part of the test, so it stands last and runs only
        // for a code that can be shown. The search stops at the first success with that language
        // already active; after a failure the current one is set again.
        return !code.empty() && !lacksContent(code) && Shared::setLang_(code);
    });
    if (found == codes.end()) {
        Shared::setLang_(current);
        return false;
    }
    UserDefaults::setText(zu::keys::chosenLanguage, *found);
    UserDefaults::flush();
    zu::NativeManager::shared()->replaceScene(MenuScene::scene(), 1);
    // Tells the caller that a new menu is taking over, so this one needs no unlocking.
    return true;
}

} // namespace

void MenuScene::lockWithoutContent()
{
    isLocked = lacksContent(Shared::getLang());
    // Stored only when the language can be shown, so readLanguage names one worth going back to.
    if (!isLocked)
        UserDefaults::setText(zu::keys::readLanguage, Shared::getLang());
    else if (documentNode)
        documentNode->setTouchesEnabled(false);
}

void MenuScene::updaterInvocation()
{
    logLine("---updaterInvocation");
    const std::string current = Shared::getLang(), last = std::exchange(lastUpdaterLanguage, current);
    removeUpdater();
    const char* extent = UserDefaults::getBool(zu::keys::addContentDownloaded) ? ".full" : "";
    const std::string content = zu::Product::menuUpdaterKey() + extent;
    // The third argument is true only after a change of language: "" then "en" gives false, "en"
    // then "ar" gives true.
    UpdaterManager* flow = UpdaterManager::create(content, this, !last.empty() && last != current, false, false, "");
    const auto ending = [this](void (MenuScene::*then)()) {
        return whileAlive(this, [this, then] {
            // The flow goes first, so the tag is free by the time the ending runs.
            removeUpdater();
            (this->*then)();
        });
    };
    flow->setCallback(ending(&MenuScene::updaterCallback));
    flow->setOnCancelCallback(ending(&MenuScene::updaterCallback));
    flow->setDownloadedCallback(ending(&MenuScene::updaterDownloadedCallback));
    addChild(flow, updaterZ, updaterTag);
    flow->update();
}

void MenuScene::removeUpdater()
{
    if (const Ref<UpdaterManager> flow = dynamic_cast<UpdaterManager*>(getChildByTag(updaterTag))) {
        flow->dismiss();
        removeChild(flow);
    }
}

void MenuScene::announceNewBuild()
{
    const bool isQuiet = keyboardEnabled && !getChildByTag(updaterTag) && zu::BackKeyController::shared().isFirst(this);
    if (isQuiet)
        return zu::ReleaseNotesDialog::checkUpdate();
    // Asks again every half second until the keys are on, the flow is gone and the menu is first
    // for the back key.
    runAction(Sequence::create({Delay::create(0.5f), Call::create([this] { announceNewBuild(); })}));
}

void MenuScene::updaterCallback()
{
    // The menu is unlocked even if the content is still missing, when no other language can be
    // shown either.
    if (!leaveLanguageWithoutContent())
        updaterDownloadedCallback();
}

void MenuScene::updaterDownloadedCallback()
{
    isLocked = false;
    if (documentNode)
        documentNode->setTouchesEnabled(true);
    enableKeyboard(!isOpening);
}

void MenuScene::firstRunUpdaterCallback()
{
    if (leaveLanguageWithoutContent())
        return;
    keyboardEnabled = false;
    continueToBook();
    UserDefaults::setBool(isFirstRun, false);
}
