#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/widgets/MenuItemText.h"

namespace zu {

/// Chooses a whole number from 0 to 100: a knob on a track, with a minus and a plus button that step by 10.
///
/// The origin is the middle of the track, and the content size reaches from there to the right end. In right-to-left
/// languages the minimum is at the right.
class Slider : public pelio2d::Node {
public:
    /// The flags have no effect.
    static Slider* create(bool flag);
    using Node::init;
    virtual bool init(bool flag);
    virtual bool initPhone(bool flag);

    /// Stores the value of before, which a drag does not.
    void setValue(int value);
    int getPrevValue() const;
    /// Clamps the value. The listener hears of it even when nothing changes.
    void changeValueAndExecuteEvent(int value, bool byTouch);

    float getPercentage() const;
    void pointFromValue(int value, pelio2d::Vec2& point) const;
    /// These two don't clamp.
    int valueFromPoint(const pelio2d::Vec2& point) const;
    int valueFromPercent(float share) const;

    void onMinus(pelio2d::Object* sender);
    void onPlus(pelio2d::Object* sender);
    void setOnValueChangedListener(std::function<void(int)> listener) { valueListener = std::move(listener); }
    /// These two are called before the step.
    void setOnMinusListener(SenderCallback listener) { minusListener = std::move(listener); }
    void setOnPlusListener(SenderCallback listener) { plusListener = std::move(listener); }

    /// Without the picture these change nothing. The second one gives the track its size and not its look.
    void setSliderBtnImage(const std::string& file);
    void setSliderBgImage(const std::string& file);
    void setTouchPriority(int priority) { touchPriority = priority; }

    void onEnter() override;
    void onExit() override;
    virtual bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void onTouchMoved(pelio2d::Touch& touch, pelio2d::Event&) { follow(touch); }
    virtual void onTouchEnded(pelio2d::Touch& touch, pelio2d::Event&) { release(touch); }
    virtual void onTouchCancelled(pelio2d::Touch& touch, pelio2d::Event&) { release(touch); }

protected:
    bool isDragged() const { return active; }

    /// Part of the key of the previous value.
    std::string sliderName = "default";
    pelio2d::Ref<MenuItemText> minusButton;

private:
    struct Layout;
    static constexpr int minimum = 0, maximum = 100, step = 10;

    bool build(const Layout& layout);
    void follow(const pelio2d::Touch& touch);
    void release(const pelio2d::Touch& touch);

    int value = 0, touchPriority = 0;
    bool active = false;
    pelio2d::Size trackSize;
    std::function<void(int)> valueListener;
    SenderCallback minusListener, plusListener;
    /// The holder is larger than the knob, and is its touch area.
    pelio2d::Ref<pelio2d::Node> track, knobHolder;
    pelio2d::Ref<pelio2d::Sprite> knob;
    pelio2d::Ref<pelio2d::TouchListener> touchListener;
};

} // namespace zu
