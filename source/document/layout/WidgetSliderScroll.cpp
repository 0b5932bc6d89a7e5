/*
 * Turns steps measured in content pixels into bar positions, and sizes the bar by the visible
 * share of the content.
 */
#include "document/layout/WidgetSliderScroll.h"

namespace Folio::Core {

void WidgetSliderScroll::FormatElements(const Vector2f& containing_block, float slider_length)
{
    const float visible_part = track_length <= 0 ? 1 : bar_length <= 0 ? 0 : bar_length / track_length;
    WidgetSlider::FormatElements(containing_block, true, slider_length, visible_part);
}

float WidgetSliderScroll::OnBarChange(float bar_position)
{
    return bar_position;
}

float WidgetSliderScroll::OnLineIncrement()
{
    return Scroll(line_height);
}

float WidgetSliderScroll::OnLineDecrement()
{
    return Scroll(-line_height);
}

float WidgetSliderScroll::OnPageIncrement(float)
{
    return Scroll(bar_length);
}

float WidgetSliderScroll::OnPageDecrement(float)
{
    return Scroll(-bar_length);
}

float WidgetSliderScroll::Scroll(float distance) const
{
    const float traversable = track_length - bar_length;
    // Track 1000, bar 200, position 0.5 and a step of 12 give (400 + 12) / 800 = 0.515. Content
    // that fits keeps its position, which also avoids a division by zero.
    return traversable <= 0 ? GetBarPosition() : (GetBarPosition() * traversable + distance) / traversable;
}

} // namespace Folio::Core
