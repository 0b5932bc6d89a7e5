/*
 * Measures the animation and drawing of a row of skeletons, without a scene or the director's
 * frame around them. The time is taken once over the whole loop and divided by the iterations, so
 * it is a mean and not a median.
 */
#include "Driver.h"

#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/package/Package.h"
#include "platform/skeleton/Skeleton.h"

#include <benchmark/benchmark.h>
#include <vector>

namespace {

/// Twenty foxes with two tracks each advance and draw. The bar for "own_ms", which is all but the GL driver, is 1.
void skeletons(benchmark::State& state)
{
    desktop::HeadlessHost host;
    pelio2d::Package::setFolder(BOOK_SAMPLE_PACKAGE "/");
    pelio2d::Director::shared().setView(pelio2d::View::create("benchmark"));
    host.frames(1);
    std::vector<pelio2d::Ref<skeleton::Skeleton>> foxes;
    while (foxes.size() < 20) {
        const auto& fox = foxes.emplace_back(skeleton::Skeleton::create("fox/fox.json", "fox/fox_full.atlas", 0.4f));
        fox->play(0, "walk", true, false);
        fox->play(1, "tail", true, false);
    }

    Driver::take();
    const double start = threadSeconds();
    for (auto _ : state) {
        float x = 0;
        for (const auto& fox : foxes) {
            fox->advance(1 / 60.f);
            // The step comes before the use: the first fox stands at 64 and the twentieth at 1280.
            fox->draw(pelio2d::Mat4::translation(x += 64, 384), 0);
        }
        // Waits until GL has carried out the commands, so that no drawing is left over for the
        // next iteration.
        glFinish();
    }
    state.counters["own_ms"] = (threadSeconds() - start - Driver::take().seconds) * 1000 / double(state.iterations());
}
BENCHMARK(skeletons)->Iterations(300)->Unit(benchmark::kMillisecond);

} // namespace
