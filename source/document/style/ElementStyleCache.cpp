#include "document/style/ElementStyleCache.h"

#include "document/style/ElementStyle.h"
#include "document/style/StyleNames.h"

#include <algorithm>
#include <cstdint>

namespace Folio::Core {

void ElementStyleCache::ClearInherited()
{
    std::fill(keywords.begin() + FIRST_INHERITED, keywords.end(), UNKNOWN);
}

int ElementStyleCache::Find(Entry entry, const ElementStyle& style)
{
    static const StyleName* const NAMES[] = {
        &Core::OVERFLOW_X, &Core::OVERFLOW_Y,  &Core::POSITION,   &Core::FLOAT,     &Core::CLEAR,
        &Core::DISPLAY,    &Core::WHITE_SPACE, &Core::TEXT_ALIGN, &Core::DIRECTION, &Core::TEXT_TRANSFORM};
    const int value = style.GetProperty(*NAMES[entry])->Get<int>();
    // A script may have set something that is no keyword; such a value is looked up each time.
    keywords[entry] = value >= 0 && value <= INT8_MAX ? static_cast<signed char>(value) : UNKNOWN;
    return value;
}

} // namespace Folio::Core
