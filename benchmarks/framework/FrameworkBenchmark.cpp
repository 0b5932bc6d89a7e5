#include "core/Shared.h"
#include "desktop/HeadlessHost.h"
#include "device/recording/RecordableNode.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/java/Java.h"
#include "screens/framework/LevelLoaders.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

using namespace pelio2d;
using namespace zu;

namespace {

/// Runs one frame, of the next scene when there is one. Returns the seconds that it took.
double frame(Scene* next = nullptr)
{
    if (next)
        pelio2d::Director::shared().replaceScene(next);
    const auto start = std::chrono::steady_clock::now();
    pelio2d::Director::shared().runFrame();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// As on a device, so that the decoder and ffmpeg get their time.
double pacedFrame()
{
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
    return frame();
}

/// The map is hidden, which leaves out the rasteriser. Should stay below 16 ms.
void longestFrameWhileAMapLoads(benchmark::State& state)
{
    Shared::setNumberOfLevelsCount(29, 0);
    std::vector<ButtonInfo> buttons;
    for (int i = 0; i < 29; i++)
        buttons.push_back({"map/lantern", Vec2(260 + 176 * i, 300), {}});
    for (auto _ : state) {
        const Ref<AsyncLoader> loader = AsyncLoader::create(
            buttons, {{"map/ground1.png"}, {"map/ground2.png"}, {"map/ground3.png"}, {"map/ground4.png"}}, {}, {}, {},
            ".png");
        Scene* scene = SelectLevelScene2::scene(loader, {}, "map/arrow.png");
        scene->setVisible(false);
        double longest = frame(scene);
        while (!loader->isLoaded())
            longest = std::max(longest, pacedFrame());
        state.SetIterationTime(longest);
    }
}
BENCHMARK(longestFrameWhileAMapLoads)->UseManualTime()->Iterations(5)->Unit(benchmark::kMillisecond);

/// Recording should add at most 3 ms; without a GPU, two more passes of the rasteriser count too.
void frameOfARecordableNode(benchmark::State& state)
{
    Scene* scene = Scene::create();
    RecordableNode* node = place(*scene, RecordableNode::create({1366, 768}), {});
    place(*node, Sprite::create("map/ground1.png"), middleOf(*node));
    frame(scene);
    if (state.range(0))
        node->startRecording("film");
    for (auto _ : state)
        state.SetIterationTime(pacedFrame());
    node->cancelRecording();
}
BENCHMARK(frameOfARecordableNode)
    ->ArgName("recording")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Iterations(60)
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
