#pragma once

#include "document/style/PropertyParser.h"
#include "document/values/Colour.h"

#include <map>

namespace Folio::Core {

/// Reads a colour: "#rgb", "#rgba", "#rrggbb", "#rrggbbaa", "rgb(...)", "rgba(...)" or a name.
/// Alpha runs from 0 to 255 in every form, and names are lower-case.
class PropertyParserColour : public PropertyParser {
public:
    PropertyParserColour();

    bool ParseValue(Property& property, const String& value, const ParameterMap& parameters) const override;
    void Release() override;

private:
    std::map<String, Colourb> names;
};

} // namespace Folio::Core
