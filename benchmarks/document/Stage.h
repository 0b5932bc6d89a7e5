#pragma once

#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "document/text/FontDatabase.h"

#include <string>

namespace Folio::Core {

/// The document engine from its start to its shutdown, with one context of 800 by 600 and the font family "Sans".
class Stage {
public:
    /// Without a screen of its own, what is drawn goes nowhere.
    explicit Stage(RenderInterface* screen = nullptr)
    {
        SetSystemInterface(&host);
        SetRenderInterface(screen ? screen : &blank_screen);
        Initialise();
        LoadFont("dejavu/DejaVuSans.ttf", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL);
        LoadFont("dejavu/DejaVuSans-Bold.ttf", Font::STYLE_NORMAL, Font::WEIGHT_BOLD);
        LoadFont("andika/Andika-Italic.ttf", Font::STYLE_ITALIC, Font::WEIGHT_NORMAL);
        context = CreateContext("page", Vector2i(800, 600));
    }
    ~Stage()
    {
        context->RemoveReference();
        Shutdown();
    }
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    /// Loads the page and draws it once. The context keeps it.
    ElementDocument* Show(const std::string& markup)
    {
        ElementDocument* document = context->LoadDocumentFromMemory(markup.c_str());
        document->Show();
        document->RemoveReference();
        Draw();
        return document;
    }

    void Draw()
    {
        context->Update();
        context->Render();
    }

    Context* context = nullptr;

private:
    /// Warnings show: a page that lacks its font would be quick for the wrong reason.
    class Host : public StillHost {
        bool LogMessage(Log::Type type, const String& message) override
        {
            return type > Log::Warning || StillHost::LogMessage(type, message);
        }
    };

    static void LoadFont(const char* file, Font::Style style, Font::Weight weight)
    {
        FontDatabase::LoadFontFace(String("/usr/share/fonts/truetype/") + file, "Sans", style, weight);
    }

    Host host;
    BlankScreen blank_screen;
};

} // namespace Folio::Core
