#pragma once

#include "platform/engine/actions/Action.h"
#include "platform/engine/input/Touch.h"
#include "platform/engine/render/ScissorClip.h"
#include "platform/engine/scene/Layer.h"
#include "platform/engine/widgets/ScrollBar.h"

namespace pelio2d {

/// A clipped view of a larger container, which can be moved and zoomed behind it.
///
/// Its touches are on, one by one. What fingers do is the business of a derived class, which overrides the touch
/// handlers and keeps their state in the protected members.
class ScrollView : public Layer {
public:
    /// Without a container it gets an empty one.
    static ScrollView* create(const Size& viewSize, Node* container = nullptr);
    bool init() override { return initWithViewSize({200, 200}, nullptr); }
    bool initWithViewSize(const Size& viewSize, Node* container);

    Node* container() const { return _container; }
    /// Takes the place of all children, anchored at its lower left corner. Null changes nothing.
    virtual void setContainer(Node* container);
    const Size& viewSize() const { return getContentSize(); }
    void setViewSize(const Size& size) { setContentSize(size); }
    ScrollDirection direction() const { return _direction; }
    void setDirection(ScrollDirection direction) { _direction = direction; }

    /// The position of the container. Unless the view bounces, it is kept between the two offsets below.
    void setContentOffset(const Vec2& offset, bool animated = false);
    const Vec2& contentOffset() const { return _container->getPosition(); }
    /// Shows the container's upper right corner.
    Vec2 minOffset() const;
    /// Shows its lower left corner.
    Vec2 maxOffset() const { return {}; }
    /// Beyond the offsets by what may bounce.
    Vec2 minInset() const { return minOffset() - bounceRoom(); }
    Vec2 maxInset() const { return maxOffset() + bounceRoom(); }
    void setBounces(bool on) { _bounces = on; }
    bool bounces() const { return _bounces; }

    /// About the middle between two fingers, else about that of the view. Kept within the range, which is 1 at first.
    void setZoom(float zoom);
    float zoom() const { return _container->getScale(); }
    void setZoomRange(float least, float most);

    void visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) override;

protected:
    /// The nearest offset within bounds. A container that is smaller than the view rests at the top right.
    Vec2 withinBounds(const Vec2& offset) const;

    Touches touches;
    /// In the view's space: the dragging finger, or the middle between two.
    Vec2 touchPoint;
    /// Between two fingers, in the container's space; else 0.
    float touchLength = 0;
    /// The last step of a drag.
    Vec2 scrollDistance;
    bool dragging = false, touchMoved = false;

private:
    Vec2 bounceRoom() const;

    Ref<Node> _container;
    Ref<Action> _slide;
    ScrollDirection _direction = ScrollDirection::Both;
    bool _bounces = true;
    float _leastZoom = 1, _mostZoom = 1;
    ScissorClip _clip;
};

} // namespace pelio2d
