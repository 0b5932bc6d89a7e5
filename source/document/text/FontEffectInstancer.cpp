#include "document/text/FontEffectInstancer.h"

namespace Folio::Core {

FontEffectInstancer::FontEffectInstancer() = default;

void FontEffectInstancer::OnReferenceDeactivate()
{
    Release();
}

PropertyDefinition& FontEffectInstancer::RegisterProperty(const String& property_name, const String& default_value,
                                                          bool affects_generation)
{
    if (affects_generation)
        volatile_properties.insert(property_name.ToLower());
    return property_specification.RegisterProperty(property_name, default_value, false, false);
}

bool FontEffectInstancer::RegisterShorthand(const String& shorthand_name, const String& property_names,
                                            PropertySpecification::ShorthandType type)
{
    return property_specification.RegisterShorthand(shorthand_name, property_names, type);
}

} // namespace Folio::Core
