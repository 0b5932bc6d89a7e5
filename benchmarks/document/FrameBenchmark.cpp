#include "EntryPage.h"
#include "Stage.h"

#include <benchmark/benchmark.h>

#include <chrono>

// A page that nobody changed may cost 2 ms a frame with 4,000 elements, and a changed class 1 ms more.

namespace Folio::Core {
namespace {

constexpr long ENTRIES = 400;

// In a box that scrolls most entries are out of sight. Where nothing clips them, all are drawn.
const char SCROLLING[] = "";
const char UNCLIPPED[] = "body { overflow: visible; }";

void Unchanged(benchmark::State& state, const char* page_style)
{
    Stage stage;
    const ElementDocument* document = stage.Show(WritePage(ENTRIES, page_style));
    for (auto _ : state)
        stage.Draw();
    state.counters["elements"] = static_cast<double>(CountElements(document));
}
BENCHMARK_CAPTURE(Unchanged, scrolling, SCROLLING)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Unchanged, unclipped, UNCLIPPED)->Unit(benchmark::kMicrosecond);

double MicrosecondsOfFrame(Stage& stage)
{
    const auto start = std::chrono::steady_clock::now();
    stage.Draw();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
}

/// The first entry gets a class that sets one property, and loses it again. Frames without a change come in between,
/// and "extra_us" is what the others take longer.
void OneClassChanged(benchmark::State& state, const char* page_style, const std::string& property, const char* value)
{
    Stage stage;
    const std::string rule = ".entry.changed { " + property + ": " + value + "; }";
    Element* entry = stage.Show(WritePage(ENTRIES, page_style + rule))->GetChild(0);
    const auto shown_value = [&] { return entry->GetProperty(property.c_str())->ToString(); };

    double extra = 0;
    for (auto _ : state) {
        const String before = shown_value();
        entry->SetClass("changed", !entry->IsClassSet("changed"));
        const double changed = MicrosecondsOfFrame(stage);
        if (shown_value() == before)
            return state.SkipWithError("the class changes nothing");
        extra += changed - MicrosecondsOfFrame(stage);
        state.SetIterationTime(changed / 1e6);
    }
    state.counters["extra_us"] = benchmark::Counter(extra, benchmark::Counter::kAvgIterations);
}
// A colour asks for no layout, a width for that of one entry, and a height moves all entries below it too.
#define ONE_CLASS_CHANGED(name, ...)                                                                                   \
    BENCHMARK_CAPTURE(OneClassChanged, name, __VA_ARGS__)->UseManualTime()->Unit(benchmark::kMicrosecond)
ONE_CLASS_CHANGED(scrolling_colour, SCROLLING, "color", "red");
ONE_CLASS_CHANGED(scrolling_width, SCROLLING, "width", "610px");
ONE_CLASS_CHANGED(scrolling_height, SCROLLING, "height", "90px");
ONE_CLASS_CHANGED(unclipped_height, UNCLIPPED, "height", "90px");

void Scrolled(benchmark::State& state)
{
    Stage stage;
    ElementDocument* document = stage.Show(WritePage(ENTRIES));
    int position = 0;
    for (auto _ : state) {
        document->SetScrollTop(static_cast<float>(++position % 1000));
        stage.Draw();
    }
}
BENCHMARK(Scrolled)->Unit(benchmark::kMicrosecond);

void NoteChangeEverywhere(Element* element)
{
    LayoutMemory::NoteChange(element);
    for (int i = 0; i < element->GetNumChildren(); ++i)
        NoteChangeEverywhere(element->GetChild(i));
}

void LaidOutAnew(benchmark::State& state)
{
    Stage stage;
    ElementDocument* document = stage.Show(WritePage(state.range(0)));
    for (auto _ : state) {
        NoteChangeEverywhere(document);
        document->DirtyLayout();
        document->UpdateLayout();
    }
}
BENCHMARK(LaidOutAnew)->Arg(1000)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Folio::Core
