#pragma once

#include "document/elements/Input.h"
#include "document/text/FontDatabase.h"
#include "scripting/ScriptedPage.h"
#include "scripting/controls/Module.h"
#include "support/Fonts.h"

#include <gmock/gmock.h>

namespace Folio::Core {

/// A page with form controls, in a font whose letters are 12 pixels wide and whose lines are 30 high. Scripts find the
/// element with the id "it" under that name; `listen` notes the parameters of events.
class ControlsPage : public ScriptedPage {
protected:
    void SetUp() override
    {
        RegisterPlugin(&Controls::Python::Module::Shared());
        ScriptedPage::SetUp();
        FontDatabase::LoadFontFace(support::fonts::mono, "Mono", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
        FontDatabase::LoadFontFace(support::fonts::arabic, "Arabic", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
        Run("from _foliocontrols import *");
    }

    void Open(const std::string& body, const std::string& style = "")
    {
        Run("context.UnloadAllDocuments()");
        Load(body, "<style>body { font-family: Mono; font-size: 20px; font-charset: auto; line-height: 30px; color: "
                   "#ff0000; } "
                   "input, textarea, select, dataselect, selectbox, datagrid, tabset, tabs, panels, form { display: "
                   "block; } " +
                       style + "</style>");
        Find("page")->Focus();
        NextFrame();
        Run("find = page.GetElementById\n"
            "it = find('it')\n"
            "def listen(name, describe):\n"
            "    page.AddEventListener(name, lambda: note(describe(event.parameters)))\n"
            "notes[:] = []");
    }

    void Run(const std::string& code) { EXPECT_EQ(run(code), "") << code; }
    void Press(Input::KeyIdentifier key, int modifiers = 0) { context->ProcessKeyDown(key, modifiers); }
    void Type(const char* text) { context->ProcessTextInput(String(text)); }
    void TapOn(Element* element)
    {
        const Vector2f centre = element->GetAbsoluteOffset(Box::BORDER) + element->GetBox().GetSize(Box::BORDER) * 0.5f;
        Tap(int(centre.x), int(centre.y));
        host.time += 1;
        NextFrame();
    }

    /// A child of "it" that is not part of the document.
    Element* Part(const char* tag)
    {
        for (int i = 0; Element* child = Find("it")->GetChild(i); ++i) {
            if (child->GetTagName() == tag)
                return child;
        }
        return nullptr;
    }
};

} // namespace Folio::Core
