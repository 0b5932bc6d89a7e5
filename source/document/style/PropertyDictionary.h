#pragma once

#include "document/style/Property.h"
#include "document/style/PropertyNameList.h"

#include <map>

namespace Folio::Core {

using PropertyMap = std::map<String, Property>;

/// Properties by name. Where declarations compete, the higher specificity wins, and of equals the
/// later one.
class PropertyDictionary {
public:
    /// Stores the property in any case.
    void SetProperty(const String& name, const Property& property);
    /// Stores the property with this specificity, unless a more specific one is there.
    void SetProperty(const String& name, const Property& property, int specificity);
    /// Returns what was removed, if anything; pointers to it stay good as long as it is kept.
    PropertyMap::node_type RemoveProperty(const String& name);

    const Property* GetProperty(const String& name) const;
    const Property* GetProperty(int name_number) const
    {
        return names.Contains(name_number) ? &At(name_number) : nullptr;
    }
    int GetNumProperties() const { return static_cast<int>(properties.size()); }
    const PropertyMap& GetProperties() const { return properties; }
    const PropertyNameList& GetNames() const { return names; }

    /// Takes over the other's properties with the given specificity, or with their own if it is 0.
    void Import(const PropertyDictionary& other, int specificity = 0);
    /// Takes over the other's properties, each with its specificity raised by the offset.
    void Merge(const PropertyDictionary& other, int specificity_offset = 0);

private:
    const Property& At(int name_number) const;

    PropertyMap properties;
    // Most look-ups ask for what isn't here, so they begin with this.
    PropertyNameList names;
};

} // namespace Folio::Core
