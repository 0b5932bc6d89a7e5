/*
 * Runs the start and the shutdown of the book from tables of named steps. `launch` follows the
 * launch table, one step of which follows the nested game table, and a `Start` object carries
 * results from step to step. The first failure ends a launch, with the names of the steps in the
 * error, whereas `shutDown` logs a failure and goes on. A shutdown can be followed by another
 * launch unless it was final.
 */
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
#include "device/recording/ScreenRecorder.h"
#include "network/http/AsyncURLRequest.h"
#include "pages/FolioGlue.h"
#include "platform/browser/WebView.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Host.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/FileWriter.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/SplashScene.h"
#include "screens/book/scripts/GameModule.h"
#include "screens/book/scripts/KavoModule.h"
#include "screens/settings/SettingsAnalyticsController.h"
#include "scripting/Bootstrap.h"
#include "services/accounts/AccountsModule.h"
#include "services/accounts/DialogLogin.h"
#include "services/accounts/KavoAccountController.h"
#include "services/playtime/GameplayTimer.h"
#include "services/updater/AutoUpdateManager.h"
#include "services/updater/UpdaterWrapper.h"
#include "services/web/WebViewUtils.h"
#include "sound/SoundModule.h"
#include "sound/SoundsController.h"

#include <cstdlib>
#include <ctime>
#include <stdexcept>
#include <string>

