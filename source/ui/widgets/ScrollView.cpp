/*
 * Turns touches and wheel turns into content offsets. A finger is held in `touches` from its
 * start; its moves go to `drag`, which leaves the latest step in `scrollDistance`, and when the
 * finger lifts, a timer repeats that step, ever smaller, until `relocateContainer` settles the
 * list. `dragging` stands for a single finger down and `touchMoved` for a drag past the threshold;
 * both are cleared when no touch is held.
 */
#include "ui/widgets/ScrollView.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/Host.h"
#include "platform/engine/base/View.h"
#include "ui/widgets/MenuItemSprite.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

namespace {

constexpr auto glideTimer = "deaccelerateScrolling";
constexpr int mostMovesOfATap = 10;
constexpr float leastDragInches = 7 / 160.f, dampingOutOfBounds = 0.35f, glideFactor = 0.95f;

float inInches(float distance)
{
    const View& view = *pelio2d::Director::shared().view();
    return distance * (view.scaleX() + view.scaleY()) / 2 / float(Host::current()->dotsPerInch());
}

} // namespace

ScrollView* ScrollView::create(const Size& viewSize, MMenu* menu, Layer* layer, Node* container)
{
    auto* view = pooled(new ScrollView);
    view->menu = menu;
    view->layer = layer;
    return view->initWithViewSize(viewSize, container) ? view : nullptr;
}

ScrollView* ScrollView::create(MMenu* menu)
{
    auto* view = pooled(new ScrollView);
    view->menu = menu;
    return view->init() ? view : nullptr;
}

// Once a drag has passed its threshold no further finger is let in, so a zoom can't start in the
// middle of one. A first finger put down during a glide sets `dragging`, at which the next glide
// step stops the timer.
bool ScrollView::TouchBegan(Touch& touch, Event&)
{
    if (!isVisible() || touches.size() > 2 || touchMoved || !getViewRect().containsPoint(touch.location()))
        return false;
    if (!holds(touch))
        touches.emplace_back(&touch);
    if (touches.size() == 1) {
        touchPoint = toNode(touch.location());
        dragging = true;
        scrollDistance = {};
        touchLength = 0;
    } else if (touches.size() == 2) {
        touchPoint = toNode((touches[0]->location() + touches[1]->location()) * 0.5f);
        touchLength = fingerDistance();
        dragging = false;
    }
    moveCount = 0;
    return true;
}

void ScrollView::TouchMoved(Touch& touch, Event&)
{
    if (MenuItem* cell = pressedCell(); ++moveCount > mostMovesOfATap && cell) {
        cell->unselected();
        cell->setEnabled(false);
    }
    if (isVisible() && holds(touch)) {
        if (touches.size() == 1 && dragging)
            drag(toNode(touch.location()));
        else if (touches.size() == 2 && !dragging && touchLength > 0)
            setZoom(zoom() * fingerDistance() / touchLength);
    }
    showIndicator();
}

void ScrollView::drag(const Vec2& point)
{
    const Vec2 move = alongDirection(point - touchPoint);
    if (!touchMoved && inInches(move.length()) < leastDragInches)
        return;

    // Damping depends on the offset before this move, for each axis alone: past the edge 10 units
    // become 3.5, but the move that crosses the edge counts in full.
    const Vec2 at = contentOffset(), least = minOffset(), most = maxOffset();
    const Vec2 damped(move.x * (at.x < least.x || at.x > most.x ? dampingOutOfBounds : 1),
                      move.y * (at.y < least.y || at.y > most.y ? dampingOutOfBounds : 1));
    // The first move only starts the scrolling, so that the list doesn't jump.
    scrollDistance = std::exchange(touchMoved, true) ? damped : Vec2();
    touchPoint = point;
    setContentOffset(at + scrollDistance);
}

void ScrollView::TouchEnded(Touch& touch, Event&)
{
    if (MenuItem* cell = pressedCell())
        cell->setEnabled(true);
    if (holds(touch)) {
        if (touches.size() == 1 && touchMoved && isVisible())
            schedule(glideTimer, 0, [this](float seconds) { deaccelerateScrolling(seconds); });
        touches.erase(std::find(touches.begin(), touches.end(), &touch));
    }
    // After a pinch the finger that stays down doesn't drag, as the second one cleared `dragging`;
    // all must lift first.
    if (touches.empty())
        dragging = touchMoved = false;
}

