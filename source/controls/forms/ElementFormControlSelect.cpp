/*
 * Turns child elements into options of a drop-down widget at each update; the calls that change or
 * count the options run the same step first through GetUpdatedWidget, so they take in children
 * added just before.
 */
#include "controls/forms/ElementFormControlSelect.h"

namespace Folio::Controls {

using namespace Core;

int ElementFormControlSelect::Add(const String& rml, const String& value, int before, bool selectable)
{
    return GetUpdatedWidget().AddOption(rml, value, before, false, selectable);
}

bool ElementFormControlSelect::GetIntrinsicDimensions(Vector2f& dimensions)
{
    dimensions = {128, 16};
    return true;
}

void ElementFormControlSelect::OnUpdate()
{
    while (const ElementReference child = GetFirstChild()) {
        // Removed first: a handler of "change" may ask for the options, which comes here again.
        RemoveChild(*child);
        // Text between the elements is removed as well, but makes no option.
        if (!child->AsText())
            widget.AddOption(child->GetInnerRML(), child->GetAttribute<String>("value", ""), -1,
                             child->HasAttribute("selected"), !child->HasAttribute("unselectable"));
    }
}

void ElementFormControlSelect::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    ElementFormControl::OnAttributeChange(changed_attributes);
    if (changed_attributes.count("disabled"))
        widget.UpdateDisabledLook();
}

WidgetDropDown& ElementFormControlSelect::GetUpdatedWidget()
{
    // Virtual, so a derived select brings its options up to date in its own way.
    OnUpdate();
    return widget;
}

} // namespace Folio::Controls
