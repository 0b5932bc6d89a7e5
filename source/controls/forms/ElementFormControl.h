#pragma once

#include "document/elements/Element.h"

namespace Folio::Controls {

/// Base of every control that a form submits. Name and disabled state are attributes.
class ElementFormControl : public Core::Element {
public:
    explicit ElementFormControl(const Core::String& tag);

    Core::String GetName() const { return GetAttribute<Core::String>("name", ""); }
    void SetName(const Core::String& name) { SetAttribute("name", name); }

    bool IsDisabled() const { return HasAttribute("disabled"); }
    /// A disabled control loses the focus.
    void SetDisabled(bool disable);

    virtual Core::String GetValue() const = 0;
    virtual void SetValue(const Core::String& value) = 0;
    virtual bool IsSubmitted() { return true; }

    /// The width of so many letters "m".
    float GetWidthOfColumns(int columns);
};

} // namespace Folio::Controls
