#include "EntryPage.h"

#include "document/text/FontDatabase.h"

// A page that nobody changed may cost 2 ms a frame with 4,000 elements, and a changed class 1 ms more.

namespace Folio::Core {
namespace {

constexpr long ENTRIES = 400;

class Frame : public Page {
public:
    void SetUp(const benchmark::State& state) override
    {
        Page::SetUp(state);
        FontDatabase::LoadFontFace("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", "Sans", Font::STYLE_NORMAL,
                                   Font::WEIGHT_NORMAL);
        document = context->LoadDocumentFromMemory(
            WritePage(state.range(0), "body { display: block; width: 800px; height: 600px; overflow: auto; "
                                      "font-family: Sans; font-size: 14px; }"
                                      "scrollbarvertical { width: 10px; } .on { color: red; }")
                .c_str());
        document->Show();
        document->RemoveReference();
        Draw();
    }

protected:
    void Draw()
    {
        context->Update();
        context->Render();
    }

    ElementDocument* document = nullptr;
};

BENCHMARK_DEFINE_F(Frame, Unchanged)(benchmark::State& state)
{
    for (auto _ : state)
        Draw();
    state.counters["elements"] = static_cast<double>(CountElements(document));
}
BENCHMARK_REGISTER_F(Frame, Unchanged)->Arg(ENTRIES)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(Frame, OneClassChanged)(benchmark::State& state)
{
    Element* text = document->GetChild(0)->GetChild(1);
    bool on = false;
    for (auto _ : state) {
        text->SetClass("on", on = !on);
        Draw();
    }
}
BENCHMARK_REGISTER_F(Frame, OneClassChanged)->Arg(ENTRIES)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(Frame, Scrolled)(benchmark::State& state)
{
    int position = 0;
    for (auto _ : state) {
        document->SetScrollTop(static_cast<float>(++position % 1000));
        Draw();
    }
}
BENCHMARK_REGISTER_F(Frame, Scrolled)->Arg(ENTRIES)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace Folio::Core
