#pragma once

#include "document/values/Variant.h"

namespace Folio::Core {

class PropertyDefinition;

/// One parsed style value: what it is, where it came from and how strongly it applies.
class Property {
public:
    /// One bit each, so that parsers and resolvers can name sets of units.
    enum Unit {
        UNKNOWN = 1 << 0, ///< Text that no parser has read.
        KEYWORD = 1 << 1, ///< Position in the keyword list of the property.
        STRING = 1 << 2,
        NUMBER = 1 << 3,
        PX = 1 << 4,
        DEG = 1 << 5,
        RAD = 1 << 6,
        COLOUR = 1 << 7,
        EM = 1 << 8,
        REM = 1 << 9, ///< Measured in the font size of the owner document.
        PERCENT = 1 << 10,
        INCH = 1 << 11,
        CM = 1 << 12,
        MM = 1 << 13,
        PT = 1 << 14,
        PC = 1 << 15,
        TRANSFORM = 1 << 16,

        ABSOLUTE_UNIT = NUMBER | PX | DEG | RAD | COLOUR,
        RELATIVE_UNIT = EM | REM | PERCENT,
        PPI_UNIT = INCH | CM | MM | PT | PC,
    };

    Property() = default;
    template <typename T>
    Property(const T& value, Unit unit, int specificity = -1) : value(value), unit(unit), specificity(specificity)
    {
    }

    template <typename T>
    T Get() const
    {
        return value.Get<T>();
    }

    bool HasSameValue(const Property& other) const;

    /// The value as a style sheet would write it.
    String ToString() const;

    Variant value;
    Unit unit = UNKNOWN;
    int specificity = -1;

    /// What parsed the value, if anything did: the definition, and which of its parsers.
    const PropertyDefinition* definition = nullptr;
    int parser_index = -1;

    String source;
    int source_line_number = 0;
};

} // namespace Folio::Core
