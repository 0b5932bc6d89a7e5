/// The speed of form controls, with the script classes that pages use and without a screen: the times are those of our
/// own code.

#include "controls/data/ElementDataGrid.h"
#include "document/Stage.h"
#include "document/elements/EventListener.h"
#include "scripting/GILGuard.h"
#include "scripting/Modules.h"

#include <benchmark/benchmark.h>

#include <ctime>
#include <malloc.h>

namespace Folio::Core {
namespace {

/// The grid loads by the clock. This one counts CPU time, so that other processes don't change the number of frames.
class RunningClock : public SystemInterface {
    Time GetElapsedTime() override { return Time(std::clock()) / CLOCKS_PER_SEC; }
};

/// One engine for all runs, which lives until the process ends.
Stage& GetStage()
{
    static Stage* const stage = [] {
        init_foliocore();
        init_foliocontrols();
        auto* started = new Stage;
        SetSystemInterface(new RunningClock);
        PyRun_SimpleString("import _foliocontrols\n"
                           "class Numbers(_foliocontrols.DataSource):\n"
                           "    def GetNumRows(self, table): return int(table)\n"
                           "    def GetRow(self, table, index, columns): return ['Lantern', index, 'lit', '']\n"
                           "numbers = Numbers('numbers')");
        return started;
    }();
    return *stage;
}

Element* Show(const std::string& body)
{
    GetStage().context->UnloadAllDocuments();
    GetStage().Draw();
    return GetStage()
        .Show("<rml><head><style>body { display: block; width: 800px; height: 600px; font-family: Sans; font-size: "
              "16px; }"
              "datagrid, textarea, input { display: block; width: 600px; height: 500px; } scrollbarvertical { width: "
              "12px; }"
              "datagridrow { width: 100%; background: #eee; }</style></head><body>" +
              body + "</body></rml>")
        ->GetFirstChild();
}

Element* ShowGrid()
{
    return Show(
        "<datagrid><col fields='a' width='30%'/><col fields='b' width='30%'/><col fields='c' width='30%'/></datagrid>");
}

/// Answers the number of frames.
int Fill(Element* grid, int rows)
{
    struct : EventListener {
        void ProcessEvent(Event&) override { loading = true; }
        bool loading = true;
    } listener;
    grid->AddEventListener("rowupdate", &listener);
    static_cast<Controls::ElementDataGrid*>(grid)->SetDataSource(String(32, "numbers.%d", rows));
    int frames = 0;
    for (; std::exchange(listener.loading, false); ++frames)
        GetStage().Draw();
    grid->RemoveEventListener("rowupdate", &listener);
    return frames;
}

/// 10,000 rows may take 12 times as long as 1,000.
void LoadGrid(benchmark::State& state)
{
    const GILGuard lock;
    for (auto _ : state) {
        state.PauseTiming();
        Element* grid = ShowGrid();
        // Both sizes start with fresh memory, as a first load does. Else only the small one finds its pages left over.
        malloc_trim(0);
        state.ResumeTiming();
        state.counters["frames"] = Fill(grid, int(state.range(0)));
    }
}
BENCHMARK(LoadGrid)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond)->Iterations(10);

/// A frame may take 8 ms.
void ScrollGrid(benchmark::State& state)
{
    const GILGuard lock;
    Element* grid = ShowGrid();
    Fill(grid, 10000);
    for (auto _ : state) {
        grid->SetScrollTop(grid->GetScrollTop() + 300);
        GetStage().Draw();
    }
}
BENCHMARK(ScrollGrid)->Unit(benchmark::kMillisecond)->Iterations(300);

/// A key and the frame that shows it may take 16 ms, in a text of 10,000 characters.
void TypeKey(benchmark::State& state, const char* markup)
{
    const GILGuard lock;
    Element* field = Show(markup);
    std::string text;
    while (text.size() < 10000)
        text += "a wish for the fox, ";
    field->SetAttribute("value", String(text.c_str()));
    field->Focus();
    for (auto _ : state) {
        GetStage().context->ProcessTextInput(word('a'));
        GetStage().Draw();
    }
}
BENCHMARK_CAPTURE(TypeKey, textarea, "<textarea/>")->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK_CAPTURE(TypeKey, input, "<input/>")->Unit(benchmark::kMillisecond)->Iterations(50);

} // namespace
} // namespace Folio::Core

BENCHMARK_MAIN();
