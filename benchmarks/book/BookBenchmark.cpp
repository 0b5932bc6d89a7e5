#include "Driver.h"
#include "app/StartOrder.h"
#include "core/DataStorage.h"
#include "core/SettingsKeys.h"
#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/TextureCache.h"
#include "screens/book/MainScene.h"
#include "ui/dialogs/AlertDialog2.h"

#include <benchmark/benchmark.h>

#include <algorithm>

using namespace pelio2d;

namespace {

/// The sample book, open at its first page.
struct Book {
    Book()
    {
        zu::TempData[zu::keys::writablePath] = std::string(BOOK_BENCHMARK_OUTPUT "/");
        zu::setFirstScene([] { return Scene::create(); });
        zu::launch();
        host.frames(1);
        show(MainScene::scene());
        scene = static_cast<MainScene*>(Director::shared().runningScene()->getChildren().back().get());
    }
    ~Book()
    {
        show(Scene::create());
        zu::shutDown();
    }

    void show(Scene* next)
    {
        Director::shared().replaceScene(next);
        host.frames(2);
    }

    /// In milliseconds: the action and the frame after it, without the time of the GL driver.
    template <class Action>
    double ownTime(Action action)
    {
        glFinish();
        Driver::take();
        const double start = threadSeconds();
        action();
        host.frames(1);
        return (threadSeconds() - start - Driver::take().seconds) * 1000;
    }

    void turnTo(int page) { scene->replaceScene("rml/page" + std::to_string(page) + ".rml", MainScene::NextPage); }

    desktop::HeadlessHost host{{1366, 768, 160, "en", BOOK_SAMPLE_PACKAGE "/", BOOK_BENCHMARK_OUTPUT "/", ""}};
    MainScene* scene = nullptr;
};

/// A frame while a page turns and both pages live. The bar is 2 ms of our own code.
void turning(benchmark::State& state)
{
    Book book;
    book.turnTo(int(state.range(0)));
    book.host.frames(1);
    std::vector<double> own;
    for (auto _ : state)
        own.push_back(book.ownTime([] {}));
    state.counters["own_ms"] = median(own);
}
BENCHMARK(turning)->DenseRange(2, 9)->Iterations(80)->Unit(benchmark::kMillisecond);

/// From the request to the first frame of the turn, by page. The bars are 50 ms with cached pictures (the argument 1),
/// and 150 ms without.
void startingATurn(benchmark::State& state)
{
    Book book;
    const int page = int(state.range(0));
    book.turnTo(page);
    for (auto _ : state) {
        state.PauseTiming();
        book.turnTo(1);
        book.scene->deleteOldPage();
        book.host.frames(1);
        if (!state.range(1))
            TextureCache::removeAll();
        glFinish();
        state.ResumeTiming();
        book.turnTo(page);
        book.host.frames(1);
        glFinish();
    }
}
BENCHMARK(startingATurn)
    ->ArgsProduct({benchmark::CreateDenseRange(2, 9, 1), {1, 0}})
    ->Iterations(5)
    ->UseRealTime()
    ->Unit(benchmark::kMillisecond);

/// The bars for our own code: a dialog opens within two frames (33 ms), and then costs 0.5 ms a frame.
void dialog(benchmark::State& state)
{
    Book book;
    const auto open = [] {
        zu::AlertDialog2::create(Director::shared().runningScene(), {}, zu::tr["LABEL_DIALOG_EXIT"],
                                 zu::tr["LABEL_DIALOG_EXIT"])
            ->showNegativeButton(zu::colours::grey)
            ->showPositiveButton(zu::colours::teal)
            ->show(false);
    };
    book.show(Scene::create());
    book.ownTime(open);
    book.show(Scene::create());
    state.counters["opening_ms"] = book.ownTime(open);
    std::vector<double> own;
    for (auto _ : state)
        own.push_back(book.ownTime([] {}));
    state.counters["own_ms"] = median(own);
}
BENCHMARK(dialog)->Iterations(100)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
