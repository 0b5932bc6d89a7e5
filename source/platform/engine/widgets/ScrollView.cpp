/*
 * Shows a container through a clip the size of the view; scrolling sets the container's position
 * and zooming its scale. setZoom scales first and then goes through setContentOffset, whose limits
 * depend on the scale.
 */
#include "platform/engine/widgets/ScrollView.h"

#include "platform/engine/actions/Actions.h"

#include <algorithm>

namespace pelio2d {

ScrollView* ScrollView::create(const Size& viewSize, Node* container)
{
    auto* view = pooled(new ScrollView);
    return view->initWithViewSize(viewSize, container) ? view : nullptr;
}

bool ScrollView::initWithViewSize(const Size& viewSize, Node* container)
{
    if (!Layer::init())
        return false;
    setViewSize(viewSize);
    setContainer(container ? container : Layer::create());
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    return true;
}

void ScrollView::setContainer(Node* container)
{
    if (!container)
        return;
    // Held before the children are removed, so a container that is already a child survives.
    _container = container;
    removeAllChildrenWithCleanup(true);
    container->setIgnoresAnchor(false);
    container->setAnchorPoint({0, 0});
    addChild(container);
}

void ScrollView::setContentOffset(const Vec2& offset, bool animated)
{
    constexpr float slideSeconds = 0.15f;
    // A slide still running would pull the container away from the new target.
    if (const Ref<Action> earlier = std::exchange(_slide, nullptr))
        _container->stopAction(earlier);
    const Vec2 target = _bounces ? offset : withinBounds(offset);
    if (animated)
        _container->runAction(_slide = MoveTo::create(slideSeconds, target));
    else
        _container->setPosition(target);
}

Vec2 ScrollView::minOffset() const
{
    const Size& content = _container->getContentSize();
    // A view of 200 and content of 300 at scale 2 give -400.
    return {viewSize().width - content.width * _container->getScaleX(),
            viewSize().height - content.height * _container->getScaleY()};
}

Vec2 ScrollView::bounceRoom() const
{
    constexpr float shareOfView = 0.2f;
    return Vec2(viewSize().width, viewSize().height) * shareOfView;
}

Vec2 ScrollView::withinBounds(const Vec2& offset) const
{
    const Vec2 least = minOffset(), most = maxOffset();
    // The lower limit is applied last and wins when the limits cross, as for content smaller than
    // the view; std::clamp does not allow that.
    return {std::max(least.x, std::min(most.x, offset.x)), std::max(least.y, std::min(most.y, offset.y))};
}

void ScrollView::setZoomRange(float least, float most)
{
    _leastZoom = least;
    // Keeps the range in order, as std::clamp in setZoom requires.
    _mostZoom = std::max(least, most);
    setZoom(zoom());
}

void ScrollView::setZoom(float wanted)
{
    const float before = zoom(), after = std::clamp(wanted, _leastZoom, _mostZoom);
    if (after == before)
        return;
    const Vec2 centre = touchLength > 0 ? touchPoint : Rect({}, viewSize()).centre();
    _container->setScale(after);
    // Keeps the point at the centre in place: with the centre at 100 and the offset at 0, doubling
    // the zoom gives -100, and container point 100 still shows at 100.
    setContentOffset(centre + (contentOffset() - centre) * (after / before));
}

void ScrollView::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    if (!isVisible())
        return;
    _clip.begin(renderer, nodeToWorld().transform(Rect({}, viewSize())));
    Layer::visit(renderer, parentTransform, parentFlags);
    _clip.end(renderer);
}

} // namespace pelio2d
