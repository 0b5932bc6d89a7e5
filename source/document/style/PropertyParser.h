#pragma once

#include "document/style/Property.h"
#include "document/values/StringUtilities.h"

#include <map>

namespace Folio::Core {

/// Reads the text of one style value into a property. One parser serves many properties; what is
/// special to one of them, its keyword list, comes with each call.
class PropertyParser {
public:
    /// Keywords with their positions in the list; capitals do not matter.
    using ParameterMap = std::map<String, int, StringUtilities::StringComparei>;

    virtual ~PropertyParser() = default;

    /// False when the text is not a value of this kind.
    virtual bool ParseValue(Property& property, const String& value, const ParameterMap& parameters) const = 0;

    /// Called by the registry when it gives the parser up; destroys it.
    virtual void Release() = 0;
};

} // namespace Folio::Core
