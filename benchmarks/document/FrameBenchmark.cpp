#include "EntryPage.h"
#include "document/GlesRenderer.h"

#include "document/text/FontDatabase.h"

#include <functional>
#include <memory>

// The first frame of 1,000 entries has to be there before a desktop browser has laid them out, which takes it about
// 80 ms. A page that nobody changed may cost 2 ms a frame with 4,000 elements, and a changed class 1 ms more.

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
        markup =
            WritePage(state.range(0), "body { display: block; width: 800px; height: 600px; overflow: auto; "
                                      "font-family: Sans; font-size: 14px; }"
                                      "scrollbarvertical { width: 10px; } .on { color: red; } .wide { width: 610px; }")
                .c_str();
        ShowPage();
    }

protected:
    void ShowPage()
    {
        document = context->LoadDocumentFromMemory(markup);
        document->Show();
        document->RemoveReference();
        Draw();
    }
    void Draw()
    {
        context->Update();
        context->Render();
    }

    String markup;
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

BENCHMARK_DEFINE_F(Frame, OneSizeChanged)(benchmark::State& state)
{
    Element* entry = document->GetChild(0);
    bool wide = false;
    for (auto _ : state) {
        entry->SetClass("wide", wide = !wide);
        Draw();
    }
}
BENCHMARK_REGISTER_F(Frame, OneSizeChanged)->Arg(ENTRIES)->Unit(benchmark::kMicrosecond);

BENCHMARK_DEFINE_F(Frame, LaidOutAnew)(benchmark::State& state)
{
    const std::function<void(Element*)> note_all = [&](Element* element) {
        LayoutMemory::NoteChange(element);
        for (int i = 0; i < element->GetNumChildren(); ++i)
            note_all(element->GetChild(i));
    };
    for (auto _ : state) {
        note_all(document);
        document->DirtyLayout();
        document->UpdateLayout();
    }
}
BENCHMARK_REGISTER_F(Frame, LaidOutAnew)->Arg(1000)->Unit(benchmark::kMillisecond);

/// From markup to a picture, with real OpenGL.
class Picture : public Frame {
public:
    void SetUp(const benchmark::State& state) override
    {
        Frame::SetUp(state);
        renderer = std::make_unique<GlesRenderer>(800, 600);
        context->SetRenderInterface(renderer.get());
    }
    void TearDown(const benchmark::State& state) override
    {
        Frame::TearDown(state);
        renderer.reset();
    }

private:
    std::unique_ptr<GlesRenderer> renderer;
};

BENCHMARK_DEFINE_F(Picture, First)(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        context->UnloadDocument(document);
        context->Update();
        state.ResumeTiming();
        ShowPage();
        glFinish();
    }
}
BENCHMARK_REGISTER_F(Picture, First)->Arg(100)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);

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
