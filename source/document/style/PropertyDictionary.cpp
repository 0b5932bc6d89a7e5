#include "document/style/PropertyDictionary.h"

namespace Folio::Core {

void PropertyDictionary::SetProperty(const String& name, const Property& property)
{
    properties[name] = property;
    names.insert(name);
}

void PropertyDictionary::SetProperty(const String& name, const Property& property, int specificity)
{
    const auto [place, is_new] = properties.try_emplace(name);
    if (!is_new && place->second.specificity > specificity)
        return;

    place->second = property;
    place->second.specificity = specificity;
    names.insert(name);
}

PropertyMap::node_type PropertyDictionary::RemoveProperty(const String& name)
{
    names.erase(name);
    return properties.extract(name);
}

const Property* PropertyDictionary::GetProperty(const String& name) const
{
    return GetProperty(PropertyNames::Find(name));
}

const Property& PropertyDictionary::At(int name_number) const
{
    return properties.at(PropertyNames::Name(name_number));
}

void PropertyDictionary::Import(const PropertyDictionary& other, int specificity)
{
    for (const auto& [name, property] : other.properties)
        SetProperty(name, property, specificity > 0 ? specificity : property.specificity);
}

void PropertyDictionary::Merge(const PropertyDictionary& other, int specificity_offset)
{
    for (const auto& [name, property] : other.properties)
        SetProperty(name, property, property.specificity + specificity_offset);
}

} // namespace Folio::Core
