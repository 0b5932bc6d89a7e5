#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"

// clang++ -std=c++17 -g -O1 -fsanitize=fuzzer,address,undefined -fno-sanitize=vptr -Isource -Itests
//     $(pkg-config --cflags --libs freetype2 fribidi) tests/document/fuzz/MarkupFuzz.cpp $(find source/document -name
//     '*.cpp') -o build/markup_fuzz && build/markup_fuzz -max_total_time=60 -timeout=5

namespace Folio::Core {
namespace {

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
    }
    ~Engine()
    {
        context->RemoveReference();
        Shutdown();
    }

    SilentHost host;
    BlankScreen screen;
    Context* context;
};

} // namespace
} // namespace Folio::Core

/// Any page is loaded, shown, written down, read again and unloaded.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size)
{
    using namespace Folio::Core;
    static Engine engine;
    Context* context = engine.context;

    ElementDocument* document = context->LoadDocumentFromMemory(String(data, data + size));
    document->Show();
    context->Update();
    context->Render();
    document->SetInnerRML(document->GetInnerRML());
    context->Update();
    context->Render();
    document->RemoveReference();
    context->UnloadAllDocuments();
    context->Update();
    return 0;
}
