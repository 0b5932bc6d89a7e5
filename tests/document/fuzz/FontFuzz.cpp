#include "document/BlankStage.h"
#include "document/elements/Core.h"
#include "document/render/Geometry.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"
#include "document/text/Shape.h"
#include "document/values/SharedReference.h"

namespace Folio::Core {
namespace {

const char CHARSET[] = "U+0061-006C,U+0301,U+0323,U+064E-0651,U+FB00-FB02,U+FE8D-FEFC,U+FF00-FFFF";

/// Ligatures, and marks on every letter. The seeds hold these characters.
const char* const LINES[] = {
    "ffile fi\u0301 a\u0301b\u0323c\u0301d\u0323e\u0301\u0323g\u0323h\u0301i\u0323l\u0301",
    "\u0627\u0644\u0628\u064e\u0627\u0628\u0651\u064e \u0644\u0627\u0650 \u062a\u0650\u062a\u064f \u0629\u064e",
};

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
    }
    ~Engine() { Shutdown(); }

    SilentHost host;
    BlankScreen screen;
};

void Write(const FontFaceHandle& font)
{
    for (const char* line : LINES) {
        const WString text = fribidixx::shape(line);
        std::vector<Geometry> geometry;
        font.GetStringWidth(font.Subst(text));
        for (bool right_to_left : {false, true})
            font.GenerateString(geometry, text, Vector2f(0, 0), Colourb(0, 0, 0, 255), 0, right_to_left);
        for (Geometry& part : geometry)
            part.Render(Vector2f(0, 0));
    }
}

} // namespace
} // namespace Folio::Core

/// Any bytes are a font, in which two lines are written.
extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, size_t size)
{
    using namespace Folio::Core;
    static Engine engine;
    FontDatabase::Initialise();
    if (FontDatabase::LoadFontFace(data, static_cast<int>(size), "fuzz", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL)) {
        if (const auto font =
                Adopt(FontDatabase::GetFontFaceHandle("fuzz", CHARSET, Font::STYLE_NORMAL, Font::WEIGHT_NORMAL, 20)))
            Write(*font);
    }
    FontDatabase::Shutdown();
    return 0;
}
