/*
 * Keeps a value beside the bar: each change is snapped or stepped, clamped, stored and answered as
 * a bar position.
 */
#include "controls/forms/WidgetSliderInput.h"

#include <algorithm>
#include <cmath>

namespace Folio::Controls {

void WidgetSliderInput::SetValue(float new_value)
{
    SetBarPosition(StoreValue(Snap(new_value, minimum)));
}

void WidgetSliderInput::SetStep(float new_step)
{
    if (new_step != 0)
        step = new_step;
}

float WidgetSliderInput::OnBarChange(float position)
{
    return StoreValue(Snap(minimum + (maximum - minimum) * position, value));
}

float WidgetSliderInput::Snap(float target, float origin) const
{
    // Origin 5, step 10 and target 22 give 5 + round(1.7) * 10 = 25.
    return origin + std::round((target - origin) / step) * step;
}

float WidgetSliderInput::StoreValue(float new_value)
{
    const auto [lowest, highest] = std::minmax(minimum, maximum);
    value = std::isnan(new_value) ? minimum : std::clamp(new_value, lowest, highest);
    // Equal bounds give 0 / 0, which is not finite, so the bar goes to 0.
    const float position = (value - minimum) / (maximum - minimum);
    return std::isfinite(position) ? position : 0;
}

} // namespace Folio::Controls
