/*
 * Stops and restarts the document engine in one process, then shows a page to see that fonts,
 * elements and Python handlers work again.
 */
#include "PageFixture.h"

#include "document/elements/Element.h"
#include "scripting/GILGuard.h"
#include "support/Fonts.h"

namespace {

using Glue = PageFixture;

// The document engine forgets fonts, elements of scripts and plug-ins when it stops.
TEST_F(Glue, StartsAgainAfterItsEnd)
{
    FolioGlue::end();
    FolioGlue::instance();
    Folio::Core::FontDatabase::LoadFontFace(support::fonts::sans, "Sans", Folio::Core::Font::STYLE_NORMAL,
                                            Folio::Core::Font::WEIGHT_NORMAL);
    RML* page = show("", "<div id=\"lamp\" onring=\"self.id = document.tag_name\"/>");
    const GILGuard guard;
    Folio::Core::Element* lamp = find(page, "lamp");
    lamp->DispatchEvent("ring", Folio::Core::Dictionary(), false);
    // The id changes from lamp to body only if the restarted engine ran the inline handler.
    EXPECT_STREQ(lamp->GetId().CString(), "body");
}

} // namespace
