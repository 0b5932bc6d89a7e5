#pragma once

#include "document/elements/ElementReference.h"
#include "document/elements/EventListener.h"
#include "document/elements/PartVisitor.h"
#include "document/values/Vector2.h"

#include <array>

namespace Folio::Core {

class Box;
class Element;

/// A track with a bar on it and an arrow at each end, built into a parent element.
///
/// The widget knows the bar's position as a fraction of the way; what a step or a click on
/// the track is worth is up to the classes derived from it. It does nothing while a script has moved one of its parts
/// to another parent.
class WidgetSlider : public EventListener {
public:
    enum Orientation { UNKNOWN = 0, VERTICAL = 1, HORIZONTAL = 2 };

    explicit WidgetSlider(Element* parent);
    WidgetSlider(const WidgetSlider&) = delete;
    WidgetSlider& operator=(const WidgetSlider&) = delete;
    ~WidgetSlider() noexcept override;

    /// Makes the four parts. Once, and with a real orientation.
    bool Initialise(Orientation orientation);
    /// Repeats the steps of an arrow that is held down.
    void Update();

    /// Moves the bar (0 to 1) and tells the parent's listeners.
    void SetBarPosition(float new_position);
    float GetBarPosition() const { return bar_position; }
    Orientation GetOrientation() const { return orientation; }
    Element* GetParent() const { return parent; }
    /// The size that the slider would like to have.
    void GetDimensions(Vector2f& dimensions) const;

    void VisitParts(const PartVisitor& visit) const;
    void ProcessEvent(Event& event) override;
    bool IsEnginePart() const override { return true; }

protected:
    /// Bar length is a fraction of the track, or negative to leave it to the style.
    void FormatElements(const Vector2f& containing_block, bool resize_element, float slider_length,
                        float bar_length = -1);
    void FormatBar(float bar_length = -1);

    /// Takes effect when the parts are formatted next.
    void SetOrientation(Orientation new_orientation) { orientation = new_orientation; }
    Element* GetBar() const { return *bar; }
    std::array<Element*, 4> GetParts() const { return {*track, *bar, *arrows[DECREMENT], *arrows[INCREMENT]}; }
    /// Index of the coordinate along which the bar moves.
    int GetAxis() const { return orientation == VERTICAL ? 1 : 0; }
    /// Margins, borders and paddings at both ends of the axis.
    float GetEdges(const Box& box) const;

    /// The event that announces a new bar position.
    virtual const char* GetChangeEvent() const { return "scrollchange"; }

    /// Each answers the new bar position.
    virtual float OnBarChange(float bar_position) = 0;
    virtual float OnLineIncrement() = 0;
    virtual float OnLineDecrement() = 0;
    virtual float OnPageIncrement(float click_position) = 0;
    virtual float OnPageDecrement(float click_position) = 0;

private:
    enum Arrow { DECREMENT, INCREMENT, NUM_ARROWS };

    bool IsComplete() const;
    float GetPointer(Event& event) const;

    void PositionBar();
    void StepArrow(Arrow arrow);
    void DragBar(Event& event);
    void ClickTrack(Event& event);

    Element* parent;
    Orientation orientation = UNKNOWN;
    ElementReference track;
    ElementReference bar;
    ElementReference arrows[NUM_ARROWS];
    float bar_position = 0;
    int bar_drag_anchor = 0;
    float arrow_timers[NUM_ARROWS] = {-1, -1};
    float last_update_time = 0;
};

} // namespace Folio::Core
