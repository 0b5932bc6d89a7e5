#pragma once

#include "document/style/PropertySpecification.h"
#include "document/values/ReferenceCountable.h"

namespace Folio::Core {

class Decorator;

/// Makes the decorators of one kind, and says which properties they are declared with.
class DecoratorInstancer : public ReferenceCountable {
public:
    DecoratorInstancer();

    /// Null when the properties make no decorator.
    virtual Decorator* InstanceDecorator(const String& name, const PropertyDictionary& properties) = 0;
    /// Destroys the decorator, whose last reference is gone.
    virtual void ReleaseDecorator(Decorator* decorator);
    /// Called when the last reference is gone; destroys the instancer.
    virtual void Release();

    const PropertySpecification& GetPropertySpecification() const { return properties; }

protected:
    void OnReferenceDeactivate() override;

    PropertyDefinition& RegisterProperty(const String& property_name, const String& default_value);
    bool RegisterShorthand(const String& shorthand_name, const String& property_names,
                           PropertySpecification::ShorthandType type = PropertySpecification::AUTO_DETECT);

private:
    PropertySpecification properties;
};

} // namespace Folio::Core
