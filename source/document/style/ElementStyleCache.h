#pragma once

#include <array>

namespace Folio::Core {

class ElementStyle;
class Property;

/// Remembers the values of an element's style that layout reads again and again. Filled on demand;
/// the style clears it when a property changes.
class ElementStyleCache {
public:
    explicit ElementStyleCache(const ElementStyle* style);

    /// Forgets what an element has by itself, or what it may have from its ancestors.
    void Clear();
    void ClearInherited();

    // Null arguments are passed over. Mind the order of the edges.
    void GetBorderWidthProperties(const Property** top, const Property** bottom, const Property** left,
                                  const Property** right);
    void GetMarginProperties(const Property** top, const Property** bottom, const Property** left,
                             const Property** right);
    void GetPaddingProperties(const Property** top, const Property** bottom, const Property** left,
                              const Property** right);
    void GetDimensionProperties(const Property** width, const Property** height);
    /// What the element itself declares; null where it declares nothing.
    void GetLocalDimensionProperties(const Property** width, const Property** height);
    void GetOverflow(int* overflow_x, int* overflow_y);
    int GetPosition();
    int GetFloat();
    int GetDisplay();
    int GetWhitespace();

    const Property* GetLineHeightProperty();
    int GetTextAlign();
    int GetDirection();
    int GetTextTransform();
    const Property* GetVerticalAlignProperty();

private:
    enum PropertyEntry {
        BORDER_TOP,
        BORDER_BOTTOM,
        BORDER_LEFT,
        BORDER_RIGHT,
        MARGIN_TOP,
        MARGIN_BOTTOM,
        MARGIN_LEFT,
        MARGIN_RIGHT,
        PADDING_TOP,
        PADDING_BOTTOM,
        PADDING_LEFT,
        PADDING_RIGHT,
        WIDTH,
        HEIGHT,
        LINE_HEIGHT,
        VERTICAL_ALIGN,
        PROPERTY_ENTRIES,
        FIRST_INHERITED_PROPERTY = LINE_HEIGHT,
    };
    enum KeywordEntry {
        OVERFLOW_X,
        OVERFLOW_Y,
        POSITION,
        FLOAT,
        DISPLAY,
        WHITE_SPACE,
        TEXT_ALIGN,
        DIRECTION,
        TEXT_TRANSFORM,
        KEYWORD_ENTRIES,
        FIRST_INHERITED_KEYWORD = TEXT_ALIGN,
    };

    const Property* Get(PropertyEntry entry);
    int Get(KeywordEntry entry);
    void GetEdges(PropertyEntry first, const Property** top, const Property** bottom, const Property** left,
                  const Property** right);

    const ElementStyle* style;
    std::array<const Property*, PROPERTY_ENTRIES> properties{};
    std::array<int, KEYWORD_ENTRIES> keywords;
    const Property* local_width = nullptr;
    const Property* local_height = nullptr;
    bool local_width_valid = false;
    bool local_height_valid = false;
};

} // namespace Folio::Core
