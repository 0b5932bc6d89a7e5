/*
 * Toggles the nearest grid row above the button on a click, then derives its two classes from that
 * row's state.
 */
#include "controls/data/ElementDataGridExpandButton.h"

#include "controls/ElementHelpers.h"
#include "controls/data/ElementDataGridRow.h"

namespace Folio::Controls {

using namespace Core;

ElementDataGridExpandButton::ElementDataGridExpandButton(const String& tag) : Element(tag)
{
    ShowState();
}

void ElementDataGridExpandButton::ProcessEvent(Event& event)
{
    Element::ProcessEvent(event);
    if (event != "click" || event.GetCurrentElement() != this)
        return;
    if (auto* row = FindAncestor<ElementDataGridRow>(*this))
        row->ToggleRow();
    ShowState();
}

void ElementDataGridExpandButton::ShowState()
{
    const auto* row = FindAncestor<ElementDataGridRow>(*this);
    const bool expanded = row && row->IsRowExpanded();
    // A new button has neither class, so it passes this test and gets "collapsed" even outside a
    // row.
    if (IsClassSet(expanded ? "expanded" : "collapsed"))
        return;
    SetClass("expanded", expanded);
    SetClass("collapsed", !expanded);
}

} // namespace Folio::Controls
