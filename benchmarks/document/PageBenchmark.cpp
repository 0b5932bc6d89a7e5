#include "EntryPage.h"

#include "document/style/ElementStyle.h"

#include <malloc.h>

// The page that a desktop browser needs about 80 ms for with 1,000 entries, drawing not counted.
// Loading and styling it has to take less than half of that here, and 10,000 entries at most 12 times
// as long as 1,000. An element may take 2 KB of memory, its style included.

namespace Folio::Core {
namespace {

BENCHMARK_DEFINE_F(Page, LoadAndStyle)(benchmark::State& state)
{
    for (auto _ : state) {
        ElementDocument* document = LoadAndStyle();
        state.PauseTiming();
        Unload(document);
        state.ResumeTiming();
    }

    const auto memory_before = mallinfo2().uordblks;
    ElementDocument* document = LoadAndStyle();
    const long elements = CountElements(document);
    state.counters["elements"] = static_cast<double>(elements);
    state.counters["bytes_per_element"] =
        static_cast<double>(mallinfo2().uordblks - memory_before) / static_cast<double>(elements);
    Unload(document);
}
BENCHMARK_REGISTER_F(Page, LoadAndStyle)->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

/// One entry is touched on a page that is ready: only the elements in it may cost anything.
BENCHMARK_DEFINE_F(Page, HoverOneEntry)(benchmark::State& state)
{
    ElementDocument* document = LoadAndStyle();
    Element* entry = document->GetChild(0);
    bool hovered = false;
    for (auto _ : state) {
        entry->SetPseudoClass("hover", hovered = !hovered);
        entry->GetStyle()->UpdateDefinition();
    }
    Unload(document);
}
BENCHMARK_REGISTER_F(Page, HoverOneEntry)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Folio::Core
