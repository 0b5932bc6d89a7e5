#include "document/style/Property.h"

#include "document/style/PropertyDefinition.h"

namespace Folio::Core {

String Property::ToString() const
{
    if (!definition)
        return value.Get<String>();

    String text;
    definition->GetValue(text, *this);
    return text;
}

} // namespace Folio::Core
