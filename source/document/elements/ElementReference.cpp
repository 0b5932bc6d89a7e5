#include "document/elements/ElementReference.h"

#include "document/elements/Element.h"

#include <utility>

namespace Folio::Core {

ElementReference::ElementReference(Element* element) : element(element)
{
    if (element)
        element->AddReference();
}

ElementReference::ElementReference(const ElementReference& other) : ElementReference(other.element) {}

ElementReference::~ElementReference() noexcept(false)
{
    if (element)
        element->RemoveReference();
}

// The new element gains its reference before the old one loses its own: they may be the same.
ElementReference& ElementReference::operator=(Element* other)
{
    if (other)
        other->AddReference();
    if (Element* former = std::exchange(element, other))
        former->RemoveReference();
    return *this;
}

} // namespace Folio::Core