bool ScrollView::onWheel(const Touch& place, int lines)
{
    if (!isVisible() || !getViewRect().containsPoint(place.location()))
        return false;
    // A glide still running would carry the list away from where the wheel puts it.
    unschedule(glideTimer);
    setContentOffset(withinBounds(contentOffset() + alongDirection({0, float(lines) * wheelLine})));
    showIndicator();
    return true;
}

void ScrollView::onExit()
{
    // The end of these touches will not be heard.
    touches.clear();
    dragging = touchMoved = false;
    pelio2d::ScrollView::onExit();
}

// Moves by the full distance before shrinking it, so the glide starts at the speed of the last
// drag. From 20 units it takes 59 steps to fall to 1 or less, unless a limit ends it sooner.
void ScrollView::deaccelerateScrolling(float)
{
    if (!dragging)
        setContentOffset(contentOffset() + scrollDistance);
    showIndicator();
    if (dragging)
        return unschedule(glideTimer);

    scrollDistance = scrollDistance * glideFactor;
    const Vec2 at = contentOffset();
    const Vec2 least = bounces() ? minInset() : minOffset(), most = bounces() ? maxInset() : maxOffset();
    const bool isSlow = std::abs(scrollDistance.x) <= 1 && std::abs(scrollDistance.y) <= 1;
    if (isSlow || at.y >= most.y || at.y <= least.y || at.x >= most.x || at.x <= least.x) {
        unschedule(glideTimer);
        relocateContainer(true);
    }
}

void ScrollView::relocateContainer(bool animated)
{
    const Vec2 way = alongDirection(withinBounds(contentOffset()) - contentOffset());
    if (way.length() > 0)
        setContentOffset(contentOffset() + way, animated);
}

Rect ScrollView::getViewRect() const
{
    Vec2 extent(viewSize().width, viewSize().height);
    for (const Node* node = this; node; node = node->getParent())
        extent = {extent.x * node->getScaleX(), extent.y * node->getScaleY()};
    // A mirrored view extends to the left of its origin: 100 wide at scale -1, it starts 100
    // further left and keeps a positive width.
    const Vec2 mirrored(std::min(extent.x, 0.f), std::min(extent.y, 0.f));
    return {toWorld({}) + mirrored, {std::abs(extent.x), std::abs(extent.y)}};
}

void ScrollView::repositionOfSlider(bool)
{
    constexpr float trackLength = 480;
    const float shown = getViewRect().size.height, whole = container()->getContentSize().height;
    if (!indicator() || whole <= shown)
        return;
    // Offset 0 shows the lower end and gives 0. With 960 in all, 480 shown and an offset of -240,
    // the share is 0.5 and the slider stands at 0.5 * (480 - 240) = 120.
    const float share = std::clamp(-contentOffset().y / (whole - shown), 0.f, 1.f);
    indicator()->repositionSlider(share * (shown - trackLength / (whole / trackLength)));
}

bool ScrollView::holds(const Touch& touch) const
{
    return std::count(touches.begin(), touches.end(), &touch);
}

Vec2 ScrollView::alongDirection(const Vec2& vector) const
{
    const auto scrolls = [this](ScrollDirection axis) {
        return direction() == axis || direction() == ScrollDirection::Both;
    };
    return {scrolls(ScrollDirection::Horizontal) ? vector.x : 0, scrolls(ScrollDirection::Vertical) ? vector.y : 0};
}

// Measured in the container's space, where zooming cancels out. If fingers 100 apart at zoom 1
// spread to 150, the zoom becomes 1.5; the distance then reads 100 again, so the next move without
// spreading keeps 1.5.
float ScrollView::fingerDistance() const
{
    return container()->toNode(touches[0]->location()).distance(container()->toNode(touches[1]->location()));
}

MenuItem* ScrollView::pressedCell() const
{
    const Ref<MMenu> cells = menu.lock();
    return cells ? dynamic_cast<MenuItemSprite*>(cells->getSecectedItem()) : nullptr;
}

ScrollIndicator* ScrollView::indicator() const
{
    const Ref<Layer> around = layer.lock();
    return around ? dynamic_cast<ScrollIndicator*>(around->getParent()) : nullptr;
}

void ScrollView::showIndicator()
{
    if (ScrollIndicator* shown = indicator())
        shown->fadeInSliderCube();
    repositionOfSlider();
}

} // namespace zu
