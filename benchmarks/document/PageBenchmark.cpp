#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/Factory.h"
#include "document/render/RenderInterface.h"
#include "document/style/ElementStyle.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamMemory.h"
#include "document/values/SystemInterface.h"

#include <benchmark/benchmark.h>

#include <malloc.h>
#include <string>

// The page that a desktop browser needs about 80 ms for with 1,000 entries, drawing not counted.
// Loading and styling it has to take less than half of that here, and 10,000 entries at most 12 times
// as long as 1,000. An element may take 2 KB of memory, its style included.

namespace Folio::Core {
namespace {

class Host : public SystemInterface {
public:
    Time GetElapsedTime() override { return 0; }
};

class Screen : public RenderInterface {
public:
    void RenderGeometry(Vertex*, int, unsigned short*, int, TextureHandle, const Vector2f&) override {}
    void EnableScissorRegion(bool) override {}
    void SetScissorRegion(int, int, int, int) override {}
};

std::string WritePage(long entries)
{
    std::string page = "<rml><head><style>"
                       ".entry { display: block; padding: 4px; margin: 2px; border-width: 1px; border-color: #888; "
                       "width: 600px; }"
                       ".entry .text { color: #333; font-size: 16px; }"
                       ".side { display: block; float: right; width: 80px; height: 20px; background: #eee; }"
                       ".entry:hover .text { color: red; }"
                       ".odd { background: #fafafa; }"
                       "</style></head><body>";
    for (long entry = 0; entry < entries; ++entry)
        page += std::string("<div class=\"entry ") + (entry % 2 ? "odd" : "even") +
                "\"><div class=\"side\"></div><span class=\"text\">The lantern number " + std::to_string(entry) +
                " swings in the evening wind and tells a story to the moon.</span> <b>and</b> <i>more</i></div>";
    return page + "</body></rml>";
}

long CountElements(const Element* element)
{
    long count = 1;
    for (int index = 0; index < element->GetNumChildren(true); ++index)
        count += CountElements(element->GetChild(index));
    return count;
}

class Page : public benchmark::Fixture {
public:
    ~Page() noexcept override {}

    void SetUp(const benchmark::State& state) override
    {
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        context = CreateContext("page", Vector2i(800, 600));
        text = WritePage(state.range(0));
    }

    void TearDown(const benchmark::State&) override
    {
        context->RemoveReference();
        Shutdown();
        SetRenderInterface(nullptr);
        SetSystemInterface(nullptr);
    }

protected:
    /// Every element knows its style afterwards; nothing is laid out.
    ElementDocument* LoadAndStyle()
    {
        const SharedReference<StreamMemory> stream(new StreamMemory(text.data(), text.size()));
        ElementDocument* document = Factory::InstanceDocumentStream(context, stream.Get());
        document->LockLayout(true);
        context->GetRootElement()->AppendChild(document);
        context->Update();
        return document;
    }

    void Unload(ElementDocument* document)
    {
        document->RemoveReference();
        context->UnloadDocument(document);
        context->Update();
    }

    Context* context = nullptr;

private:
    Host host;
    Screen screen;
    std::string text;
};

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
