#include "PageStage.h"

#include "document/elements/Element.h"
#include "scripting/GILGuard.h"

namespace {

using Glue = PageStage;

// The document engine forgets fonts, elements of scripts and plug-ins when it stops.
TEST_F(Glue, StartsAgainAfterItsEnd)
{
    FolioGlue::end();
    FolioGlue::instance();
    Folio::Core::FontDatabase::LoadFontFace("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", "Sans",
                                            Folio::Core::Font::STYLE_NORMAL, Folio::Core::Font::WEIGHT_NORMAL);
    RML* page = show("", "<div id=\"lamp\" onring=\"self.id = document.tag_name\"/>");
    const GILGuard guard;
    Folio::Core::Element* lamp = find(page, "lamp");
    lamp->DispatchEvent("ring", Folio::Core::Dictionary(), false);
    EXPECT_STREQ(lamp->GetId().CString(), "body");
}

} // namespace
