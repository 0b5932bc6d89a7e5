#pragma once

#include "document/values/String.h"

#include <utility>
#include <vector>

namespace Folio::Core {

class PropertyDefinition;

/// A name that stands for several properties.
struct PropertyShorthandDefinition {
    std::vector<std::pair<String, const PropertyDefinition*>> properties;
    int type; ///< PropertySpecification::ShorthandType
};

} // namespace Folio::Core
