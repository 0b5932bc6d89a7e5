#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementText.h"
#include "document/render/Geometry.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/SharedReference.h"

#include <benchmark/benchmark.h>

#include <string>

// At least 5 million Latin characters a second are shaped, cut into lines and placed, once their glyphs exist.

namespace Folio::Core {
namespace {

const char* const story = "The lantern number seven swings in the evening wind and tells a story to the moon, who "
                          "fluffed up her clouds & offered \"five more minutes\" to every AVATAR of the night. ";

class Text : public benchmark::Fixture {
public:
    ~Text() noexcept override {}

    void SetUp(const benchmark::State&) override
    {
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        FontDatabase::LoadFontFace("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", "Sans");
        context = CreateContext("page", Vector2i(800, 600));
        document = context->LoadDocumentFromMemory(
            "<rml><head><style>body { font-family: Sans; font-size: 16px; }</style></head><body>x</body></rml>");
        document->RemoveReference();
        context->Update();
    }

    void TearDown(const benchmark::State&) override
    {
        context->RemoveReference();
        Shutdown();
        SetRenderInterface(nullptr);
        SetSystemInterface(nullptr);
    }

protected:
    Context* context = nullptr;
    ElementDocument* document = nullptr;

private:
    StillHost host;
    BlankScreen screen;
};

BENCHMARK_DEFINE_F(Text, ShapeWrapAndPlace)(benchmark::State& state)
{
    std::string long_story;
    for (int i = 0; i < 20; ++i)
        long_story += story;
    const WString texts[] = {long_story.c_str(), (long_story + "The end.").c_str()};
    auto* element = dynamic_cast<ElementText*>(document->GetFirstChild());
    element->SuppressAutoLayout();
    const FontFaceHandle* font = element->GetFontFaceHandle();

    int64_t characters = 0;
    int next = 0;
    for (auto _ : state) {
        const WString& text = texts[next = 1 - next];
        element->SetText(text);
        element->ClearLines();
        std::vector<Geometry> geometry;
        WString line;
        int begin = 0, length = 0;
        float width = 0;
        for (bool is_last = false; !is_last; begin += length) {
            is_last = element->GenerateLine(line, length, width, begin, 600, 0, true);
            element->AddLine(Vector2f(0, 0), line);
            font->GenerateString(geometry, line, Vector2f(0, 0), Colourb(0, 0, 0, 255), 0, false);
        }
        characters += text.Length();
    }
    state.SetItemsProcessed(characters);
}
BENCHMARK_REGISTER_F(Text, ShapeWrapAndPlace)->Unit(benchmark::kMicrosecond);

/// The glyphs of a new size, drawn and packed.
BENCHMARK_DEFINE_F(Text, NewSize)(benchmark::State& state)
{
    int size = 10;
    for (auto _ : state) {
        const SharedReference<FontFaceHandle> font(
            FontDatabase::GetFontFaceHandle("Sans", "U+0020-007E", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL, ++size));
        benchmark::DoNotOptimize(font->GetLineHeight());
    }
}
BENCHMARK_REGISTER_F(Text, NewSize)->Iterations(30)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Folio::Core
