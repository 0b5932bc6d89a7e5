#pragma once

#include "document/style/PropertyParser.h"

namespace Folio::Core {

/// Takes any text as it is.
class PropertyParserString : public PropertyParser {
public:
    bool ParseValue(Property& property, const String& value, const ParameterMap& parameters) const override;
    void Release() override;
};

} // namespace Folio::Core
