#include "document/style/PropertyParserKeyword.h"

namespace Folio::Core {

bool PropertyParserKeyword::ParseValue(Property& property, const String& value, const ParameterMap& parameters) const
{
    const auto keyword = parameters.find(value);
    if (keyword == parameters.end())
        return false;

    property.value.Set(keyword->second);
    property.unit = Property::KEYWORD;
    return true;
}

void PropertyParserKeyword::Release()
{
    delete this;
}

} // namespace Folio::Core
