/*
 * Measures a generated page of markup twice: as the steady cost of one more frame, and as the cost
 * of loading it and drawing its first frame. Both benchmarks build a Stage, write the page to disk
 * and show it in a new scene. The steady one splits the thread time of each frame into what Driver
 * reports and the rest, so Driver::take() has to be called once before the loop and once after
 * each frame.
 */
#include "Driver.h"

#include "desktop/HeadlessHost.h"
#include "document/text/FontDatabase.h"
#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Scene.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "support/Fonts.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <fstream>
#include <vector>

namespace {

using pelio2d::Director;

constexpr auto style = R"(<rml><head><style>
body { display: block; left: 0; top: 0; width: 1366px; height: 768px; background: #fff; color: #333;
       font-family: Sans; font-size: 14px; }
.entry { display: block; float: left; padding: 4px; margin: 2px; border-width: 1px; border-color: #888; width: 320px; }
.side { display: block; float: right; width: 80px; height: 20px; background: #eee; }
.odd { background: #fafafa; }
dud { display: block; float: left; width: 200px; height: 200px; }
</style></head><body>)";

/// Ten elements an entry, of which half are texts, and two animations that play.
std::string writePage()
{
    const std::string path = BOOK_BENCHMARK_OUTPUT "/page.rml";
    std::ofstream file(path);
    file << style << "<dud src='proof.dud' playing='1'/><dud src='proof.dud' playing='1'/>";
    for (int entry = 0; entry < 20; ++entry)
        file << "<div class='entry " << (entry % 2 ? "odd" : "even") << "'><div class='side'></div><span>The lantern "
             << entry
             << " swings in the evening wind and tells a story to the moon.</span> <b>and</b> <i>more</i></div>";
    file << "</body></rml>";
    // The stream's destructor flushes and closes the file as the function returns, so the caller
    // can load the complete page at once.
    return path;
}

/// A window, and everything that documents need.
struct Stage {
    Stage()
    {
        pelio2d::setLogSink([](auto, auto&, auto&) {});
        pelio2d::Package::setFolder(BOOK_BENCHMARK_PACKAGE);
        director.setView(pelio2d::View::create("benchmark"));
        FolioGlue::instance();
        // Static, because a Stage is built for each benchmark run but the font needs loading only
        // once in the process.
        [[maybe_unused]] static const bool hasFont = Folio::Core::FontDatabase::LoadFontFace(
            support::fonts::sans, "Sans", Folio::Core::Font::STYLE_NORMAL, Folio::Core::Font::WEIGHT_NORMAL);
    }
    ~Stage()
    {
        // The page's scene gives way to an empty one, and a frame is run, while the host still
        // exists: members are destroyed after this body.
        director.replaceScene(pelio2d::Scene::create());
        director.runFrame();
    }

    void show(const std::string& path)
    {
        pelio2d::Scene* scene = pelio2d::Scene::create();
        scene->addChild(RML::create(path, {1366, 768}));
        director.replaceScene(scene);
        director.runFrame();
    }

    Director& director = Director::shared();
    // Constructed before the constructor's body runs, so the host is there when the view is
    // created.
    desktop::HeadlessHost host;
};

/// A whole frame of such a page. The bar for "own_ms", which is all but the GL driver, is 3.
void frame(benchmark::State& state)
{
    Stage stage;
    stage.show(writePage());
    stage.host.frames(10);
    stage.host.picture().save(BOOK_BENCHMARK_OUTPUT "/page.png", true);

    std::vector<double> own, driver;
    int drawCalls = 0;
    // Drops what the driver spent on opening the page and saving the picture, which would
    // otherwise count in the first frame.
    Driver::take();
    for (auto _ : state) {
        const double start = threadSeconds();
        stage.director.runFrame();
        const double all = threadSeconds() - start;
        const Driver spent = Driver::take();
        // With 5 ms for the whole frame and 3 ms in the driver, 2 ms are our own.
        own.push_back(all - spent.seconds);
        driver.push_back(spent.seconds);
        drawCalls = std::max(drawCalls, spent.drawCalls);
    }
    state.counters["own_ms"] = median(own) * 1000;
    // The median hides a single slow frame, so the worst is reported too. The fixed number of
    // iterations below keeps the vector from being empty here.
    state.counters["own_worst_ms"] = *std::max_element(own.begin(), own.end()) * 1000;
    state.counters["driver_ms"] = median(driver) * 1000;
    state.counters["draw_calls"] = drawCalls;
}
BENCHMARK(frame)->Iterations(300)->Unit(benchmark::kMillisecond);

/// From the file to the end of its first frame, driver included. The bar is 100 ms.
void opening(benchmark::State& state)
{
    Stage stage;
    const std::string path = writePage();
    stage.show(path);
    for (auto _ : state)
        stage.show(path);
}
BENCHMARK(opening)->Iterations(50)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
