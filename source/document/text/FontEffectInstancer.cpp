#include "document/text/FontEffectInstancer.h"

#include "document/text/FontEffect.h"

namespace Folio::Core {

FontEffectInstancer::FontEffectInstancer() = default;

void FontEffectInstancer::ReleaseFontEffect(FontEffect* font_effect)
{
    delete font_effect;
}

void FontEffectInstancer::Release()
{
    delete this;
}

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
