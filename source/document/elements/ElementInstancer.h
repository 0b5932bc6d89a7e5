#pragma once

#include "document/elements/Element.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"

namespace Folio::Core {

/// Makes the elements of one or more tags, and takes them back when their last reference goes.
class ElementInstancer : public ReferenceCountable {
public:
    /// The new element carries one reference for the caller; null refuses the tag.
    virtual Element* InstanceElement(Element* parent, const String& tag, const Dictionary& attributes) = 0;
    virtual void ReleaseElement(Element* element) = 0;
    virtual void Release() = 0;

    void OnReferenceDeactivate() override { Release(); }
};

/// The instancer of every element class that needs nothing but its tag.
template <typename ElementClass>
class ElementInstancerGeneric : public ElementInstancer {
public:
    Element* InstanceElement(Element*, const String& tag, const Dictionary&) override { return new ElementClass(tag); }
    void ReleaseElement(Element* element) override { delete element; }
    void Release() override { delete this; }
};

} // namespace Folio::Core
