/*
 * A slider that maps a whole number to a place on its track and back. Buttons go through
 * `setValue`, which stores the old value first, while touches go straight to
 * `changeValueAndExecuteEvent`; that method clamps, moves the knob and tells the listener. `build`
 * makes the nodes from a layout for phone or tablet, and the touch listener exists only while the
 * slider is in a running scene.
 */
#include "screens/settings/Slider.h"

#include "core/DataStorage.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/package/Log.h"
#include "screens/settings/SettingsParts.h"
#include "ui/dialogs/DialogTools.h"
#include "ui/widgets/MMenu.h"
#include "ui/widgets/Mirroring.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

namespace {

const std::string previousValueKey = "prevValue_";

}

// `touchFactor` enlarges the touch area beyond the knob, and `gap` is the space between an end of
// the track and its button.
struct Slider::Layout {
    const char* knobImage;
    float knobSide, touchFactor;
    Size track;
    float glyphSize, gap;
};

Slider* Slider::create(bool flag)
{
    auto* slider = pooled(new Slider);
    return (isPhone() ? slider->initPhone(flag) : slider->init(flag)) ? slider : nullptr;
}

bool Slider::init(bool)
{
    return build({"images/settings/circle_track_volume_sound.png", 30, 2.5f, {364, 2.5f}, 35, 19});
}

bool Slider::initPhone(bool)
{
    return build({"images/settings/circle_track_volume_sound_phone.png", 70, 1.25f, {680, 5}, 70, 80});
}

bool Slider::build(const Layout& layout)
{
    track = place(*this, DialogTools::ColoredRect::create(layout.track, {0.6f, 0.6f, 0.6f, 1}), {});
    trackSize = track->getContentSize();
    knob = spriteOrStandIn(layout.knobImage, {layout.knobSide, layout.knobSide});
    knobHolder = placeAnchored(*this, Node::create(), {0.5f, 0.5f}, {});
    knobHolder->setContentSize(knob->getContentSize() * layout.touchFactor);
    place(*knobHolder, knob.get(), middleOf(*knobHolder));
    // Puts the knob at its starting place, which needs `trackSize` and `knobHolder` from above.
    changeValueAndExecuteEvent(value, false);

    MMenu* menu = place(*this, MMenu::create(), {});
    const auto addButton = [&](const char* name, const char* glyph, float side, void (Slider::*action)(Object*)) {
        MenuItemText* button = makeGlyphButton(name, glyph, layout.glyphSize, colours::teal,
                                               [this, action](Object* sender) { (this->*action)(sender); });
        // Half the track, the gap and half the button: on a tablet 182 + 19 = 201 to the button's
        // inner edge. Mirroring keeps the minus button at the end of the minimum.
        return place(*menu, button, mirrored({side * (trackSize.width / 2 + layout.gap + middleOf(*button).x), 0}));
    };
    minusButton = addButton("minus", "\uF068", -1, &Slider::onMinus);
    MenuItemText* plusButton = addButton("plus", "\uF067", 1, &Slider::onPlus);

    // In right-to-left languages the minus button is the one on the right, and its outer edge ends
    // the content size.
    const Node& right = *ltrOrRtl(plusButton, minusButton.get());
    setContentSize({right.getPositionX() + middleOf(right).x, right.getContentSize().height});
    return true;
}

float Slider::getPercentage() const
{
    return float(value - minimum) / (maximum - minimum);
}

void Slider::pointFromValue(int position, Vec2& point) const
{
    // The origin is mid-track, hence the 0.5. On a track of 364 the value 25 lies at 364 * (0.25 -
    // 0.5) = -91, or at 91 when mirrored.
    point = mirrored({trackSize.width * (float(position - minimum) / (maximum - minimum) - 0.5f), 0});
}

int Slider::valueFromPoint(const Vec2& point) const
{
    // The reverse of `pointFromValue`: -91 gives (-91 + 182) / 364 = 0.25, so 25.
    return valueFromPercent((mirrored(point).x + trackSize.width / 2) / trackSize.width);
}

int Slider::valueFromPercent(float share) const
{
    // The fraction is cut off, so a share of 0.259 gives 25. A point beyond the track gives a
    // number out of range, which `changeValueAndExecuteEvent` clamps.
    return int(minimum + (maximum - minimum) * share);
}

void Slider::changeValueAndExecuteEvent(int requested, bool)
{
    value = std::clamp(requested, minimum, maximum);
    Vec2 position;
    pointFromValue(value, position);
    knobHolder->setPosition(position);
    logLine("value: %d", value);
    logLine("slider position: %f, %f", position.x, position.y);
    // The listener is copied before the call, so it may set another listener without destroying
    // the function that is running.
    if (const auto listener = valueListener)
        listener(value);
}

void Slider::setValue(int requested)
{
    // Stored before the change, or the old value would be lost. After `setValue(0)` at 40,
    // `getPrevValue` returns 40.
    PersistentData[previousValueKey + sliderName] = value;
    changeValueAndExecuteEvent(requested, false);
}

int Slider::getPrevValue() const
{
    // The current value serves until something has been stored under this name.
    return storedOr(previousValueKey + sliderName, value);
}

void Slider::onMinus(Object* sender)
{
    if (const SenderCallback listener = minusListener)
        listener(sender);
    setValue(value - step);
}

void Slider::onPlus(Object* sender)
{
    if (const SenderCallback listener = plusListener)
        listener(sender);
    // No check for the end is needed: 95 + 10 is clamped to 100.
    setValue(value + step);
}

void Slider::setSliderBtnImage(const std::string& file)
{
    if (const Sprite* picture = Sprite::create(file))
        knob->setTexture(picture->getTexture());
}

void Slider::setSliderBgImage(const std::string& file)
{
    if (const Sprite* picture = Sprite::create(file))
        trackSize = picture->getContentSize();
}

void Slider::onEnter()
{
    Node::onEnter();
    touchListener = TouchListener::create();
    touchListener->began = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    touchListener->moved = [this](Touch& touch, Event& event) { onTouchMoved(touch, event); };
    touchListener->ended = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    touchListener->cancelled = [this](Touch& touch, Event& event) { onTouchCancelled(touch, event); };
    pelio2d::Director::shared().events().add(touchListener, this);
}

void Slider::onExit()
{
    // The listener's callbacks hold a bare `this`, so it has to go when the node leaves the scene.
    // The member is emptied too, and the next `onEnter` makes a new one.
    pelio2d::Director::shared().events().remove(std::exchange(touchListener, nullptr));
    Node::onExit();
}

bool Slider::onTouchBegan(Touch& touch, Event&)
{
    const Vec2 point = toNode(touch.location());
    // The track counts as well as the knob's holder, so a tap on the track moves the knob there at
    // once. `active` has to be set before `follow`, which ignores touches otherwise.
    active = knobHolder->getBoundingBox().containsPoint(point) || track->getBoundingBox().containsPoint(point);
    follow(touch);
    return active;
}

void Slider::follow(const Touch& touch)
{
    if (active)
        changeValueAndExecuteEvent(valueFromPoint(toNode(touch.location())), true);
}

void Slider::release(const Touch& touch)
{
    // The last position still counts, so `active` is cleared only afterwards. A cancelled touch
    // ends here too and keeps the value it reached.
    follow(touch);
    active = false;
}

} // namespace zu