namespace zu {

using pelio2d::UserDefaults;

namespace {

/// What one step leaves for a later one.
struct Start {
    // Made by a step of the launch table and handed to `Shared` by a step of the game table, so
    // the first must run before the second.
    Achievements* achievements = nullptr;
    // Holds the scene between the step that creates it and the last step, which runs it.
    pelio2d::Ref<pelio2d::Scene> scene;
};

// The lambdas in the tables capture nothing, so a plain function pointer is enough; whatever steps
// share goes through `Start`.
struct Step {
    const char* name;
    void (*run)(Start& start);
};

// The array's length is deduced from the table, so a step can be added without a count to keep up.
template <size_t count>
void follow(const Step (&order)[count], Start& start)
{
    for (const Step& step : order) {
        try {
            step.run(start);
        } catch (const std::exception& error) {
            // Tables nest, and so do the names: a failure while reading the properties arrives as
            // "initialise the game: read the product properties: ..." followed by the original
            // text. The steps after it do not run.
            throw std::runtime_error(std::string(step.name) + ": " + error.what());
        }
    }
}

void prepareSound()
{
    NativeManager::shared()->setAVAudioSessionCategoryPlayback();
    NativeManager::shared()->startIgnoringHeadphonesPlayButton();
}

void connectAccounts()
{
    installAccounts();
    // Tells the settings analytics that the login dialog is where the settings were closed from.
    DialogLogin::setLoginObserver([] { SettingsAnalyticsController::getInstance()->setClosedFrom("login"); });
}

void countSession()
{
    UserDefaults::setInt(keys::numberOfSessions, UserDefaults::getInt(keys::numberOfSessions) + 1);
    UserDefaults::setBool(keys::inHtml, false);
    // Written at once, so that the count is kept even if a later step fails.
    UserDefaults::flush();
}

void startAutoUpdater()
{
    // The key is one of the optional product properties, so this step has to come after the one
    // that reads them. Without a key the updater stays off.
    if (!Shared::autoUpdaterKey.empty())
        AutoUpdateManager::shared()->run(Shared::autoUpdaterKey);
}

// Called once in each launch and not reset by a shutdown, so a scene set through `setFirstScene`
// is used by later launches too.
std::function<pelio2d::Scene*()> makeFirstScene = SplashScene::scene;

constexpr int fullSound = 3;
constexpr int buildDimension = 0, marketDimension = 8;

// The order counts: the product's lists may lie among the downloads, and the language needs the debug switches.

// clang-format off
const Step gameOrder[] = {
    {"look for files in the downloads",  [](Start&) { Shared::initSearchPaths("all"); }},
    {"set up the audio session",         [](Start&) { prepareSound(); }},
    {"report installed apps",            [](Start&) { Shared::logLocalyticsInstalledGames(); }},
    {"report the market",                [](Start&) { KLocalytics::setDimension("china", marketDimension); }},
    {"seed the random generator",        [](Start&) { srand48(std::time(nullptr)); }},
    {"install the crash handler",        [](Start&) { registerErrorHandler(); }},
    {"count the session",                [](Start&) { countSession(); }},
    {"read the debug flags",             [](Start&) { Debugger::init(); }},
    {"choose languages to download",     [](Start&) { Shared::downloadAllLanguages = Debugger::languageOnOff && Debugger::languageText == "all"; }},
    {"install the achievements",         [](Start& start) { Shared::setAchievements(start.achievements); }},
    {"read the product properties",      [](Start&) { GamePropertiesLoader::loadProperties(); }},
    {"connect the updater",              [](Start&) { Shared::isDownloaded = UpdaterWrapper::isDownloaded; }},
    {"choose the language",              [](Start&) { Shared::initLang(); }},
    {"keep the screen on",               [](Start&) { pelio2d::Host::current()->keepScreenOn(true); }},
    {"start the background updater",     [](Start&) { startAutoUpdater(); }},
    {"set the way back to the menu",     [](Start&) { KavoAccountController::setGotoMenuCallback(SplashScene::goToMenu); }},
    {"report the build type",            [](Start&) { KLocalytics::setDimension("Debug", buildDimension); }},
    {"store the session timestamps",     [](Start&) { MetaDataStore::init(); }},
};

// The services come first, because the game table in the middle already uses them. The
// achievements must exist before that table runs, and the first scene is made only after it, when
// the properties and the language are known. Running the scene comes last, after both script
// modules are registered.
const Step launchOrder[] = {
    {"install the device services",      [](Start&) { installDevice(); }},
    {"install the sound services",       [](Start&) { installSound(); }},
    {"install the account services",     [](Start&) { connectAccounts(); }},
    {"mark content as downloaded",       [](Start&) { UserDefaults::setBool(keys::addContentDownloaded, true); }},
    {"select the sound engine",          [](Start&) { Shared::setAudioType(fullSound); }},
    {"enable right-to-left layout",      [](Start&) { Shared::enableRtlDirection(); }},
    {"define the achievements",          [](Start& start) { start.achievements = new MyAchievements; }},
    {"initialise the game",              [](Start& start) { follow(gameOrder, start); }},
    {"install the play-time limit",      [](Start&) { GameplayTimer::install(); }},
    {"disable retina mode",              [](Start&) { Shared::setAllowRetina(false); }},
    {"allow the hosts of web pages",     [](Start&) { WebViewUtils::allowHostsOfPackage(); }},
    {"register the script modules",      [](Start&) { FolioGlue::addScriptModule(initkavo); }},
    {"create the first scene",           [](Start& start) { start.scene = makeFirstScene(); }},
    {"register the script module game",  [](Start&) { registerGameModule(); }},
    {"run the first scene",              [](Start& start) { Shared::getDirectorInstance()->runWithSplashScene(start.scene); }},
};

/// Its pages must not outlive the document engine. When the director ends the book, no scene is left by now.
void leaveScene()
{
    pelio2d::Director& director = pelio2d::Director::shared();
    // Without a running scene there are no pages to leave, and no frame needs to run.
    if (!director.runningScene())
        return;
    // An empty scene takes the place of the running one, so that the old scene and its pages can
    // go.
    director.replaceScene(pelio2d::Scene::create());
    // The loop may be stopped, as `didEnterBackground` does, so it is started before a frame is
    // asked for.
    director.startLoop();
    // One frame is run by hand to carry out the change of scene now, before the following steps
    // take away what the old scene uses.
    director.runFrame();
}

// Unlike a start step it gets no shared object, so each step fetches what it stops by itself.
// Flushing the defaults and finishing the files stand last, so that what earlier steps still store
// is written too.
struct ShutdownStep {
    const char* name;
    void (*run)();
    // The default lets a step run in both kinds of shutdown; `Final` keeps it for the last one.
    Shutdown only = Shutdown::Restartable;
};

// Worker threads stop before the rest, so that nothing calls into what follows. Sounds stop before the pages, because a script
// that waits for the end of a sound keeps its page alive.
const ShutdownStep shutdownOrder[] = {
    {"leave the running scene",          leaveScene},
    {"stop the URL requests",            [] { AsyncURLRequest::stopAll(); }},
    {"end the browsers",                 [] { pelio2d::WebView::closeAll(); }},
    {"stop the account requests",        [] { AccountRequest::stopAll(); }},
    {"stop the background updater",      [] { AutoUpdateManager::shared()->stop(); }},
    {"stop the on-screen updater",       [] { UpdaterWrapper::abort(); }},
    {"finish the screen recording",      [] { ScreenRecorder::finishOpenFilm(); }},
    {"stop sound effects",               [] { SoundsController::shared()->stopAllEffects(); }},
    {"stop the music",                   [] { SoundsController::shared()->stopBackgroundMusic(); }},
    {"shut down the document engine",    [] { FolioGlue::end(); }},
    {"reset the debug flags",            [] { Debugger::end(); }},
    {"finalise the interpreter",         [] { tessel::python::bootstrap.end(); }, Shutdown::Final},
    {"write the user defaults",          [] { UserDefaults::flush(); }},
    {"finish writing files",             pelio2d::FileWriter::finish},
};
// clang-format on

} // namespace

void launch()
{
    // Lives only as long as the launch. Its reference to the scene goes when this function returns
    // or a step raises.
    Start start;
    follow(launchOrder, start);
}

void setFirstScene(std::function<pelio2d::Scene*()> make)
{
    // Only stored here; the function is called in the step that creates the first scene, when the
    // game is already initialised.
    makeFirstScene = std::move(make);
}

void shutDown(Shutdown kind)
{
    for (const ShutdownStep& step : shutdownOrder) {
        // With `Restartable`, only the step that finalises the interpreter is left out; with
        // `Final`, no step is.
        if (step.only == Shutdown::Final && kind != Shutdown::Final)
            continue;
        // Each step has its own try block, so a failure to stop the music, for example, still lets
        // the document engine shut down and the defaults be written.
        try {
            step.run();
        } catch (const std::exception& error) {
            pelio2d::logError("Shutdown step \"%s\" failed: %s", step.name, error.what());
        }
    }
}

} // namespace zu
