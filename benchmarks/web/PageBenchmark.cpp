#include "app/StartOrder.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Log.h"
#include "services/web/ForParents.h"
#include "services/web/WebViewReact.h"

#include <atomic>
#include <benchmark/benchmark.h>
#include <chrono>
#include <thread>

namespace {

using namespace pelio2d;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

double millisecondsSince(Clock::time_point start)
{
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

} // namespace

/// From the gate's answer until the parents' page reports that it is on the screen with its data, at 60 frames a
/// second and with a new browser each time. The bar is 1.5 s. No frame may wait for the browser: "longest_frame_ms"
/// covers opening, drawing and closing.
static void parentsPage(benchmark::State& state)
{
    static std::atomic<bool> isShown;
    setLogSink([](auto, auto&, const std::string& line) { isShown = isShown || line == "action => shown"; });
    desktop::HeadlessHost host({1366, 768, 160, "en", BOOK_SAMPLE_PACKAGE, BOOK_BENCHMARK_OUTPUT "/writable", ""});
    // As in the book, something was drawn before: a driver's very first shader takes longer than any frame.
    zu::setFirstScene([] {
        Scene* scene = Scene::create();
        scene->addChild(ColourLayer::create({255, 255, 255, 255}));
        return scene;
    });
    zu::launch();
    host.frames(2);

    double longestFrame = 0;
    const auto frame = [&](auto work) {
        const auto start = Clock::now();
        work();
        host.frames(1);
        longestFrame = std::max(longestFrame, millisecondsSince(start));
        std::this_thread::sleep_until(start + 16667us);
    };
    for (auto _ : state) {
        isShown = false;
        const auto start = Clock::now();
        frame([] { zu::ForParents::create({})->show(); });
        while (!isShown && Clock::now() < start + 60s)
            frame([] {});
        state.SetIterationTime(millisecondsSince(start) / 1000);
        frame([] { zu::WebViewReact::getInstance()->removeWebView(); });
        if (!isShown) {
            state.SkipWithError("the page did not show");
            break;
        }
    }
    state.counters["longest_frame_ms"] = longestFrame;
    zu::shutDown(zu::Shutdown::Restartable);
}
BENCHMARK(parentsPage)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
