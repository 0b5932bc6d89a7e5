#include "document/elements/ElementReference.h"

#include "document/elements/Element.h"
#include "document/values/DeferredRelease.h"

#include <utility>

namespace Folio::Core {

namespace {

// The engine's last reference to an element with which one of its calls may still be working waits for the end of that
// call. It doesn't help that a script holds the element too: the script may let go at any time.
void Release(Element* element)
{
    if (DeferredRelease::IsScopeOpen() && element->ReferenceCountable::GetReferenceCount() == 1)
        DeferredRelease::Add(Adopt(element));
    else
        element->RemoveReference();
}

} // namespace

ElementReference::ElementReference(Element* element) : element(element)
{
    if (element)
        element->AddReference();
}

ElementReference::ElementReference(const ElementReference& other) : ElementReference(other.element) {}

ElementReference::~ElementReference() noexcept(false)
{
    if (element)
        Release(element);
}

// The new element gains its reference before the old one loses its own: they may be the same.
ElementReference& ElementReference::operator=(Element* other)
{
    if (other)
        other->AddReference();
    if (Element* former = std::exchange(element, other))
        Release(former);
    return *this;
}

} // namespace Folio::Core
