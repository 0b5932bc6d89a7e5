#pragma once

#include "document/style/PropertyParser.h"

namespace Folio::Core {

/// Reads a number with one of the units it was made for. Text between the number and the unit is
/// ignored, and so is a unit that the parser doesn't know: "10px" is a bare 10 where only "%" counts.
class PropertyParserNumber : public PropertyParser {
public:
    explicit PropertyParserNumber(int units);

    bool ParseValue(Property& property, const String& value, const ParameterMap& parameters) const override;
    void Release() override;

    /// Whether nothing but a number and any unit stands there. The rest of other texts is lost, mostly for want of a
    /// ";".
    static bool IsWholeNumber(const String& value);
    /// The text that stands behind a number of this unit; empty when there is none.
    static const char* GetSuffix(Property::Unit unit);

private:
    int units;
};

} // namespace Folio::Core
