/*
 * Compares property values and turns them back into text, which the definition that parsed a value
 * writes if there is one.
 */
#include "document/style/Property.h"

#include "document/style/PropertyDefinition.h"
#include "document/transforms/Transform.h"

namespace Folio::Core {

bool Property::HasSameValue(const Property& other) const
{
    const auto is_same = [&](auto type) {
        using T = decltype(type);
        return Get<T>() == other.Get<T>();
    };
    // Units are not converted, so 0px and 0em count as different.
    if (unit != other.unit)
        return false;
    switch (unit) {
    case KEYWORD:
        return is_same(int());
    case UNKNOWN:
    case STRING:
        return is_same(String());
    case COLOUR:
        return is_same(Colourb());
    case TRANSFORM:
        // Transforms are the same only as one shared object; equal ones parsed separately differ.
        return Get<SharedConstReference<Transform>>().Get() == other.Get<SharedConstReference<Transform>>().Get();
    default:
        return is_same(float());
    }
}

String Property::ToString() const
{
    if (!definition)
        return value.Get<String>();

    String text;
    definition->GetValue(text, *this);
    return text;
}

} // namespace Folio::Core
