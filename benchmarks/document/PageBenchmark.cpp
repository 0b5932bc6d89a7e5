#include "EntryPage.h"
#include "Stage.h"

#include "document/elements/Factory.h"
#include "document/style/ElementStyle.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamMemory.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

// The page that a desktop browser needs about 80 ms for with 1,000 entries, drawing not counted.
// Loading and styling it has to take less than half of that here, and 10,000 entries at most 12 times
// as long as 1,000. An element may take 2 KB of memory, its style included.

namespace Folio::Core {
namespace {

/// Every element knows its style afterwards; nothing is laid out.
ElementDocument* LoadUnformatted(Context* context, const std::string& markup)
{
    const auto stream = Adopt(new StreamMemory(markup.data(), markup.size()));
    ElementDocument* document = Factory::InstanceDocumentStream(context, stream.Get());
    document->LockLayout(true);
    context->GetRootElement()->AppendChild(document);
    document->RemoveReference();
    document->GetStyle()->UpdateDefinition();
    return document;
}

void LoadAndStyle(benchmark::State& state)
{
    const Stage stage;
    const std::string markup = WritePage(state.range(0));
    for (auto _ : state) {
        ElementDocument* document = LoadUnformatted(stage.context, markup);
        state.PauseTiming();
        stage.context->UnloadDocument(document);
        stage.context->Update();
        state.ResumeTiming();
    }

    const auto memory_before = mallinfo2().uordblks;
    const auto elements = static_cast<double>(CountElements(LoadUnformatted(stage.context, markup)));
    state.counters["elements"] = elements;
    state.counters["bytes_per_element"] = static_cast<double>(mallinfo2().uordblks - memory_before) / elements;
}
BENCHMARK(LoadAndStyle)->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

/// One entry is touched on a page that is ready: only the elements in it may cost anything.
void HoverOneEntry(benchmark::State& state)
{
    const Stage stage;
    Element* entry = LoadUnformatted(stage.context, WritePage(state.range(0)))->GetChild(0);
    bool hovered = false;
    for (auto _ : state) {
        entry->SetPseudoClass("hover", hovered = !hovered);
        entry->GetStyle()->UpdateDefinition();
    }
}
BENCHMARK(HoverOneEntry)->Arg(1000)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Folio::Core
