#pragma once

#include "controls/forms/ElementFormControl.h"
#include "controls/forms/WidgetDropDown.h"

namespace Folio::Controls {

/// A control whose value is chosen in a drop-down box.
///
/// Each child element becomes an option at the next update, with its attributes "value", "selected" and
/// "unselectable". Operations on the options run that update first.
class ElementFormControlSelect : public ElementFormControl {
public:
    explicit ElementFormControlSelect(const Core::String& tag) : ElementFormControl(tag), widget(this) {}

    Core::String GetValue() const override { return widget.GetValue(); }
    void SetValue(const Core::String& value) override { GetUpdatedWidget().SetValue(value); }
    /// -1 for none.
    int GetSelection() const { return widget.GetSelection(); }
    void SetSelection(int index) { GetUpdatedWidget().SetSelection(index); }

    /// Null outside the options.
    const SelectOption* GetOption(int index) { return GetUpdatedWidget().GetOption(index); }
    int GetNumOptions() { return GetUpdatedWidget().GetNumOptions(); }
    /// Appends when `before` is outside the options. Answers the new option's index.
    int Add(const Core::String& rml, const Core::String& value, int before = -1, bool selectable = true);
    void Remove(int index) { GetUpdatedWidget().RemoveOption(index); }
    void RemoveAll() { GetUpdatedWidget().ClearOptions(); }

    bool GetIntrinsicDimensions(Core::Vector2f& dimensions) override;

protected:
    void OnUpdate() override;
    void VisitParts(const Core::PartVisitor& visit) const override
    {
        Element::VisitParts(visit);
        widget.VisitParts(visit);
    }
    void OnRender() override { widget.OnRender(); }
    void OnLayout() override { widget.OnLayout(); }
    void OnAttributeChange(const Core::AttributeNameList& changed_attributes) override;

    WidgetDropDown widget;

private:
    WidgetDropDown& GetUpdatedWidget();
};

} // namespace Folio::Controls
