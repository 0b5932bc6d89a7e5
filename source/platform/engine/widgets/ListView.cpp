/*
 * Scrolls by moving one node, _content, behind a clipping _viewport; the bars are siblings of that
 * viewport and stay put. Touch moves and the wheel end in scrollChildren, which limits the move
 * and tells the bars. While a finger is down, update only measures speed; once it is gone, update
 * springs content back or lets it glide, through scrollChildren again. layOut sizes the content,
 * places the items and keeps the scroll position, so it has to follow changes of items, size or
 * direction.
 */
#include "platform/engine/widgets/ListView.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/render/ScissorClip.h"

#include <algorithm>

namespace pelio2d {

namespace {

/// A finger that stays this close to where it landed is still tapping.
constexpr float tapRadius = 12;
/// Rates a second at which a fling slows down and pulled content springs back.
constexpr float friction = 4, spring = 12;
/// The speed of a fling is averaged over about so many seconds.
constexpr float speedMemory = 0.05f;
// In units a second; a fling that is no faster than this stops.
constexpr float restingSpeed = 5;
constexpr int viewportZ = 1, barZ = 2;

/// Cuts its children to its size, within any clip that is in force already.
class Viewport : public Node {
public:
    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override
    {
        // The clip has to be in force before the children draw and be lifted after them, or it
        // would miss them or cut what is drawn next.
        _clip.begin(renderer, nodeToWorld().transform(Rect({}, getContentSize())));
        Node::visit(renderer, parentTransform, parentFlags);
        _clip.end(renderer);
    }

private:
    ScissorClip _clip;
};

} // namespace

ListView* ListView::create()
{
    auto* list = pooled(new ListView);
    return list->init() ? list : nullptr;
}

ListView::ListView() : _viewport(pooled(new Viewport)), _content(Node::create()), _listener(TouchListener::create())
{
    for (Node* node : {static_cast<Node*>(this), _viewport.get(), _content.get()}) {
        node->setCascadesOpacity(true);
        node->setCascadesColor(true);
    }
    // The list's own addChild leads into _content, so the viewport goes in through
    // addProtectedChild, which calls the version of Node directly.
    _viewport->addChild(_content);
    addProtectedChild(_viewport, viewportZ);

    _listener->setSwallows(true);
    _listener->began = [this](Touch& touch, Event&) { return onTouchBegan(touch); };
    _listener->moved = [this](Touch& touch, Event&) { onTouchMoved(touch); };
    // Lifting and cancelling do the same: without a finger, the next update goes on with the speed
    // gathered so far.
    _listener->ended = _listener->cancelled = [this](Touch&, Event&) { _finger = nullptr; };
    _listener->wheel = [this](const Touch& place, int lines) { return onWheel(place, lines); };
    Director::shared().events().add(_listener, this);
}

bool ListView::init()
{
    // The bars are made here because a virtual call from the constructor would not reach the
    // override of a derived list.
    initScrollBar();
    return true;
}

void ListView::onEnter()
{
    Node::onEnter();
    // A finger still noted from before would make onTouchBegan refuse every new one.
    _finger = nullptr;
    // Items may have changed their size since they were added.
    layOut();
    startUpdates();
}

void ListView::addItem(Node* item)
{
    // Noted as an item first: layOut takes a child of the content that is not in _items for a
    // freely placed node and leaves it where it is.
    _items.push_back(item);
    addChild(item);
}

void ListView::addChild(Node* child, int z)
{
    _content->addChild(child, z);
    layOut();
}

void ListView::setContentSize(const Size& size)
{
    Node::setContentSize(size);
    layOut();
}

void ListView::setDirection(ScrollDirection direction)
{
    if (std::exchange(_direction, direction) == direction)
        return;
    renewBars();
    layOut();
}

void ListView::layOut()
{
    const Size view = getContentSize(), old = _content->getContentSize();
    // How far the content's top lies above the view's top. With a view of 100 and content of 300,
    // a position of -200 gives 0, the top, and 0 gives 200. Measured with the old sizes, it lets
    // the content grow or shrink without the visible top shifting. At first all are zero, so the
    // list opens at its top.
    const float scrolledDown = _content->getPositionY() + old.height - _viewport->getContentSize().height;
    const bool isRow = _direction == ScrollDirection::Horizontal;

    Size whole;
    for (const auto& item : _items) {
        const Size size = item->getBoundingBox().size;
        whole = isRow ? Size(whole.width + size.width, std::max(whole.height, size.height))
                      : Size(std::max(whole.width, size.width), whole.height + size.height);
    }
    whole = {std::max(whole.width, view.width), std::max(whole.height, view.height)};
    // Nodes that are not items keep their place and can only enlarge the content, to the right and
    // upwards.
    for (const auto& child : _content->getChildren())
        if (const Rect box = child->getBoundingBox(); !std::count(_items.begin(), _items.end(), child))
            whole = {std::max(whole.width, box.getMaxX()), std::max(whole.height, box.getMaxY())};

    float used = 0;
    for (const auto& item : _items) {
        const Rect box = item->getBoundingBox();
        const Size free = whole - box.size;
        // With content 300 high and items of 100, the lower edges come to 200, 100 and 0, as y
        // points up.
        const Vec2 corner = isRow ? Vec2(used, free.height / 2) : Vec2(0, free.height - used);
        // Moving by the difference between the wanted and the present corner works for whatever
        // anchor or scale the item has.
        item->setPosition(item->getPosition() + corner - box.origin);
        used += isRow ? box.size.width : box.size.height;
    }

    _viewport->setContentSize(view);
    _content->setContentSize(whole);
    _content->setPosition(withinEnds({_content->getPositionX(), view.height - whole.height + scrolledDown}));
    forEachBar([](ScrollBar& bar) { bar.onScrolled({}); });
}

template <class Function>
void ListView::forEachBar(Function function)
{
    // The braces copy both references, so a bar outlives its removal from the list inside the
    // function.
    for (const auto& bar : {verticalBar, horizontalBar})
        if (bar)
            function(*bar);
}

void ListView::initScrollBar()
{
    // A direction of None passes both tests, as Both does, and gets two bars.
    if (_direction != ScrollDirection::Horizontal && !verticalBar)
        addProtectedChild(verticalBar = ScrollBar::create(this, ScrollDirection::Vertical), barZ);
    if (_direction != ScrollDirection::Vertical && !horizontalBar)
        addProtectedChild(horizontalBar = ScrollBar::create(this, ScrollDirection::Horizontal), barZ);
}

void ListView::renewBars()
{
    forEachBar([](ScrollBar& bar) { bar.removeFromParent(); });
    // initScrollBar only fills empty places, so both must be cleared before it runs.
    verticalBar = horizontalBar = nullptr;
    if (_hasBars)
        initScrollBar();
}

void ListView::setScrollBarEnabled(bool on)
{
    if (std::exchange(_hasBars, on) != on)
        renewBars();
}

void ListView::setScrollBarPosition(const Vec2& fromCorner)
{
    // Reaches the bars that exist now. Bars are made anew when the direction or their enabling
    // changes, so set this afterwards; the same goes for auto-hiding.
    forEachBar([&](ScrollBar& bar) { bar.setPositionFromCorner(fromCorner); });
}

void ListView::setScrollBarAutoHide(bool on)
{
    forEachBar([&](ScrollBar& bar) { bar.setAutoHide(on); });
}

bool ListView::isUnder(const Touch& touch) const
{
    for (const Node* node = this; node; node = node->getParent())
        if (!node->isVisible())
            return false;
    return Rect({}, getContentSize()).containsPoint(toNode(touch.location()));
}

bool ListView::onWheel(const Touch& place, int lines)
{
    if (!isUnder(place))
        return false;
    // The wheel ends a fling, which would otherwise carry on from the new place.
    _speed = {};
    const float way = float(lines) * wheelLine;
    scrollChildren(_direction == ScrollDirection::Horizontal ? Vec2(-way, 0) : Vec2(0, way));
    return true;
}

bool ListView::onTouchBegan(Touch& touch)
{
    if (_finger || !isUnder(touch))
        return false;
    _finger = &touch;
    _landing = touch.location();
    _isDragging = false;
    _recorded = _content->getPosition();
    _way = _speed = {};
    return true;
}

void ListView::onTouchMoved(Touch& touch)
{
    // Applies only until dragging begins; after that, a finger that returns to its landing place
    // still scrolls.
    if (!_isDragging && touch.location().distance(_landing) <= tapRadius)
        return;
    // Taken over once, at the first move beyond the tap radius, so that short taps still reach a
    // menu inside.
    if (!std::exchange(_isDragging, true))
        Director::shared().events().takeOver(touch, _listener);
    handleMoveLogic(touch);
}

void ListView::handleMoveLogic(Touch& touch)
{
    Vec2 now, before;
    if (!movePoints(touch, now, before))
        return;
    scrollChildren(now - before);
    // Comes after scrolling because it counts what the content really moved, which is less than
    // the finger's way at an end.
    recordMove(touch);
}

bool ListView::movePoints(const Touch& touch, Vec2& now, Vec2& before) const
{
    now = toNode(touch.location());
    before = toNode(touch.previousLocation());
    // A point that is not finite would get into the content's position and stay there through all
    // later sums.
    return std::isfinite(now.distance(before)) && getContentSize().width > 0 && getContentSize().height > 0;
}

void ListView::recordMove(const Touch&)
{
    // Adds up, since several moves may arrive before update takes the sum and clears it.
    _way = _way + _content->getPosition() - _recorded;
    _recorded = _content->getPosition();
}

Vec2 ListView::withinEnds(const Vec2& position) const
{
    // Zero or negative once layOut has made the content at least as large as the view: a view of
    // 100 and content of 300 allow -200 to 0.
    const Size least = getContentSize() - _content->getContentSize();
    return {std::min(std::max(position.x, least.width), 0.f), std::min(std::max(position.y, least.height), 0.f)};
}

void ListView::scrollChildren(const Vec2& delta)
{
    const auto allows = [this](ScrollDirection axis) {
        return _direction == axis || _direction == ScrollDirection::Both;
    };
    const Vec2 allowed(allows(ScrollDirection::Horizontal) ? delta.x : 0,
                       allows(ScrollDirection::Vertical) ? delta.y : 0);
    const Vec2 wanted = _content->getPosition() + allowed, inside = withinEnds(wanted);
    _content->setPosition(_bounces ? wanted : inside);
    // The difference is the pull beyond the ends, and zero unless the list bounces.
    forEachBar([&](ScrollBar& bar) { bar.onScrolled(_content->getPosition() - inside); });
}

void ListView::update(float seconds)
{
    if (seconds <= 0)
        return;
    if (_finger) {
        // A frame of 0.01 seconds weighs 0.2, so a way of 4 units, or 400 a second, adds 80 to
        // four fifths of the old speed. Frames without a move pull the speed towards zero, so a
        // finger that rests before lifting flings nothing.
        const float weight = std::min(seconds / speedMemory, 1.f);
        _speed = _speed * (1 - weight) + std::exchange(_way, {}) * (weight / seconds);
        return;
    }
    const Vec2 overshoot = _content->getPosition() - withinEnds(_content->getPosition());
    if (overshoot.length() > 0) {
        _speed = {};
        // Leaves exp(-12 * seconds) of the pull, about 55 of 100 units after 0.05 seconds. Under
        // one unit it closes the gap at once, as the decay alone would never end.
        scrollChildren(overshoot * (overshoot.length() < 1 ? -1 : std::exp(-spring * seconds) - 1));
    } else if (_speed.length() > restingSpeed) {
        const float kept = std::exp(-friction * seconds);
        // The exact distance under exponential slowing, so the frame rate hardly matters: a fling
        // of 400 units a second runs just short of 100 units.
        scrollChildren(_speed * ((1 - kept) / friction));
        _speed = _speed * kept;
    }
}

} // namespace pelio2d
