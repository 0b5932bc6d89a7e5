/*
 * Measures three costs of text: turning a string into placed lines of glyphs, making the glyphs of
 * a font size that was not asked for before, and the one frame in which a line gets its outlines.
 * The first two keep one Stage for the whole run, and work on the text element of a page or on the
 * font database itself. The third starts the engine anew in every pass and times one call of Draw
 * by hand.
 */
#include "Stage.h"

#include "document/elements/ElementText.h"
#include "document/render/Geometry.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"
#include "document/values/SharedReference.h"
#include "support/Fonts.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <string>

// At least 5 million Latin characters a second are shaped, cut into lines and placed, once their glyphs exist.
// A line of the story that lights up for the first time delays its frame by 2 ms at most.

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
    // Two texts that differ at their end. The loop takes them in turn, the longer one first, so no
    // two passes in a row set the same text.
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
        // GenerateLine reports through length how much of the text the line took, and returns
        // whether it was the last. The step begin += length runs after the body, so the next line
        // starts where this one stopped.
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
        // The size goes up before the call: with the 30 fixed iterations the sizes run from 11 to
        // 40, and none comes twice.
        const auto font = Adopt(
            FontDatabase::GetFontFaceHandle("Sans", "U+0020-007E", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL, ++size));
        benchmark::DoNotOptimize(font->GetLineHeight());
    }
}
BENCHMARK(NewFontSize)->Iterations(30)->Unit(benchmark::kMillisecond);

/// The sample book's longest lines at 1920 x 1080, with the three outlines of a line that is being read aloud.
void LineLightsUp(benchmark::State& state, const char* font, const char* line)
{
    // The factor is 1.40625. Both members are static and set before the loop, so they hold for
    // every Stage made in it.
    Font::scale = Font::resolution = 1080.0f / 768;
    for (auto _ : state) {
        // A new Stage for each pass, or the outlines would be new to the engine in the first one
        // only. Its start and shutdown lie outside the measured time.
        Stage stage;
        if (!FontDatabase::LoadFontFace(font, "Story"))
            return state.SkipWithError("the font is missing");
        // Show draws the page once without outlines, which leaves for the timed frame what the
        // class "spoken" adds.
        const ElementDocument* document =
            stage.Show(std::string("<rml><head><style>"
                                   "body { font-family: Story; font-size: 37px; font-charset: auto; }"
                                   "p:spoken { near-font-effect: outline; near-width: 2px; far-font-effect: outline; "
                                   "far-width: 5px; last-font-effect: outline; last-width: 9px; }"
                                   "</style></head><body><p>") +
                       line + "</p></body></rml>");
        document->GetFirstChild()->SetPseudoClass("spoken", true);
        const auto start = std::chrono::steady_clock::now();
        stage.Draw();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    Font::scale = Font::resolution = 1;
}
BENCHMARK_CAPTURE(LineLightsUp, English, "/usr/share/fonts/truetype/andika/Andika-Regular.ttf",
                  "\"Come,\" said Nur. \"We will light them again.\"")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(LineLightsUp, Chinese, support::fonts::chinese,
                  "\u201c\u6765\u5427\uff0c\u201d\u5c0f\u5149\u8bf4\uff0c"
                  "\u201c\u6211\u4eec\u628a\u706f\u91cd\u65b0\u70b9\u4eae\u3002\u201d")
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Folio::Core
