#include "document/style/PropertyParserString.h"

namespace Folio::Core {

bool PropertyParserString::ParseValue(Property& property, const String& value, const ParameterMap&) const
{
    property.value.Set(value);
    property.unit = Property::STRING;
    return true;
}

void PropertyParserString::Release()
{
    delete this;
}

} // namespace Folio::Core
