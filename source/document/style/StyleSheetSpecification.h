#pragma once

#include "document/style/PropertyNameList.h"
#include "document/style/PropertySpecification.h"

namespace Folio::Core {

/// The style vocabulary of the engine: every property of RCSS with its default, and the parsers that
/// read values. One for the process, from `Initialise` to `Shutdown`.
///
/// Keyword values are positions in the lists that stand in the table of the .cpp file; all code that
/// reads computed style compares with them.
class StyleSheetSpecification {
public:
    static bool Initialise();
    static void Shutdown();

    /// The registry owns the parser from now on. An earlier one of that name is released.
    static bool RegisterParser(const String& parser_name, PropertyParser* parser);
    static PropertyParser* GetParser(const String& parser_name);

    /// Elements are not told when a default in "em" or "rem" changes its size, so use none.
    static PropertyDefinition& RegisterProperty(const String& property_name, const String& default_value,
                                                bool inherited, bool forces_layout);
    static const PropertyDefinition* GetProperty(const String& property_name);
    static const PropertyDefinition* GetProperty(int name_number)
    {
        return instance->properties.GetProperty(name_number);
    }
    static const PropertyNameList& GetRegisteredProperties();
    static const PropertyNameList& GetRegisteredInheritedProperties();
    static const PropertyNameList& GetLayoutForcingProperties();

    static bool RegisterShorthand(const String& shorthand_name, const String& property_names,
                                  PropertySpecification::ShorthandType type = PropertySpecification::AUTO_DETECT);
    static const PropertyShorthandDefinition* GetShorthand(const String& shorthand_name);

    static bool ParsePropertyDeclaration(PropertyDictionary& dictionary, const String& property_name,
                                         const String& property_value, const String& source_file = String(),
                                         int source_line_number = 0);

private:
    StyleSheetSpecification();
    ~StyleSheetSpecification();

    static void RegisterDefaultParsers();
    static void RegisterDefaultProperties();

    static StyleSheetSpecification* instance;

    std::map<String, PropertyParser*> parsers;
    PropertySpecification properties;
};

} // namespace Folio::Core
