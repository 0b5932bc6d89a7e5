/*
 * Edits text of several lines through a text widget, to which it forwards the engine's hooks. The
 * setters write attributes; OnAttributeChange then passes the text and its limit to the widget,
 * turns wrapping into the property "white-space" and asks for a layout when the size changes.
 */
#include "controls/forms/ElementFormControlTextArea.h"

#include "controls/text/WidgetTextInputs.h"
#include "document/elements/ElementUtilities.h"

#include <algorithm>

namespace Folio::Controls {

using namespace Core;

ElementFormControlTextArea::ElementFormControlTextArea(const String& tag) : ElementFormControl(tag)
{
    widget = std::make_unique<WidgetTextInputMultiLine>(this);
    SetProperty("overflow", "auto");
    // "pre-wrap" fits an element without the attribute "wrap", for which no attribute change would
    // set the property.
    SetProperty("white-space", "pre-wrap");
}

ElementFormControlTextArea::~ElementFormControlTextArea() noexcept = default;

int ElementFormControlTextArea::GetCursorIndex() const
{
    return widget->GetCursorIndex();
}

void ElementFormControlTextArea::SetNumColumns(int columns)
{
    // Both 0 and -3 are stored as 1.
    SetAttribute("cols", std::max(1, columns));
}

void ElementFormControlTextArea::SetNumRows(int rows)
{
    SetAttribute("rows", std::max(1, rows));
}

void ElementFormControlTextArea::SetWordWrap(bool wrap)
{
    // Any "wrap" other than "nowrap" means wrapping, so turning wrapping on leaves such a value as
    // it is.
    if (wrap == GetWordWrap())
        return;
    if (wrap)
        RemoveAttribute("wrap");
    else
        SetAttribute("wrap", String("nowrap"));
}

bool ElementFormControlTextArea::GetIntrinsicDimensions(Vector2f& dimensions)
{
    dimensions.x = GetWidthOfColumns(GetNumColumns());
    // With the default 2 rows and a line height of 18 this is 36.
    dimensions.y = float(GetNumRows()) * ElementUtilities::GetLineHeight(this);
    return true;
}

void ElementFormControlTextArea::VisitParts(const PartVisitor& visit) const
{
    Element::VisitParts(visit);
    widget->VisitParts(visit);
}

void ElementFormControlTextArea::OnUpdate()
{
    widget->OnUpdate();
}

void ElementFormControlTextArea::OnRender()
{
    widget->OnRender();
}

void ElementFormControlTextArea::OnLayout()
{
    widget->OnLayout();
}

void ElementFormControlTextArea::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    ElementFormControl::OnAttributeChange(changed_attributes);
    if (changed_attributes.count("wrap"))
        SetProperty("white-space", GetWordWrap() ? "pre-wrap" : "pre");
    if (changed_attributes.count("rows") || changed_attributes.count("cols"))
        DirtyLayout();
    // The limit goes first, so that it is in place when a new text arrives with it.
    if (changed_attributes.count("maxlength"))
        widget->SetMaxLength(GetMaxLength());
    if (changed_attributes.count("value"))
        widget->SetValue(GetValue());
}

void ElementFormControlTextArea::OnPropertyChange(const PropertyNameList& changed_properties)
{
    ElementFormControl::OnPropertyChange(changed_properties);
    // The widget sets properties while it is being constructed.
    if (widget)
        widget->OnPropertyChange(changed_properties);
}

} // namespace Folio::Controls
