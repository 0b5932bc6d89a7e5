#pragma once

#include "document/layout/WidgetSlider.h"

namespace Folio::Core {

/// The slider of a scroll bar: its steps are measured in pixels of scrolled content.
class WidgetSliderScroll : public WidgetSlider {
public:
    explicit WidgetSliderScroll(Element* parent) : WidgetSlider(parent) {}

    /// Length of the whole content, and of what is visible of it.
    void SetTrackLength(float length) { track_length = length; }
    void SetBarLength(float length) { bar_length = length; }
    /// What an arrow scrolls in one step.
    void SetLineHeight(float height) { line_height = height; }

    void FormatElements(const Vector2f& containing_block, float slider_length);

protected:
    float OnBarChange(float bar_position) override;
    float OnLineIncrement() override;
    float OnLineDecrement() override;
    float OnPageIncrement(float click_position) override;
    float OnPageDecrement(float click_position) override;

private:
    /// The bar position after scrolling that far; may lie outside 0 to 1.
    float Scroll(float distance) const;

    float track_length = 0;
    float bar_length = 0;
    float line_height = 12;
};

} // namespace Folio::Core
