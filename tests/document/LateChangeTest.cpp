/*
 * Sets a second change, or a question that needs a layout, on top of a change that no update has
 * seen yet, and checks that the page ends up right all the same.
 */
#include "document/ShownPage.h"

namespace Folio::Core {
namespace {

/// Changes that are followed by another one, or by a layout, before the next update.
using LateChange = ShownPage;

TEST_F(LateChange, AReleasedButtonLosesALookThatItsClassGave)
{
    Show("#a { width: 50px; height: 50px; } #a.armed:active { width: 80px; }", "<div id='a' class='armed'/>");
    Element* button = Find("a");
    button->SetPseudoClass("active", true);
    NextFrame();
    // With the class gone, the rule no longer matches when "active" falls away, yet its 80 pixels
    // must go.
    button->SetClass("armed", false);
    button->SetPseudoClass("active", false);
    NextFrame();
    EXPECT_EQ(button->GetOffsetWidth(), 50);
}

TEST_F(LateChange, AnEarlyLayoutKeepsStructuralSelectorsRight)
{
    Show("p { display: block; height: 10px; } p:last-child { height: 50px; } p.gone { display: none; }",
         "<p/><p id='b'/><p id='c'/>");
    Find("c")->SetClass("gone", true);
    Find("page")->SetProperty("width", "700px");
    // Asking for the width lays the page out before the update. With c hidden, b counts as the
    // last child and must still get its 50 pixels.
    Find("b")->GetOffsetWidth();
    NextFrame();
    EXPECT_EQ(Find("b")->GetOffsetHeight(), 50);
}

TEST_F(LateChange, RightToLeftMarkupComesBackAsItWasSet)
{
    const String text = "قالَتْ (نور) تَعالَ";
    Show("", std::string("<p id='a'>") + text.CString() + "</p>");
    EXPECT_EQ(Find("a")->GetInnerRML(), text);
}

} // namespace
} // namespace Folio::Core
