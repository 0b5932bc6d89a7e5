/*
 * Draws a stretched body whose length and place mirror the list's content. The list calls
 * onScrolled after each layout or scroll, which lays the bar out and shows it at once; update then
 * fades it. The body must exist before any layout, since updateLength resizes it.
 */
#include "platform/engine/widgets/ScrollBar.h"

#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/widgets/ListView.h"

#include <algorithm>

namespace pelio2d {

namespace {

constexpr float usualWidth = 8, fadeSeconds = 0.4f;

}

ScrollBar* ScrollBar::create(ListView* list, ScrollDirection direction)
{
    auto* bar = pooled(new ScrollBar(list, direction));
    return bar->init() ? bar : nullptr;
}

ScrollBar::ScrollBar(ListView* list, ScrollDirection direction) : _list(list), _direction(direction)
{
    setCascadesOpacity(true);
    setCascadesColor(true);
    startUpdates();
}

bool ScrollBar::init()
{
    initWithBody(ColourLayer::create(ByteColour(52, 65, 87, 255)));
    setWidth(usualWidth);
    return true;
}

void ScrollBar::initWithBody(Node* body)
{
    _body = body;
    _body->setIgnoresAnchor(false);
    _body->setAnchorPoint({0.5f, 0});
    addProtectedChild(_body);
    layOut({});
    // The layout comes first and the hiding last; a time of zero keeps update from touching the
    // opacity.
    setOpacity(0);
    autoHideTime = 0;
    if (_direction == ScrollDirection::Horizontal)
        setRotation(90);
}

void ScrollBar::setWidth(float width)
{
    _body->setContentSize({width, _body->getContentSize().height});
}

void ScrollBar::updateLength(float length)
{
    _body->setContentSize({_body->getContentSize().width, length});
}

void ScrollBar::setPositionFromCorner(const Vec2& distance)
{
    _fromCorner = distance;
    layOut({});
}

void ScrollBar::setAutoHide(bool on)
{
    _autoHide = on;
    // When switched off, the bar stays at this opacity, because update then returns early.
    setOpacity(on ? 0 : displayOpacity);
}

void ScrollBar::onScrolled(const Vec2& offset)
{
    layOut(offset);
    autoHideTime = fadeSeconds;
    setOpacity(displayOpacity);
}

void ScrollBar::layOut(const Vec2& offset)
{
    if (!_list)
        return;
    const bool isUpright = _direction != ScrollDirection::Horizontal;
    const auto along = [isUpright](const Size& size) { return isUpright ? size.height : size.width; };
    const Node& content = *_list->innerContainer();
    const float view = along(_list->getContentSize()), whole = along(content.getContentSize());
    const float track = std::max(view - 2 * _fromCorner.y, 0.f);
    // A view of 200, content of 800 and gaps of 20 give a track of 160 and a length of 40; pulled
    // 200 beyond an end, it is 32.
    const float length = whole > 0 ? track * view / (whole + std::abs(along(offset))) : track;
    // In that example the content's position runs from 0 to -600, and the share from 0 to 1. At
    // -600 the bar starts at 140 and ends at 180, the top of the track.
    const float share = whole > view ? std::clamp(-along(content.getPosition()) / (whole - view), 0.f, 1.f) : 0;
    const float start = _fromCorner.y + share * (track - length);
    updateLength(length);
    setPosition(isUpright ? Vec2(_list->getContentSize().width - _fromCorner.x, start) : Vec2(start, _fromCorner.x));
}

void ScrollBar::update(float seconds)
{
    if (!_autoHide || autoHideTime <= 0)
        return;
    autoHideTime = std::max(autoHideTime - seconds, 0.f);
    // Fades evenly: with half the time left, about 51 of 102 remains.
    setOpacity(uint8_t(displayOpacity * autoHideTime / fadeSeconds));
}

} // namespace pelio2d
