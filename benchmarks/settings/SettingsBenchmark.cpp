/*
 * Runs the whole app without a window and measures two waits: for the settings to open, and for
 * the menu to return in another language. main() launches the app and lets it draw before the
 * benchmarks start, and they find their screens by type in the running scene. Both go through the
 * same gate, whose opening is not timed.
 */
#include "app/StartOrder.h"
#include "desktop/HeadlessHost.h"
#include "desktop/SceneSearch.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/MenuScene.h"
#include "screens/settings/LanguagePicker.h"
#include "ui/dialogs/DialogManager.h"
#include "ui/dialogs/ParentalLock.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>
#include <filesystem>

namespace {

// Points to the local variable of main(), which outlives the benchmarks.
desktop::HeadlessHost* host;

template <class T>
T& shown()
{
    // The caller has to know that a T is in the scene, because the result of the search is used
    // without a test.
    return *dynamic_cast<T*>(desktop::findNode([](pelio2d::Node& node) { return dynamic_cast<T*>(&node); }));
}

void frames(int count)
{
    host->frames(count);
    // Makes the measured time include the drawing itself and not just the handing over of
    // commands.
    glFinish();
}

void openGate()
{
    // Closes what the previous iteration left open, so that the menu's button starts from the same
    // state each time.
    zu::DialogManager::getInstance()->closeAllDialogs();
    shown<MenuScene>().onSettingButton();
    frames(1);
}

/// From the gate's answer to the end of the first frame with the settings. The bar is 100 ms.
void settingsOpen(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        openGate();
        state.ResumeTiming();
        shown<zu::ParentalLock>().callbackFunc(true);
        frames(1);
    }
}
BENCHMARK(settingsOpen)->Iterations(10)->UseRealTime()->Unit(benchmark::kMillisecond);

/// From the end of the picker's delay to the first frame of the new menu with its title. The bar is 300 ms.
void languageChange(benchmark::State& state)
{
    // Neighbours in the cycle differ, so each iteration is a real change; the fifth has changes at
    // 4, and 4 % 3 picks "ar".
    const char* const codes[] = {"zh", "ar", "en_GB"};
    size_t changes = 0;
    for (auto _ : state) {
        state.PauseTiming();
        openGate();
        shown<zu::ParentalLock>().callbackFunc(true);
        state.ResumeTiming();
        shown<zu::LanguagePicker>().setLanguage(codes[changes++ % std::size(codes)]);
        // The loop below ends only when the title is found, so a change that queued no scene is
        // stopped here.
        if (!pelio2d::Director::shared().nextScene())
            return state.SkipWithError("no new menu is on its way");
        do
            frames(1);
        while (!desktop::findNode(zu::tr["MAINPAGE_TITLE"].getText()));
    }
}
BENCHMARK(languageChange)->Iterations(9)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace

int main(int count, char** arguments)
{
    benchmark::Initialize(&count, arguments);
    const std::string writable = BOOK_BENCHMARK_OUTPUT "/writable/";
    std::filesystem::create_directories(writable);
    pelio2d::setLogSink([](auto&&...) {});
    desktop::HeadlessHost tablet({1366, 768, 160, "en", BOOK_SAMPLE_PACKAGE, writable, ""});
    host = &tablet;
    pelio2d::UserDefaults::setBool("isFirstRun", false);
    zu::launch();
    frames(60);
    benchmark::RunSpecifiedBenchmarks();
    // Documents end before their engine.
    pelio2d::Director::shared().replaceScene(pelio2d::Scene::create());
    frames(1);
    zu::shutDown();
}
