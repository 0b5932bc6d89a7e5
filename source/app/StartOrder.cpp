#include "app/StartOrder.h"

#include "app/GamePropertiesLoader.h"
#include "app/MetaDataStore.h"
#include "core/Achievements.h"
#include "core/Debugger.h"
#include "core/Director.h"
#include "core/ErrorHandler.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "device/DeviceModule.h"
#include "device/KLocalytics.h"
#include "device/NativeManager.h"
#include "pages/FolioGlue.h"
#include "platform/engine/base/Host.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/SplashScene.h"
#include "screens/book/scripts/KavoModule.h"
#include "sound/SoundModule.h"

#include <cstdlib>
#include <ctime>
#include <stdexcept>
#include <string>

namespace zu {

using pelio2d::UserDefaults;

namespace {

/// What one step leaves for a later one.
struct Start {
    Achievements* achievements = nullptr;
    pelio2d::Ref<pelio2d::Scene> scene;
};

struct Step {
    const char* name;
    void (*run)(Start& start);
};

template <size_t count>
void follow(const Step (&order)[count], Start& start)
{
    for (const Step& step : order) {
        try {
            step.run(start);
        } catch (const std::exception& error) {
            throw std::runtime_error(std::string(step.name) + ": " + error.what());
        }
    }
}

void prepareSound()
{
    NativeManager::shared()->setAVAudioSessionCategoryPlayback();
    NativeManager::shared()->startIgnoringHeadphonesPlayButton();
}

void countSession()
{
    UserDefaults::setInt(keys::numberOfSessions, UserDefaults::getInt(keys::numberOfSessions) + 1);
    UserDefaults::setBool(keys::inHtml, false);
    UserDefaults::flush();
}

constexpr int fullSound = 3;
constexpr int buildDimension = 0, marketDimension = 8;

// The order counts: crashes are caught, Java is asked and the product's properties are read before any search path is
// set, and the language needs the debug switches.

// clang-format off
const Step gameOrder[] = {
    {"the device's sound",   [](Start&) { prepareSound(); }},
    {"companions",           [](Start&) { Shared::logLocalyticsInstalledGames(); }},
    {"market",               [](Start&) { KLocalytics::setDimension("china", marketDimension); }},
    {"chance",               [](Start&) { srand48(std::time(nullptr)); }},
    {"crash traces",         [](Start&) { registerErrorHandler(); }},
    {"session",              [](Start&) { countSession(); }},
    {"debug switches",       [](Start&) { Debugger::init(); }},
    {"languages to fetch",   [](Start&) { Shared::downloadAllLanguages = Debugger::languageOnOff && Debugger::languageText == "all"; }},
    {"rewards",              [](Start& start) { Shared::setAchievements(start.achievements); }},
    {"the book's own",       [](Start&) { GamePropertiesLoader::loadProperties(); }},
    {"language",             [](Start&) { Shared::initLang(); }},
    {"screen",               [](Start&) { pelio2d::Host::current()->keepScreenOn(true); }},
    {"build",                [](Start&) { KLocalytics::setDimension("Debug", buildDimension); }},
    {"time of the start",    [](Start&) { MetaDataStore::init(); }},
};

const Step launchOrder[] = {
    {"device",               [](Start&) { installDevice(); }},
    {"sound front",          [](Start&) { installSound(); }},
    {"added content",        [](Start&) { UserDefaults::setBool(keys::addContentDownloaded, true); }},
    {"sound",                [](Start&) { Shared::setAudioType(fullSound); }},
    {"right to left",        [](Start&) { Shared::enableRtlDirection(); }},
    {"list of rewards",      [](Start& start) { start.achievements = new MyAchievements; }},
    {"game",                 [](Start& start) { follow(gameOrder, start); }},
    {"size of pictures",     [](Start&) { Shared::setAllowRetina(false); }},
    {"script modules",       [](Start&) { FolioGlue::addScriptModule(initkavo); }},
    {"first scene",          [](Start& start) { start.scene = SplashScene::scene(); }},
    {"stage",                [](Start& start) { Shared::getDirectorInstance()->runWithSplashScene(start.scene); }},
};
// clang-format on

} // namespace

void launch()
{
    Start start;
    follow(launchOrder, start);
}

} // namespace zu
