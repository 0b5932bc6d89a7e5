/*
 * Turns the fuzzer's bytes into a page whose styles hold extreme lengths, then lays it out, draws
 * it and scrolls it. Choices spends the bytes one at a time, WritePage builds the markup from
 * them, and the text is stored in the screen before it is loaded. During Render the engine hands
 * its vertices to StrictScreen, which aborts on a coordinate that is not finite, so that the
 * fuzzer keeps the input. One static Engine serves all runs, so each run has to give back its
 * document before it returns.
 */
#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/text/FontDatabase.h"
#include "support/Fonts.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

namespace Folio::Core {
namespace {

// These rules come before the chosen ones. With the body at the origin and its size unchanged, a
// vertical scrollbar takes x from 290 to 300 and a horizontal one y from 190 to 200, which is
// where the mouse goes later.
const char STYLE[] = "body, div, p { display: block; } body { font-family: Sans; width: 300px; height: 200px; }\n"
                     "scrollbarvertical, sliderarrowdec, sliderarrowinc { width: 10px; height: 10px; }\n"
                     "scrollbarhorizontal { height: 10px; }\n";
/// "$" stands for a number, here and in the declarations, and "#" for one with a unit.
const char BODY[] = "<body id='a'>text<div id='b'><p id='c'>a longer text <i id='d'>that breaks</i> "
                    "<img id='e' src='a.png' width='$'/></p><div id='f'><p id='g'/></div></div><p id='h'/></body>";

// The list mixes ordinary sizes with values at the edge of number types: 2e9 still fits a signed
// 32-bit integer and -3e9 does not, 3.4e38 is just below the largest float, and 1e-45 rounds to
// the smallest one above zero. "0" has to stay first, since it is what Choose gives when the bytes
// have run out.
const char* const NUMBERS[] = {"0",    "1",     "-1",   "3",     "0.1",   "-0.4",   "40",      "100",
                               "-200", "5000",  "-1e5", "65536", "1.6e7", "1e-30",  "2e9",     "-3e9",
                               "1e12", "-1e18", "1e20", "1e30",  "-1e38", "3.4e38", "-3.4e38", "1e-45"};
// The empty unit comes first, so a length written after the last byte is a plain "0".
const char* const UNITS[] = {"", "px", "%", "em", "rem", "in", "pc"};

// A "#" costs two bytes, one for the number and one for the unit, and a "$" costs one. An entry
// may hold several declarations, because WritePage adds the closing semicolon and brace only after
// the whole text.
const char* const DECLARATIONS[] = {
    "width: #",
    "min-width: #",
    "max-width: #",
    "height: #",
    "min-height: #",
    "max-height: #",
    "margin: #",
    "margin: # auto",
    "margin-left: #",
    "margin-top: #",
    "margin-right: auto",
    "padding: #",
    "padding-bottom: #",
    "padding-right: #",
    "border-width: #",
    "border-left-width: #",
    "left: #",
    "top: #",
    "right: #",
    "bottom: #",
    "position: relative",
    "position: absolute",
    "position: fixed",
    "display: block",
    "display: inline",
    "display: inline-block",
    "float: left",
    "float: right",
    "clear: both",
    "overflow: auto",
    "overflow: scroll",
    "overflow: hidden",
    "clip: $",
    "line-height: #",
    "vertical-align: #",
    "font-size: #",
    "text-align: justify",
    "text-align: right",
    "white-space: nowrap",
    "scrollbar-margin: #",
    "z-index: $",
    "opacity: $",
    "background-color: rgb($, $%, $)",
    "perspective: #",
    "perspective-origin: # #",
    "transform-origin: # # #",
    "transform: translate(#, #)",
    "transform: scale($, $) rotate($)",
    "transform: matrix($, $, $, $, $, $)",
    "transform: perspective(#) skew($, $)",
    "x-decorator: image; x-image: a.png",
    "x-decorator: tiled-horizontal; x-left-image: a.png # # # #; x-center-image: a.png repeat-stretch # # # #",
    "x-decorator: tiled-vertical; x-top-image: a.png; x-center-image: a.png clamp-truncate # # # #",
    "x-decorator: tiled-box; x-left-image: a.png # # # #; x-top-image: a.png repeat-truncate; x-center-image: a.png",
    "x-decorator: tiled-box; x-left-image: a.png; x-top-image: a.png; x-top-left-image: a.png #; x-center-image: a.png",
    "x-z-index: $",
    "x-font-effect: shadow; x-offset: # #",
    "x-font-effect: outline; x-width: #",
};

const char* const SELECTORS[] = {"#a",
                                 "#b",
                                 "#c",
                                 "#d",
                                 "#e",
                                 "#f",
                                 "#g",
                                 "#h",
                                 "p",
                                 "scrollbarvertical",
                                 "scrollbarhorizontal",
                                 "sliderbar",
                                 "sliderarrowinc"};

/// Every byte chooses something.
class Choices {
public:
    // Only the two pointers are kept, so the bytes must outlive this object. A copy reads on from
    // the same place without moving the original.
    Choices(const unsigned char* data, size_t size) : data(data), end(data + size) {}

