#include "EntryPage.h"
#include "Stage.h"
#include "document/GlesRenderer.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <optional>
#include <regex>
#include <unistd.h>
#include <vector>

// The first picture of 1,000 entries may take at most 0.30 of the time in which a desktop browser has only laid them
// out ("of_browser"). Both take turns in one run, so that a busy machine slows both.
//
// The browser is Debian's package chromium. Nothing else needs it, so setup/ doesn't install it.

namespace Folio::Core {
namespace {

/// From markup to a picture, with real OpenGL, on an engine that has just started: no glyph is drawn yet.
double MillisecondsToPicture(GlesRenderer& renderer, const std::string& markup)
{
    Stage stage(&renderer);
    const auto start = std::chrono::steady_clock::now();
    renderer.Clear();
    stage.Show(markup);
    renderer.TakePicture();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

/// The median of seven, as the browser's page takes it.
double MedianMillisecondsToPicture(GlesRenderer& renderer, const std::string& markup)
{
    std::vector<double> times(7);
    std::generate(times.begin(), times.end(), [&] { return MillisecondsToPicture(renderer, markup); });
    std::sort(times.begin(), times.end());
    return times[times.size() / 2];
}

std::string OutputOf(const std::string& command)
{
    std::string output;
    if (FILE* pipe = popen(command.c_str(), "r")) {
        for (int character; (character = std::fgetc(pipe)) != EOF;)
            output += static_cast<char>(character);
        pclose(pipe);
    }
    return output;
}

/// To parse, style and lay out so many entries. Nothing where there is no browser.
std::optional<double> MillisecondsOfBrowser(long entries)
{
    // It refuses to run as root inside its sandbox.
    const std::string sandbox = geteuid() == 0 ? "--no-sandbox" : "";
    const std::string page =
        OutputOf("profile=$(mktemp -d) && chromium --headless --disable-gpu --disable-quic --no-first-run "
                 "--disable-background-networking --disable-component-update --disable-sync " +
                 sandbox +
                 " --user-data-dir=\"$profile\" --virtual-time-budget=60000 "
                 "--dump-dom 'file://" BOOK_BENCHMARK_DATA "/browser-page.html' 2>/dev/null; rm -rf \"$profile\"");
    const std::string answer = page.substr(std::min(page.find("<pre id=\"result\">"), page.size()), 100);
    std::smatch time;
    if (!std::regex_search(answer, time, std::regex("\"" + std::to_string(entries) + "\":([0-9.]+)")))
        return std::nullopt;
    return std::stod(time[1]);
}

void FirstPicture(benchmark::State& state)
{
    GlesRenderer renderer(800, 600);
    const std::string markup = WritePage(state.range(0));
    for (auto _ : state)
        state.SetIterationTime(MillisecondsToPicture(renderer, markup) / 1000);
}
BENCHMARK(FirstPicture)->Arg(100)->Arg(1000)->Arg(10000)->UseManualTime()->Unit(benchmark::kMillisecond);

void FirstPictureBesideBrowser(benchmark::State& state)
{
    GlesRenderer renderer(800, 600);
    const std::string markup = WritePage(state.range(0));
    double ours = 0, browsers = 0, worst_share = 0;
    for (auto _ : state) {
        const std::optional<double> browser = MillisecondsOfBrowser(state.range(0));
        if (!browser)
            return state.SkipWithError("no answer from the browser: apt-get install chromium");
        const double picture = MedianMillisecondsToPicture(renderer, markup);
        state.SetIterationTime(picture / 1000);
        ours += picture;
        browsers += *browser;
        worst_share = std::max(worst_share, picture / *browser);
    }
    state.counters["browser_ms"] = benchmark::Counter(browsers, benchmark::Counter::kAvgIterations);
    state.counters["of_browser"] = ours / browsers;
    state.counters["at_worst"] = worst_share;
    // To see that all was there.
    renderer.Save(BOOK_BENCHMARK_OUTPUT "/first-picture.png");
}
BENCHMARK(FirstPictureBesideBrowser)->Arg(1000)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Folio::Core
