/*
 * Puts form controls into the tab order, keeps their disabled state in an attribute, and measures
 * widths in letters of their font.
 */
#include "controls/forms/ElementFormControl.h"

#include "document/elements/ElementUtilities.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"

namespace Folio::Controls {

using namespace Core;

ElementFormControl::ElementFormControl(const String& tag) : Element(tag)
{
    SetProperty("tab-index", "auto");
}

void ElementFormControl::SetDisabled(bool disable)
{
    if (!disable)
        return RemoveAttribute("disabled");
    SetAttribute("disabled", String());
    Blur();
}

float ElementFormControl::GetWidthOfColumns(int columns)
{
    // Share adds a reference to the element's own face, while Adopt takes over the one that comes
    // with the database's result. U+006D is the "m" measured below: 20 columns of 9 pixels give
    // 180.
    auto face = Share(GetFontFaceHandle());
    // With "font-charset: auto" the font of an element without text lacks the letter.
    if (face && GetProperty<String>("font-charset") == "auto")
        face = Adopt(FontDatabase::GetFontFaceHandle(
            GetProperty<String>("font-family"), "U+006D", Font::Style(GetProperty<int>("font-style")),
            Font::Weight(GetProperty<int>("font-weight")), ElementUtilities::GetFontSize(this)));
    return face ? float(columns) * face->GetStringWidth("m") : 0;
}

} // namespace Folio::Controls
