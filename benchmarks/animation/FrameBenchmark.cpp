/*
 * Measures what an animation frame costs compared with its bare GL calls. Each frame is first
 * sought once under a Recording, so that its draw calls can be repeated later without the
 * animation code. The timed loop then takes three samples a round: playing on by one update,
 * seeking a random frame, and replaying the recording of the frame that the update had shown. The
 * medians of these samples become the counters.
 */
#include "Recording.h"

#include "animation/Core.h"
#include "animation/gl/HandOver.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <random>
#include <vector>

namespace {

template <class Work>
double seconds(Work work)
{
    // GL work still pending from before would count too, so the frame loop calls glFinish ahead of
    // the plain drawing.
    auto start = std::chrono::steady_clock::now();
    work();
    glFinish();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// Other programs on the machine disturb a mean.
double median(std::vector<double>& values)
{
    // This reorders the caller's samples, which must not be empty. Of 480 values it picks index
    // 240 in sorted order, the upper of the two middle ones.
    std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
    return values[values.size() / 2];
}

/// A frame of one of the book's animations, against the same triangles and masks drawn with plain GL calls into the
/// same kind of texture. The bar for "ratio" is 1.3. "seek" compares jumping about with playing on: it may not cost
/// more.
void frame(benchmark::State& state, const char* name)
{
    pelio2d::setLogSink([](pelio2d::LogPriority, const std::string&, const std::string&) {});
    pelio2d::Package::setFolder(BOOK_BENCHMARK_PACKAGE);
    desktop::HeadlessHost host;
    pelio2d::Director::shared().setView(pelio2d::View::create("benchmark"));
    std::unique_ptr<DUD::Core> core;
    {
        DUD::HandOver gl;
        core = std::make_unique<DUD::Core>(name, 2.f);
    }
    core->setRenderCallbacks(DUD::HandOver::toAnimation, DUD::HandOver::toEngine);

    const uint32_t count = core->getFramesCount();
    // Sized beforehand, because the draw hook holds a pointer to the recording that is running.
    // The index is the frame number.
    std::vector<Recording> recordings(count);
    for (uint32_t i = 0; i < count; ++i) {
        recordings[i].start();
        core->seek(i);
        recordings[i].stop();
    }
    // As large as the animation's own texture, so that both ways fill the same number of pixels.
    DUD::RenderTexture target(core->getTexture()->getWidth(), core->getTexture()->getHeight());
    auto plain = [&](uint32_t i) {
        target.begin();
        target.clear(0);
        recordings[i].play();
        target.end();
    };

    std::vector<double> played, sought, drawn;
    // The fixed seed gives the same jumps in every run.
    std::mt19937 random(1);
    core->setEndAction(DUD::Core::END_ACTION_REPEAT);
    core->play(0, DUD::Core::ANIM_SEEK_END);
    for (auto _ : state) {
        played.push_back(seconds([&] { core->update(1); }));
        uint32_t shown = core->getCurrentFrame(), other = uint32_t(random() % count);
        sought.push_back(seconds([&] { core->seek(other); }));
        // Back to the frame shown, so that the next update plays on from there and not from the
        // random one. The glFinish keeps this seek out of the plain time.
        core->seek(shown);
        glFinish();
        DUD::GL::get()->forgot();
        drawn.push_back(seconds([&] { plain(shown); }));
        pelio2d::GlRecord::shared().forget();
    }
    state.counters["frame_us"] = 1e6 * median(played);
    state.counters["plain_us"] = 1e6 * median(drawn);
    // For example, 260 µs played against 200 µs plain gives 1.3.
    state.counters["ratio"] = median(played) / median(drawn);
    state.counters["seek"] = median(sought) / median(played);
}

} // namespace

BENCHMARK_CAPTURE(frame, flame, "story/flame.dud")->Iterations(480);
BENCHMARK_CAPTURE(frame, wind, "story/wind.dud")->Iterations(450);
BENCHMARK_CAPTURE(frame, river, "story/river.dud")->Iterations(360);
BENCHMARK_CAPTURE(frame, glow, "buttons/pb_glow.dud")->Iterations(400);
BENCHMARK_MAIN();
