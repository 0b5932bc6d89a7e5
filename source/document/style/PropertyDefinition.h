#pragma once

#include "document/style/PropertyParser.h"

#include <vector>

namespace Folio::Core {

/// What the engine knows about one style property: its default, whether children inherit it, whether
/// a change costs a layout, and the parsers that may read its values, tried in order.
class PropertyDefinition {
public:
    PropertyDefinition(const String& default_value, bool inherited, bool forces_layout);
    virtual ~PropertyDefinition() = default;

    /// Adds the registered parser of that name, for "keyword" with its comma-separated list. The
    /// first parser that can read the default value does so. Returns the definition, for chaining.
    PropertyDefinition& AddParser(const String& parser_name, const String& parameters = String());

    bool ParseValue(Property& property, const String& value) const;
    /// Writes the property's value as text; false for a keyword, whose text stands for itself.
    bool GetValue(String& value, const Property& property) const;

    bool IsInherited() const { return inherited; }
    bool IsLayoutForced() const { return forces_layout; }
    const Property* GetDefaultValue() const { return &default_value; }

private:
    struct ParserState {
        const PropertyParser* parser;
        PropertyParser::ParameterMap parameters;
    };

    Property default_value;
    bool inherited;
    bool forces_layout;
    std::vector<ParserState> parsers;
};

} // namespace Folio::Core
