#pragma once

#include "document/render/Decorator.h"
#include "document/render/DecoratorInstancer.h"

namespace Folio::Core {

/// Draws nothing, and so takes away a decorator that a weaker rule declares under the same name.
class DecoratorNone : public Decorator {
public:
    uintptr_t GenerateElementData(Element*) override { return 0; }
    void ReleaseElementData(uintptr_t) override {}
    void RenderElement(Element*, uintptr_t) override {}
};

class DecoratorNoneInstancer : public DecoratorInstancer {
public:
    Decorator* InstanceDecorator(const String&, const PropertyDictionary&) override { return new DecoratorNone; }
};

} // namespace Folio::Core
