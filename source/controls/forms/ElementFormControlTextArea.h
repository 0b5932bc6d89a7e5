/*
 * Declares a text control of several lines whose state lives in attributes. The getters read them
 * with defaults, the setters write them, and the attribute change that follows brings the widget
 * up to date.
 */
#pragma once

#include "controls/forms/ElementFormControl.h"
#include "document/elements/TextEntry.h"

#include <memory>

namespace Folio::Controls {

// An incomplete type is enough here, because the constructor and destructor, which need the whole
// class, are defined in the .cpp file.
class WidgetTextInput;

/// A text field of several lines. Its text is the attribute "value", its size "cols" by "rows".
class ElementFormControlTextArea : public ElementFormControl, public Core::TextEntry {
public:
    explicit ElementFormControlTextArea(const Core::String& tag);
    ~ElementFormControlTextArea() noexcept override;

    Core::String GetValue() const override { return GetAttribute<Core::String>("value", ""); }
    void SetValue(const Core::String& value) override { SetAttribute("value", value); }
    int GetCursorIndex() const override;
    bool HasSeveralLines() const override { return true; }

    int GetNumColumns() const { return GetAttribute<int>("cols", 20); }
    void SetNumColumns(int columns);
    int GetNumRows() const { return GetAttribute<int>("rows", 2); }
    void SetNumRows(int rows);
    /// Negative means no limit.
    int GetMaxLength() const { return GetAttribute<int>("maxlength", -1); }
    void SetMaxLength(int length) { SetAttribute("maxlength", length); }
    // A missing attribute wraps too.
    bool GetWordWrap() const { return GetAttribute<Core::String>("wrap", "") != "nowrap"; }
    void SetWordWrap(bool wrap);

    bool GetIntrinsicDimensions(Core::Vector2f& dimensions) override;
    using Element::GetInnerRML;
    // Appends to what content already holds. The text is an attribute, so it is taken from there
    // and not from child elements.
    void GetInnerRML(Core::String& content) const override { content += GetValue(); }

protected:
    void OnUpdate() override;
    void VisitParts(const Core::PartVisitor& visit) const override;
    void OnRender() override;
    void OnLayout() override;
    void OnAttributeChange(const Core::AttributeNameList& changed_attributes) override;
    void OnPropertyChange(const Core::PropertyNameList& changed_properties) override;

private:
    // Still null while the widget's own constructor runs, which already triggers OnPropertyChange.
    std::unique_ptr<WidgetTextInput> widget;
};

} // namespace Folio::Controls
