#pragma once

#include "document/style/PropertyParser.h"

namespace Folio::Core {

/// Reads one word of the property's keyword list; the value is the word's position in it.
class PropertyParserKeyword : public PropertyParser {
public:
    bool ParseValue(Property& property, const String& value, const ParameterMap& parameters) const override;
    void Release() override;
};

} // namespace Folio::Core
