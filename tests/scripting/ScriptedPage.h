/*
 * Joins the Python names of ScriptNames with the page of ShownPage, so that a test can load markup
 * and then look at what its scripts noted or logged. ScriptNames is the first base, so the
 * interpreter's lock is taken before the page's part is built and released after it is gone.
 */
#pragma once

#include "document/ShownPage.h"
#include "scripting/Scripts.h"
#include "scripting/document/Module.h"
#include "scripting/document/Utilities.h"

namespace Folio::Core {

/// A page whose elements are script objects, without a window. Scripts find it as "page" and its context as "context";
/// what they "note" is kept.
class ScriptedPage : protected ScriptNames, public ShownPage {
protected:
    // The plugin is registered before the base sets up, and the context can only be wrapped
    // afterwards. The same list is bound here and in __main__.
    void SetUp() override
    {
        RegisterPlugin(&Python::Module::Shared());
        ShownPage::SetUp();
        names["context"] = Python::MakeObject(context);
        EXPECT_EQ(run("from _foliocore import *\n"
                      "import __main__\n"
                      "notes = __main__.notes = []\n"
                      "note = __main__.note = notes.append"),
                  "");
    }
    // Script objects go first, while the page and context they refer to still exist.
    void TearDown() override
    {
        forget();
        ShownPage::TearDown();
    }

    // The markup is passed as a variable and not pasted into the code, so its quotes need no
    // escaping.
    void Load(const std::string& body, const std::string& head = "")
    {
        names["text"] = "<rml><head><style>body { display: block; left: 0; top: 0; width: 800px; height: 600px; } "
                        "div { display: block; width: 100px; height: 100px; }</style>" +
                        head + "</head><body id=\"page\">" + body + "</body></rml>";
        EXPECT_EQ(run("page = context.LoadDocumentFromMemory(text)\npage.Show()"), "");
        NextFrame();
    }

    // The list is emptied in place, because note is the append method of this very list; a new
    // list would stay empty.
    std::string TakeNotes()
    {
        const std::string taken = value("notes");
        run("notes[:] = []");
        return taken;
    }

    std::string TakeLog() { return std::exchange(host.log, ""); }
};

} // namespace Folio::Core
