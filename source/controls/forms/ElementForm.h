#pragma once

#include "document/elements/Element.h"

namespace Folio::Controls {

/// Announces the values of all controls below it in one "submit" event.
class ElementForm : public Core::Element {
public:
    explicit ElementForm(const Core::String& tag) : Element(tag) {}

    /// The event's parameters are the submit value under `name` ("submit" when empty), and the value of each named,
    /// enabled control. Values that share a name are joined with ", ".
    void Submit(const Core::String& name = "", const Core::String& submit_value = "");
};

} // namespace Folio::Controls
