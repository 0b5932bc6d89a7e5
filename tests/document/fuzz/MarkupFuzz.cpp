#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"

#ifdef BOOK_FUZZ_SCRIPTS
#include "scripting/GILGuard.h"
#include "scripting/Modules.h"
#endif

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
#ifdef BOOK_FUZZ_SCRIPTS
        init_foliocore();
#endif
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

#ifdef BOOK_FUZZ_SCRIPTS
    GILGuard lock;
#endif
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