    bool AreLeft() const { return data != end; }
    template <size_t Count>
    const char* Choose(const char* const (&texts)[Count])
    {
        // The remainder keeps the index in range: with 24 numbers, byte 30 chooses entry 6, "40".
        // Once the bytes are used up the first entry is given and the pointer stays at the end, so
        // callers may go on choosing.
        return texts[data == end ? 0 : *data++ % Count];
    }
    /// Puts numbers into their places.
    String Fill(const char* text)
    {
        String filled;
        for (; *text; ++text) {
            // Both signs take a number here, and the next test adds a unit for "#" alone. "width:
            // #" with the bytes 6 and 2 becomes "width: 40%".
            if (*text == '#' || *text == '$')
                filled += Choose(NUMBERS);
            if (*text == '#')
                filled += Choose(UNITS);
            else if (*text != '$')
                filled += String(text, text + 1);
        }
        return filled;
    }

private:
    const unsigned char* data;
    const unsigned char* end;
};

// The first byte sets the image's width in the body, and the others make rules. The bytes 6, 0, 1,
// 2, 1 give the image the width 40 and add "#a { min-width: -1px; }". Without bytes the page has
// the basic style and an image of width 0.
String WritePage(Choices choices)
{
    const String body = choices.Fill(BODY);
    String style = STYLE;
    // Each round takes at least the selector's byte, so the loop ends. If the bytes run out in the
    // middle of a rule, first entries complete it: a selector alone gets "width: 0".
    while (choices.AreLeft()) {
        style += String(choices.Choose(SELECTORS)) + " { ";
        style += choices.Fill(choices.Choose(DECLARATIONS)) + "; }\n";
    }
    return "<rml><head><style>" + style + "</style></head>" + body + "</rml>";
}

class SilentHost : public StillHost {
public:
    bool LogMessage(Log::Type, const String&) override { return true; }
};

/// Ends the program when something has no place.
class StrictScreen : public BlankScreen {
public:
    // The indices and the texture play no part, so a vertex is checked even if no triangle uses
    // it.
    void RenderGeometry(Vertex* vertices, int num_vertices, unsigned short*, int, TextureHandle,
                        const Vector2f& translation) override
    {
        for (int i = 0; i < num_vertices; ++i) {
            // The sum is tested and not its parts, because two finite floats can add up to
            // infinity, as 3.4e38 and 3.4e38 do.
            const Vector2f position = vertices[i].position + translation;
            if (std::isfinite(position.x) && std::isfinite(position.y))
                continue;
            // The page is printed before the abort, since the raw input bytes don't show which
            // styles they chose.
            std::fprintf(stderr, "A vertex lies at %g, %g.\n%s\n", position.x, position.y, page.CString());
            std::abort();
        }
    }
    // Every image exists and measures 32 by 32, so "a.png" needs no file and the decorators have a
    // size to work with.
    bool LoadTexture(TextureHandle& handle, Vector2i& dimensions, const String&) override
    {
        handle = 1;
        dimensions = Vector2i(32, 32);
        return true;
    }

    // The page being drawn, for the message above. It has to be set before the page is loaded and
    // rendered, or the message would show the previous run's page.
    String page;
};

/// Runs until the process ends, and leaves nothing behind then.
struct Engine {
    // The order matters: the interfaces are in place before Initialise, and the font and the
    // context come once the engine is up.
    Engine()
    {
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        FontDatabase::LoadFontFace(support::fonts::sans, "Sans", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
        context = CreateContext("fuzz", Vector2i(400, 300));
    }
    // The context is released while the engine still runs. The host and the screen are members and
    // live until this body has ended, so Shutdown can still call them.
    ~Engine()
    {
        context->RemoveReference();
        Shutdown();
    }

    SilentHost host;
    StrictScreen screen;
    Context* context;
};

} // namespace
} // namespace Folio::Core

/// Any bytes choose a style sheet with extreme numbers, and a page that wears it is laid out, drawn and scrolled.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    using namespace Folio::Core;
    // Built in the first run and kept for the later ones, which saves starting the engine for
    // every input.
    static Engine engine;
    Context& context = *engine.context;
    engine.screen.page = WritePage(Choices(data, size));

    ElementDocument* document = context.LoadDocumentFromMemory(engine.screen.page);
    document->Show();
    context.Update();
    context.Render();
    // At y 195 both places lie in the bottom strip of the unstyled body: 20 is near the left end,
    // and 295 is where a vertical scrollbar would stand. The second round starts from whatever the
    // first one scrolled, and each is laid out and drawn again so that the moved vertices are
    // checked too.
    for (int x : {20, 295}) {
        context.ProcessMouseMove(x, 195, 0);
        context.ProcessMouseButtonDown(0, 0);
        context.ProcessMouseButtonUp(0, 0);
        context.ProcessMouseWheel(2, 0);
        context.Update();
        context.Render();
    }
    // The reference from loading is given back before the context unloads its documents. The last
    // Update lets the context work through the unloading before the next run loads its page.
    document->RemoveReference();
    context.UnloadAllDocuments();
    context.Update();
    return 0;
}
