/*
 * Reads the fuzzer's bytes as a style sheet, combines the sheet with itself, and puts first the
 * one and then the other on a fixed page. The same bytes also serve as the inline style of one
 * element, which takes them through the parser for declarations. The Engine holds one document for
 * all runs, so a run changes the styles of a living page and does not load a new one.
 */
#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/Factory.h"
#include "document/style/StyleSheet.h"
#include "document/values/SharedReference.h"

namespace Folio::Core {
namespace {

// The ids, repeated classes, nested elements and empty siblings give selectors of different kinds
// something to match.
const char PAGE[] = "<rml><body id=\"a\"><div id=\"b\" class=\"a b\"><p class=\"a\">text<i/></p><p class=\"b\"/></div>"
                    "<a id=\"c\"><b class=\"c\">text</b></a></body></rml>";

class SilentHost : public StillHost {
public:
    bool LogMessage(Log::Type, const String&) override { return true; }
};

/// Runs until the process ends, and leaves nothing behind then.
struct Engine {
    Engine()
    {
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        context = CreateContext("fuzz", Vector2i(400, 300));
        document = context->LoadDocumentFromMemory(PAGE);
        document->Show();
    }
    ~Engine()
    {
        document->RemoveReference();
        context->RemoveReference();
        Shutdown();
    }

    SilentHost host;
    BlankScreen screen;
    Context* context;
    ElementDocument* document;
};

} // namespace
} // namespace Folio::Core

/// Any bytes are a style sheet, which a page wears, and which can be combined with another.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    using namespace Folio::Core;
    static Engine engine;
    const char* text = reinterpret_cast<const char*>(data);
    const auto sheet = Adopt(Factory::InstanceStyleSheetString(String(text, text + size)));
    // Combining the sheet with itself makes every rule meet its own duplicate.
    const auto twice = Adopt(sheet->CombineStyleSheet(sheet.Get()));

    Element* child = engine.document->GetElementById("b");
    // The first round turns "hover" on and the second turns it off, so the change is seen in both
    // directions. The inline style stays on the element after the run, until the next input
    // replaces it.
    for (StyleSheet* worn : {sheet.Get(), twice.Get()}) {
        engine.document->SetStyleSheet(worn);
        engine.context->Update();
        child->SetPseudoClass("hover", worn == sheet.Get());
        child->SetAttribute("style", String(text, text + size));
        engine.context->Update();
        engine.context->Render();
    }
    return 0;
}
