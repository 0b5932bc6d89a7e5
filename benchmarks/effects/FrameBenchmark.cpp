#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Package.h"
#include "ui/effects/SmoothDrawNode.h"
#include "ui/effects/lights/Light.h"
#include "ui/effects/lights/LightNode.h"

#include <benchmark/benchmark.h>

using namespace pelio2d;

namespace {

/// While it is off, nothing is rasterised: what remains of a frame is our own code, with its uploads and state changes.
bool fillsPixels = true;

} // namespace

extern "C" {

decltype(glDrawArrays) __real_glDrawArrays;
decltype(glDrawElements) __real_glDrawElements;
decltype(glClear) __real_glClear;

void __wrap_glDrawArrays(GLenum mode, GLint first, GLsizei count)
{
    if (fillsPixels)
        __real_glDrawArrays(mode, first, count);
}

void __wrap_glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices)
{
    if (fillsPixels)
        __real_glDrawElements(mode, count, type, indices);
}

void __wrap_glClear(GLbitfield mask)
{
    if (fillsPixels)
        __real_glClear(mask);
}
}

namespace {

struct Stage {
    Stage()
    {
        Package::setFolder(BOOK_SAMPLE_PACKAGE "/");
        Director::shared().setView(View::create("effects"));
        Director::shared().replaceScene(scene);
    }
    ~Stage()
    {
        Director::shared().replaceScene(Scene::create());
        host.frames(1);
    }

    /// The argument 0 measures our own code, 1 the whole frame with the driver's drawing.
    template <class Change>
    void measure(benchmark::State& state, Change change)
    {
        host.frames(1);
        glFinish();
        fillsPixels = state.range(0);
        for (auto _ : state) {
            change();
            host.frames(1);
            glFinish();
        }
        fillsPixels = true;
    }

    desktop::HeadlessHost host;
    const Ref<Scene> scene = Scene::create();
};

/// A point of a curve that wanders over the screen.
Vec2 wandering(int step)
{
    return {683 + 600 * std::sin(float(step) * 0.011f), 384 + 330 * std::sin(float(step) * 0.017f)};
}

/// The bar for our own code is 1 ms.
void fiftyMovingLights(benchmark::State& state)
{
    using namespace zu::Lights;
    Stage stage;
    LightNode* night = LightNode::create(1);
    night->setDarkness(200);
    stage.scene->addChild(night, 1);
    std::vector<Light*> lights;
    for (int index = 0; index < 50; ++index) {
        lights.push_back(index % 10 ? static_cast<Light*>(RadialLight::create(night)) : SpotLight::create(night));
        stage.scene->addChild(lights.back());
    }
    int step = 0;
    stage.measure(state, [&] {
        for (Light* light : lights)
            light->setPosition(wandering(step += 37));
    });
}

/// The bar for our own code is 2 ms.
void drawingOfTenThousandSegments(benchmark::State& state)
{
    Stage stage;
    ShapeNode* drawing = zu::SmoothDrawNode::create(1);
    stage.scene->addChild(drawing);
    int step = 0;
    const auto addSegment = [&] {
        drawing->drawSegment(wandering(step), wandering(step + 1), 4, {1, 1, 1, 1});
        ++step;
    };
    while (step < 10000)
        addSegment();
    stage.measure(state, addSegment);
}

void ownAndWhole(benchmark::internal::Benchmark* run)
{
    run->ArgName("withPixels")->Arg(0)->Arg(1)->Iterations(100)->UseRealTime()->Unit(benchmark::kMillisecond);
}

} // namespace

BENCHMARK(fiftyMovingLights)->Apply(ownAndWhole);
BENCHMARK(drawingOfTenThousandSegments)->Apply(ownAndWhole);

BENCHMARK_MAIN();
