#pragma once

#include "document/elements/Element.h"
#include "document/elements/Factory.h"

namespace Folio::Controls {

/// A new element without attributes and not yet in the tree. Empty when the instancer fails or makes another class,
/// which a script's instancer may do.
template <typename T = Core::Element>
Core::SharedReference<T> CreateElement(Core::Element* parent, const char* instancer, const char* tag)
{
    const auto element = Core::Adopt(Core::Factory::InstanceElement(parent, instancer, tag, Core::Dictionary()));
    return Core::Share(dynamic_cast<T*>(element.Get()));
}

/// The nearest ancestor of this class, or null.
template <typename T>
T* FindAncestor(const Core::Element& element)
{
    for (Core::Element* ancestor = element.GetParentNode(); ancestor; ancestor = ancestor->GetParentNode()) {
        if (auto* found = dynamic_cast<T*>(ancestor))
            return found;
    }
    return nullptr;
}

/// Removes the children outside the document too.
inline void RemoveAllChildren(Core::Element& element)
{
    for (int i = element.GetNumChildren(true) - 1; i >= 0; --i)
        element.RemoveChild(element.GetChild(i));
}

/// Dispatches an event with one parameter, not interruptible.
template <typename T>
void Announce(Core::Element& element, const char* event, const char* parameter, const T& value)
{
    Core::Dictionary parameters;
    parameters.Set(parameter, value);
    element.DispatchEvent(event, parameters);
}

} // namespace Folio::Controls
