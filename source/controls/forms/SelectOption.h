#pragma once

#include "document/elements/Element.h"

namespace Folio::Controls {

/// One entry of a drop-down box.
class SelectOption {
public:
    SelectOption(Core::SharedReference<Core::Element> element, const Core::String& value, bool selectable)
        : element(std::move(element)), value(value), selectable(selectable)
    {
    }

    Core::Element* GetElement() const { return element.Get(); }
    const Core::String& GetValue() const { return value; }
    /// By a click; keys and scripts can select any option.
    bool IsSelectable() const { return selectable; }

private:
    Core::SharedReference<Core::Element> element;
    Core::String value;
    bool selectable;
};

} // namespace Folio::Controls
