#include "document/render/DecoratorInstancer.h"

#include "document/render/Decorator.h"

namespace Folio::Core {

DecoratorInstancer::DecoratorInstancer() = default;

void DecoratorInstancer::ReleaseDecorator(Decorator* decorator)
{
    delete decorator;
}

void DecoratorInstancer::Release()
{
    delete this;
}

void DecoratorInstancer::OnReferenceDeactivate()
{
    Release();
}

PropertyDefinition& DecoratorInstancer::RegisterProperty(const String& property_name, const String& default_value)
{
    return properties.RegisterProperty(property_name, default_value, false, false);
}

bool DecoratorInstancer::RegisterShorthand(const String& shorthand_name, const String& property_names,
                                           PropertySpecification::ShorthandType type)
{
    return properties.RegisterShorthand(shorthand_name, property_names, type);
}

} // namespace Folio::Core
