#include "document/style/ElementStyleCache.h"

#include "document/style/ElementStyle.h"
#include "document/style/StyleNames.h"

#include <algorithm>

namespace Folio::Core {
namespace {

constexpr int UNKNOWN_KEYWORD = -1;

template <size_t SIZE>
std::array<int, SIZE> Number(const String* const (&names)[SIZE])
{
    std::array<int, SIZE> numbers;
    std::transform(std::begin(names), std::end(names), numbers.begin(),
                   [](const String* name) { return PropertyNames::Number(*name); });
    return numbers;
}

} // namespace

ElementStyleCache::ElementStyleCache(const ElementStyle* style) : style(style)
{
    keywords.fill(UNKNOWN_KEYWORD);
}

void ElementStyleCache::Clear()
{
    std::fill(properties.begin(), properties.begin() + FIRST_INHERITED_PROPERTY, nullptr);
    std::fill(keywords.begin(), keywords.begin() + FIRST_INHERITED_KEYWORD, UNKNOWN_KEYWORD);
    local_width_valid = false;
    local_height_valid = false;
}

void ElementStyleCache::ClearInherited()
{
    std::fill(properties.begin() + FIRST_INHERITED_PROPERTY, properties.end(), nullptr);
    std::fill(keywords.begin() + FIRST_INHERITED_KEYWORD, keywords.end(), UNKNOWN_KEYWORD);
}

const Property* ElementStyleCache::Get(PropertyEntry entry)
{
    static const auto numbers = Number<PROPERTY_ENTRIES>({
        &Core::BORDER_TOP_WIDTH,
        &Core::BORDER_BOTTOM_WIDTH,
        &Core::BORDER_LEFT_WIDTH,
        &Core::BORDER_RIGHT_WIDTH,
        &Core::MARGIN_TOP,
        &Core::MARGIN_BOTTOM,
        &Core::MARGIN_LEFT,
        &Core::MARGIN_RIGHT,
        &Core::PADDING_TOP,
        &Core::PADDING_BOTTOM,
        &Core::PADDING_LEFT,
        &Core::PADDING_RIGHT,
        &Core::WIDTH,
        &Core::HEIGHT,
        &Core::LINE_HEIGHT,
        &Core::VERTICAL_ALIGN,
    });
    if (!properties[entry])
        properties[entry] = style->GetProperty(numbers[entry]);
    return properties[entry];
}

int ElementStyleCache::Get(KeywordEntry entry)
{
    static const auto numbers = Number<KEYWORD_ENTRIES>({
        &Core::OVERFLOW_X,
        &Core::OVERFLOW_Y,
        &Core::POSITION,
        &Core::FLOAT,
        &Core::DISPLAY,
        &Core::WHITE_SPACE,
        &Core::TEXT_ALIGN,
        &Core::DIRECTION,
        &Core::TEXT_TRANSFORM,
    });
    if (keywords[entry] < 0)
        keywords[entry] = style->GetProperty(numbers[entry])->Get<int>();
    return keywords[entry];
}

void ElementStyleCache::GetEdges(PropertyEntry first, const Property** top, const Property** bottom,
                                 const Property** left, const Property** right)
{
    int entry = first;
    for (const Property** edge : {top, bottom, left, right}) {
        if (edge)
            *edge = Get(static_cast<PropertyEntry>(entry));
        ++entry;
    }
}

void ElementStyleCache::GetBorderWidthProperties(const Property** top, const Property** bottom, const Property** left,
                                                 const Property** right)
{
    GetEdges(BORDER_TOP, top, bottom, left, right);
}

void ElementStyleCache::GetMarginProperties(const Property** top, const Property** bottom, const Property** left,
                                            const Property** right)
{
    GetEdges(MARGIN_TOP, top, bottom, left, right);
}

void ElementStyleCache::GetPaddingProperties(const Property** top, const Property** bottom, const Property** left,
                                             const Property** right)
{
    GetEdges(PADDING_TOP, top, bottom, left, right);
}

void ElementStyleCache::GetDimensionProperties(const Property** width, const Property** height)
{
    if (width)
        *width = Get(WIDTH);
    if (height)
        *height = Get(HEIGHT);
}

void ElementStyleCache::GetLocalDimensionProperties(const Property** width, const Property** height)
{
    const auto get = [this](const Property** result, const Property*& entry, bool& valid, const String& name) {
        if (!result)
            return;
        if (!valid)
            entry = style->GetLocalProperty(name);
        valid = true;
        *result = entry;
    };
    get(width, local_width, local_width_valid, Core::WIDTH);
    get(height, local_height, local_height_valid, Core::HEIGHT);
}

void ElementStyleCache::GetOverflow(int* overflow_x, int* overflow_y)
{
    if (overflow_x)
        *overflow_x = Get(OVERFLOW_X);
    if (overflow_y)
        *overflow_y = Get(OVERFLOW_Y);
}

int ElementStyleCache::GetPosition()
{
    return Get(POSITION);
}
int ElementStyleCache::GetFloat()
{
    return Get(FLOAT);
}
int ElementStyleCache::GetDisplay()
{
    return Get(DISPLAY);
}
int ElementStyleCache::GetWhitespace()
{
    return Get(WHITE_SPACE);
}
const Property* ElementStyleCache::GetLineHeightProperty()
{
    return Get(LINE_HEIGHT);
}
int ElementStyleCache::GetTextAlign()
{
    return Get(TEXT_ALIGN);
}
int ElementStyleCache::GetDirection()
{
    return Get(DIRECTION);
}
int ElementStyleCache::GetTextTransform()
{
    return Get(TEXT_TRANSFORM);
}
const Property* ElementStyleCache::GetVerticalAlignProperty()
{
    return Get(VERTICAL_ALIGN);
}

} // namespace Folio::Core
