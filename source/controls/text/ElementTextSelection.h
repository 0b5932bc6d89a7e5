#pragma once

#include "document/elements/Element.h"

namespace Folio::Controls {

class WidgetTextInput;

/// The "selection" child of a text field. It is never seen; its "color" and "background-color" are those of the
/// selected text.
class ElementTextSelection : public Core::Element {
public:
    explicit ElementTextSelection(const Core::String& tag) : Element(tag) {}

    void SetWidget(WidgetTextInput* new_widget) { widget = new_widget; }

protected:
    void OnPropertyChange(const Core::PropertyNameList& changed_properties) override;

private:
    WidgetTextInput* widget = nullptr;
};

} // namespace Folio::Controls
