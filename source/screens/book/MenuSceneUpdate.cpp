#include "screens/book/MenuScene.h"

#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "device/NativeManager.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "services/updater/UpdaterManager.h"
#include "services/updater/UpdaterWrapper.h"

using namespace pelio2d;
using zu::Shared;
using zu::UpdaterManager;

namespace {

constexpr int updaterTag = 123123, updaterZ = 1000;
/// The language that is complete in the package.
constexpr auto builtInLanguage = "zh";

std::string lastUpdaterLanguage;

/// A right-to-left language cannot be read without its download.
bool lacksContent()
{
    return Shared::isRtlActive() && !zu::UpdaterWrapper::ready(Shared::getLang());
}

void fallBackToBuiltInLanguage()
{
    // The search paths first, since the texts are looked up along them.
    Shared::setLangString(builtInLanguage);
    zu::tr.setLanguage(builtInLanguage);
    zu::NativeManager::shared()->replaceScene(MenuScene::scene(), 1);
}

} // namespace

void MenuScene::lockWithoutContent()
{
    isLocked = lacksContent();
    if (isLocked && documentNode)
        documentNode->setTouchesEnabled(false);
}

void MenuScene::updaterInvocation()
{
    logLine("---updaterInvocation");
    const std::string current = Shared::getLang(), last = std::exchange(lastUpdaterLanguage, current);
    if (current == builtInLanguage)
        return;
    removeUpdater();
    const char* game = UserDefaults::getBool(zu::keys::addContentDownloaded) ? "book.lanterns.full" : "book.lanterns";
    UpdaterManager* flow = UpdaterManager::create(game, this, !last.empty() && last != current, false, false, "");
    flow->setCallback(whileAlive(this, [this] {
        removeUpdater();
        updaterCallback();
    }));
    flow->setOnCancelCallback(whileAlive(this, [this] { updaterCallback(); }));
    flow->setDownloadedCallback(whileAlive(this, [this] { updaterDownloadedCallback(); }));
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

void MenuScene::updaterCallback()
{
    if (lacksContent())
        return fallBackToBuiltInLanguage();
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
    if (lacksContent())
        return fallBackToBuiltInLanguage();
    keyboardEnabled = false;
    continueToBook();
    UserDefaults::setBool(isFirstRun, false);
}
