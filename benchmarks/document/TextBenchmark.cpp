#include "Stage.h"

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

void ShapeWrapAndPlace(benchmark::State& state)
{
    Stage stage;
    const ElementDocument* document =
        stage.Show("<rml><head><style>body { font-family: Sans; font-size: 16px; }</style></head><body>x</body></rml>");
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
BENCHMARK(ShapeWrapAndPlace)->Unit(benchmark::kMicrosecond);

/// The glyphs of a new size, drawn and packed.
void NewFontSize(benchmark::State& state)
{
    const Stage stage;
    int size = 10;
    for (auto _ : state) {
        const auto font = Adopt(
            FontDatabase::GetFontFaceHandle("Sans", "U+0020-007E", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL, ++size));
        benchmark::DoNotOptimize(font->GetLineHeight());
    }
}
BENCHMARK(NewFontSize)->Iterations(30)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Folio::Core
