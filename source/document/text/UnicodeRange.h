#pragma once

#include "document/values/String.h"

#include <vector>

namespace Folio::Core {

class UnicodeRange;
using UnicodeRangeList = std::vector<UnicodeRange>;

/// Characters from one code point to another, both included. A list of them is the character set of a font.
class UnicodeRange {
public:
    UnicodeRange() = default;
    UnicodeRange(int min_codepoint, int max_codepoint);

    /// Reads "U+0041", "U+0020-007E" or "U+4??".
    bool Initialise(const String& item);
    /// Reads a list like "U+0020-007E, U+00E9" and joins neighbours; false when an item is none, or when there is
    /// no item.
    static bool BuildList(UnicodeRangeList& list, const String& charset);

    bool IsContained(const UnicodeRange& other) const;
    /// In one single range of the list.
    bool IsContained(const UnicodeRangeList& list) const;
    /// Whether this range touches the other. Not so when it holds the other with room on both sides.
    bool IsContiguous(const UnicodeRange& other) const;
    UnicodeRange Join(const UnicodeRange& other) const;

    unsigned int min_codepoint = 0xFFFFFFFF;
    unsigned int max_codepoint = 0xFFFFFFFF;
};

} // namespace Folio::Core
