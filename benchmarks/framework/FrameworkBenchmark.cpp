#include "Driver.h"
#include "core/Shared.h"
#include "desktop/HeadlessHost.h"
#include "device/recording/RecordableNode.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/java/Java.h"
#include "screens/framework/LevelLoaders.h"
#include "screens/framework/SelectLevelScene.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

using namespace pelio2d;
using namespace zu;

namespace {

double secondsSince(std::chrono::steady_clock::time_point start)
{
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Runs one frame, of the next scene when there is one. Returns the seconds that it took.
double frame(Scene* next = nullptr)
{
    if (next)
        pelio2d::Director::shared().replaceScene(next);
    const auto start = std::chrono::steady_clock::now();
    pelio2d::Director::shared().runFrame();
    return secondsSince(start);
}

/// As on a device, so that the decoder and ffmpeg get their time.
double pacedFrame()
{
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
    return frame();
}

/// Every frame counts, from the one that makes the scene until all buttons and backgrounds stand. The map opens where
/// two backgrounds meet, and is hidden, which leaves out the rasteriser. The time is without the GL driver's, which is
/// mostly the upload of textures, and should stay below 16 ms; the counter includes it.
void longestFrameWhileAMapLoads(benchmark::State& state)
{
    constexpr int levels = 29, lastBackgroundTag = 3000;
    Shared::setNumberOfLevelsCount(levels, 0);
    Shared::resetNumberOfFinishLevelTo(8);
    std::vector<ButtonInfo> buttons;
    for (int i = 0; i < levels; i++)
        buttons.push_back({"map/lantern", Vec2(260 + 176 * i, 300), {}});
    const std::vector<BackgroundInfo> grounds{
        {"map/ground1.png"}, {"map/ground2.png"}, {"map/ground3.png"}, {"map/ground4.png"}};

    // The driver compiles a shader for the first button of a process, which in a book is one of the menu's.
    StandardButtons::create()->addButton(STANDARD_BUTTON_HOME, {});

    std::vector<double> longestWithDriver;
    for (auto _ : state) {
        frame(Scene::create());
        Driver::take();
        double longest = 0, withDriver = 0;
        const auto count = [&](double seconds) {
            longest = std::max(longest, seconds - Driver::take().seconds);
            withDriver = std::max(withDriver, seconds);
        };
        const auto start = std::chrono::steady_clock::now();
        Scene* scene = state.range(0)
                           ? SelectLevelScene2::scene(AsyncLoader::create(buttons, grounds, {}, {}, {}, ".png"), {},
                                                      "map/arrow.png")
                           : SelectLevelScene::scene(buttons, grounds, {}, {}, {}, "map/arrow.png", {}, ".png", 1);
        scene->setVisible(false);
        frame(scene);
        count(secondsSince(start));
        const auto& map = static_cast<LevelMap&>(*scene->getChildren().front());
        while (!map.buttonOf(levels - 1) || !map.getContentNode().getChildByTag(lastBackgroundTag))
            count(pacedFrame());
        state.SetIterationTime(longest);
        longestWithDriver.push_back(withDriver);
    }
    state.counters["withDriverMs"] = median(longestWithDriver) * 1000;
}
BENCHMARK(longestFrameWhileAMapLoads)
    ->ArgName("loader")
    ->DenseRange(0, 1)
    ->UseManualTime()
    ->Iterations(10)
    ->Unit(benchmark::kMillisecond);

/// Recording should add at most 3 ms, also to every second frame, which is filmed: see the counter.
///
/// A node that does not fall on the screen's pixels one to one is drawn a second time. That is nothing to a GPU, but a
/// software rasteriser misses the limit with it.
void frameOfARecordableNode(benchmark::State& state)
{
    Scene* scene = Scene::create();
    RecordableNode* node = place(*scene, RecordableNode::create({1366, 768}), {});
    node->setScale(state.range(1) ? 1.01f : 1);
    place(*node, Sprite::create("map/ground1.png"), middleOf(*node));
    frame(scene);
    if (state.range(0))
        node->startRecording("film");
    int count = 0;
    double filmedSeconds = 0;
    for (auto _ : state) {
        const double seconds = pacedFrame();
        state.SetIterationTime(seconds);
        filmedSeconds += ++count % 2 == 0 ? seconds : 0;
    }
    state.counters["secondFrameMs"] = filmedSeconds * 1000 / (count / 2);
    if (state.range(0))
        node->stopRecording([&](bool written) {
            if (!written)
                state.SkipWithError("no film was written");
        });
}
BENCHMARK(frameOfARecordableNode)
    ->ArgNames({"recording", "scaled"})
    ->ArgsProduct({{0, 1}, {0, 1}})
    ->UseManualTime()
    ->Iterations(120)
    ->Unit(benchmark::kMillisecond);

} // namespace

int main(int count, char** arguments)
{
    benchmark::Initialize(&count, arguments);
    const desktop::HeadlessHost host(
        {1366, 768, 160, "en", BOOK_SAMPLE_PACKAGE "/", BOOK_BENCHMARK_OUTPUT "/writable/", ""});
#ifdef BOOK_DEVICE_JAR
    Java::start(BOOK_DEVICE_JAR);
#endif
    pelio2d::Director::shared().setView(View::create("benchmark"));
    benchmark::RunSpecifiedBenchmarks();
}
