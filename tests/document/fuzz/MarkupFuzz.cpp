/*
 * Loads the fuzzer's bytes as a page and takes it through a whole life: it is shown, used, written
 * out as markup, read again and unloaded. The last bytes of the same input also drive Use, so
 * markup and actions change together. Tables gives data grids in the page something to show. The
 * static Engine and its context are shared by all runs, so a run must not leave a document or a
 * pressed button behind.
 */
#include "controls/Controls.h"
#include "controls/data/DataSource.h"
#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/text/FontDatabase.h"
#include "support/Fonts.h"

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

/// "data.top" has two rows, each with the two rows of "data.sub" below it.
class Tables : public Controls::DataSource {
public:
    Tables() : DataSource("data") {}
    int GetNumRows(const String&) override { return 2; }
    // One cell is added per column, in the order asked for. The child source column names
    // "data.sub" for the table "top" and is empty for other tables, which ends the nesting after
    // two levels. Other cells hold an expander and the column's name.
    void GetRow(StringList& row, const String& table, int, const StringList& columns) override
    {
        for (const String& column : columns)
            row.push_back(column != CHILD_SOURCE ? "<datagridexpand/>" + column : table == "top" ? "data.sub" : "");
    }
};

/// The page's last bytes are also what a user does with it, four bytes an action.
void Use(Context& context, const unsigned char* data, size_t size)
{
    constexpr size_t ACTIONS = 24;
    // At most the last 96 bytes are used: 100 bytes start at 4 and give 24 actions. Shorter input
    // starts at 0, and up to three bytes left at the end are ignored, so 10 bytes give two
    // actions.
    for (size_t i = size > 4 * ACTIONS ? size - 4 * ACTIONS : 0; i + 4 <= size; i += 4) {
        const int first = data[i + 1], second = data[i + 2], modifiers = data[i + 3] & 3;
        switch (data[i] % 6) {
        case 0:
            context.ProcessMouseMove(first, second, modifiers);
            context.ProcessMouseButtonDown(0, modifiers);
            break;
        case 1:
            context.ProcessMouseMove(first, second, modifiers);
            context.ProcessMouseButtonUp(0, modifiers);
            break;
        case 2:
            // The remainder keeps the key between 0 and KI_DELETE.
            context.ProcessKeyDown(Input::KeyIdentifier(first % (Input::KI_DELETE + 1)), modifiers);
            break;
        case 3:
            context.ProcessKeyDown(Input::KI_TAB, 0);
            break;
        case 4:
            // Without modifiers two bytes form one character, so 0x20 and 0xAC give 0x20AC.
            // Otherwise the first byte alone is used, which keeps the character below 256.
            context.ProcessTextInput(word(modifiers ? first : first << 8 | second));
            break;
        default:
            context.Update();
            context.Render();
        }
    }
    // A press may have come without its release. Letting go here keeps a drag from reaching into
    // the next run, which uses the same context.
    context.ProcessMouseButtonUp(0, 0);
}

/// Runs until the process ends, and leaves nothing behind then.
struct Engine {
    Engine()
    {
#ifdef BOOK_FUZZ_SCRIPTS
        init_foliocore();
        init_foliocontrols();
#endif
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        Controls::Initialise();
        FontDatabase::LoadFontFace(support::fonts::sans, "Sans", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
        context = CreateContext("fuzz", Vector2i(400, 300));
    }
    ~Engine()
    {
        context->RemoveReference();
        Shutdown();
    }

#ifdef BOOK_FUZZ_SCRIPTS
    // As the first member the lock is taken before the constructor's body sets up the script
    // modules, and it is given up last, after Shutdown and after the other members are gone.
    GILGuard lock;
#endif
    SilentHost host;
    BlankScreen screen;
    // Members exist before the constructor's body runs, so the data source is there before a page
    // can ask for it.
    Tables tables;
    Context* context;
};

} // namespace
} // namespace Folio::Core

/// Any page is loaded, shown, used, written down, read again and unloaded.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size)
{
    using namespace Folio::Core;
    static Engine engine;
    Context* context = engine.context;

    ElementDocument* document = context->LoadDocumentFromMemory(String(data, data + size));
    document->Show();
    context->Update();
    context->Render();
    Use(*context, reinterpret_cast<const unsigned char*>(data), size);
    // The markup is written from the tree as the actions left it, so the parser gets text that the
    // engine made itself and not the input again.
    document->SetInnerRML(document->GetInnerRML());
    context->Update();
    context->Render();
    document->RemoveReference();
    context->UnloadAllDocuments();
    context->Update();
    return 0;
}
