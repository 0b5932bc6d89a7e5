/*
 * Applies one event or pseudo-class change per call through stored pointers, so a functor must not
 * outlive the caller's arguments.
 */
#include "document/elements/EventFunctors.h"

#include "document/elements/Element.h"

namespace Folio::Core {

void FolioEventFunctor::operator()(const ElementReference& element) const
{
    element->DispatchEvent(*event, *parameters, interruptible);
}

void PseudoClassFunctor::operator()(const ElementReference& element) const
{
    element->SetPseudoClass(*pseudo_class, set);
}

} // namespace Folio::Core
