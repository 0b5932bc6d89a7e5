#pragma once

#include "controls/forms/WidgetSlider.h"

namespace Folio::Controls {

/// A slider whose bar stands for a value between a minimum and a maximum, in steps. The minimum may be the greater one.
class WidgetSliderInput : public WidgetSlider {
public:
    using WidgetSlider::WidgetSlider;

    /// Snaps to the steps counted from the minimum.
    void SetValue(float new_value);
    float GetValue() const { return value; }

    // New bounds apply from the next change of the value.
    void SetMinValue(float new_minimum) { minimum = new_minimum; }
    void SetMaxValue(float new_maximum) { maximum = new_maximum; }
    /// 0 is ignored.
    void SetStep(float new_step);

private:
    float OnBarChange(float position) override;
    float OnLineIncrement() override { return StoreValue(value + step); }
    float OnLineDecrement() override { return StoreValue(value - step); }
    float OnPageIncrement(float click_position) override { return OnBarChange(click_position); }
    float OnPageDecrement(float click_position) override { return OnBarChange(click_position); }

    /// The value nearest to the target that is whole steps away from the origin.
    float Snap(float target, float origin) const;
    /// Clamps and stores the value; answers its bar position.
    float StoreValue(float new_value);

    float value = 0;
    float minimum = 0;
    float maximum = 100;
    float step = 1;
};

} // namespace Folio::Controls
