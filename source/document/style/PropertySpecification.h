#pragma once

#include "document/style/PropertyDefinition.h"
#include "document/style/PropertyNameList.h"
#include "document/style/PropertyShorthandDefinition.h"

#include <map>
#include <memory>
#include <vector>

namespace Folio::Core {

class PropertyDictionary;

/// A vocabulary of properties and shorthands, which turns declarations into properties. The style of
/// elements has one, and so has every kind of decorator and font effect.
///
/// A declaration of a name that the vocabulary doesn't know is kept as its text, and is no error:
/// decorators, font effects and at-rules are declared that way and read later.
class PropertySpecification {
public:
    enum ShorthandType {
        IN_ORDER = 0,       ///< Each value goes to the next property that accepts it.
        REPLICATE_LAST = 1, ///< In order; the last value also fills the properties left over.
        BOX_SIDES = 2,      ///< One to four values for top, right, bottom and left.
        AUTO_DETECT = 3,    ///< BOX_SIDES if the names say so, else IN_ORDER.
    };

    PropertySpecification() = default;
    PropertySpecification(const PropertySpecification&) = delete;
    PropertySpecification& operator=(const PropertySpecification&) = delete;

    /// Registering a name again replaces its definition.
    PropertyDefinition& RegisterProperty(const String& name, const String& default_value, bool inherited,
                                         bool forces_layout);
    const PropertyDefinition* GetProperty(const String& name) const;
    const PropertyDefinition* GetProperty(int name_number) const
    {
        return name_number >= 0 && name_number < static_cast<int>(properties.size()) ? properties[name_number].get()
                                                                                     : nullptr;
    }
    const PropertyNameList& GetRegisteredProperties() const { return property_names; }
    const PropertyNameList& GetRegisteredInheritedProperties() const { return inherited_property_names; }
    /// Those whose change costs a layout.
    const PropertyNameList& GetLayoutForcingProperties() const { return layout_forcing_property_names; }

    bool RegisterShorthand(const String& name, const String& property_names, ShorthandType type = AUTO_DETECT);
    const PropertyShorthandDefinition* GetShorthand(const String& name) const;

    /// Parses one declaration into the dictionary. False when the value does not fit.
    bool ParsePropertyDeclaration(PropertyDictionary& dictionary, const String& name, const String& value,
                                  const String& source_file = String(), int source_line_number = 0) const;

    /// Fills in the defaults of all registered properties that the dictionary lacks.
    void SetPropertyDefaults(PropertyDictionary& dictionary) const;

private:
    // By number of the name.
    std::vector<std::unique_ptr<PropertyDefinition>> properties;
    std::map<String, PropertyShorthandDefinition> shorthands;
    PropertyNameList property_names;
    PropertyNameList inherited_property_names;
    PropertyNameList layout_forcing_property_names;
};

} // namespace Folio::Core
