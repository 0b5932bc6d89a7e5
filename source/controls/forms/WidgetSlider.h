#pragma once

#include "document/layout/WidgetSlider.h"

namespace Folio::Controls {

class ElementFormControl;

/// The slider of a form control. Track, bar and arrows work as those of a scroll bar; it adds arrow keys, the focused
/// and disabled looks, and announces each bar position (0 to 1) as "change".
class WidgetSlider : public Core::WidgetSlider {
public:
    explicit WidgetSlider(ElementFormControl* control);
    ~WidgetSlider() noexcept override;

    /// Makes the parts of a horizontal slider; false when one of them can't be made.
    bool Initialise();
    /// Takes parts and listeners out of the control.
    void Dismantle();

    using Core::WidgetSlider::SetOrientation;
    void GetDimensions(Core::Vector2f& dimensions) const;
    /// Fits the parts into the control's content area; the bar has the size that its style gives it.
    void FormatElements();
    void UpdateDisabledLook();

    void ProcessEvent(Core::Event& event) override;

private:
    const char* GetChangeEvent() const override { return "change"; }
    void StopListening();
    void PressKey(int key);

    ElementFormControl* const control;
};

} // namespace Folio::Controls
