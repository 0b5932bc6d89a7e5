#pragma once

#include "platform/engine/base/WeakRef.h"
#include "platform/engine/widgets/ScrollView.h"
#include "ui/widgets/MMenu.h"

namespace zu {

/// A second base for a node that shows how far a list has been scrolled.
class ScrollIndicator {
public:
    virtual void fadeInSliderCube() = 0;
    /// The height of the indicator's lower end above that of the view.
    virtual void repositionSlider(float y) = 0;

protected:
    ~ScrollIndicator() = default;
};

/// Scrolls a list of menu items: one finger drags it and lets it glide, two fingers zoom.
///
/// The menu must not swallow touches. An item that was pressed when the drag began is disabled after ten moves, until
/// the finger lifts, so that scrolling chooses nothing.
class ScrollView : public pelio2d::ScrollView {
public:
    /// Menu and layer are not held. When the layer's parent is a `ScrollIndicator`, it is told of the scrolling.
    static ScrollView* create(const pelio2d::Size& viewSize, MMenu* menu, pelio2d::Layer* layer,
                              pelio2d::Node* container = nullptr);
    static ScrollView* create(MMenu* menu);

    virtual bool TouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void TouchMoved(pelio2d::Touch& touch, pelio2d::Event& event);
    /// Also of a touch that is cancelled.
    virtual void TouchEnded(pelio2d::Touch& touch, pelio2d::Event& event);
    /// In world space.
    virtual pelio2d::Rect getViewRect() const;

    /// One step of the glide.
    void deaccelerateScrolling(float seconds);
    /// Brings the container back within its bounds.
    void relocateContainer(bool animated);
    void repositionOfSlider(bool = false);

    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event) override { return TouchBegan(touch, event); }
    void onTouchMoved(pelio2d::Touch& touch, pelio2d::Event& event) override { TouchMoved(touch, event); }
    void onTouchEnded(pelio2d::Touch& touch, pelio2d::Event& event) override { TouchEnded(touch, event); }
    void onTouchCancelled(pelio2d::Touch& touch, pelio2d::Event& event) override { TouchEnded(touch, event); }
    bool onWheel(const pelio2d::Touch& place, int lines) override;
    void onExit() override;

private:
    bool holds(const pelio2d::Touch& touch) const;
    void drag(const pelio2d::Vec2& point);
    /// The parts of the vector along which the view scrolls.
    pelio2d::Vec2 alongDirection(const pelio2d::Vec2& vector) const;
    float fingerDistance() const;
    pelio2d::MenuItem* pressedCell() const;
    ScrollIndicator* indicator() const;
    void showIndicator();

    pelio2d::WeakRef<MMenu> menu;
    pelio2d::WeakRef<pelio2d::Layer> layer;
    int moveCount = 0;
};

} // namespace zu
