/*
 * Passes property changes of the element on to its text widget, until StopListening of that widget
 * clears the pointer.
 */
#include "controls/text/ElementTextSelection.h"

#include "controls/text/WidgetTextInput.h"

namespace Folio::Controls {

using namespace Core;

void ElementTextSelection::OnPropertyChange(const PropertyNameList& changed_properties)
{
    Element::OnPropertyChange(changed_properties);
    if (widget)
        widget->OnPropertyChange(changed_properties);
}

} // namespace Folio::Controls
