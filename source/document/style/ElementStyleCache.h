#pragma once

#include <array>

namespace Folio::Core {

class ElementStyle;

/// Remembers the keywords of an element's style that layout and drawing ask for again and again. Filled
/// on demand; the style clears it when a property changes. Every element of a page has one, so an entry
/// is a byte; all else is looked up as fast as it would be remembered.
class ElementStyleCache {
public:
    enum Entry {
        OVERFLOW_X,
        OVERFLOW_Y,
        POSITION,
        FLOAT,
        CLEAR,
        DISPLAY,
        WHITE_SPACE,
        TEXT_ALIGN,
        DIRECTION,
        TEXT_TRANSFORM,
        NUM_ENTRIES,
        FIRST_INHERITED = WHITE_SPACE,
    };

    ElementStyleCache() { keywords.fill(UNKNOWN); }

    int Get(Entry entry, const ElementStyle& style)
    {
        return keywords[entry] != UNKNOWN ? keywords[entry] : Find(entry, style);
    }

    /// Forgets everything, or only what an element may have from its ancestors.
    void Clear() { keywords.fill(UNKNOWN); }
    void ClearInherited();

private:
    static constexpr signed char UNKNOWN = -1;

    int Find(Entry entry, const ElementStyle& style);

    std::array<signed char, NUM_ENTRIES> keywords;
};

} // namespace Folio::Core
