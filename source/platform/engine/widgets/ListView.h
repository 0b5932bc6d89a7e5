#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/widgets/ScrollBar.h"

namespace pelio2d {

/// The plain item of a list: a node with a size.
class LayoutBox : public Node {
public:
    static LayoutBox* create() { return pooled(new LayoutBox); }
};

/// Items below each other, at the left, or beside each other, in the middle of the height. A finger scrolls and flings
/// them. What lies outside is cut off.
///
/// The content is as large as what it holds, and at least as large as the view; it opens at its top left. A finger that
/// lands on a menu inside still scrolls the list if that menu doesn't swallow, and the menu then hears the touch as
/// cancelled.
class ListView : public Node {
public:
    static ListView* create();
    bool init() override;

    void addItem(Node* item);
    /// Into the scrolled content, where the node keeps its position.
    void addChild(Node* child, int z) override;
    using Node::addChild;
    /// Drawn with the list, outside the scrolled content.
    void addProtectedChild(Node* child, int z = 0) { Node::addChild(child, z); }
    Node* innerContainer() const { return _content; }

    void setContentSize(const Size& size) override;
    /// Vertical at first.
    void setDirection(ScrollDirection direction);
    ScrollDirection direction() const { return _direction; }
    /// Whether the content may be pulled beyond its ends, from where it springs back. Off at first.
    void setBounces(bool on) { _bounces = on; }

    void setScrollBarEnabled(bool on);
    /// See `ScrollBar::setPositionFromCorner`.
    void setScrollBarPosition(const Vec2& fromCorner);
    void setScrollBarAutoHide(bool on);

    /// Moves the content, within its ends unless it bounces.
    void scrollChildren(const Vec2& delta);

    void onEnter() override;
    void update(float seconds) override;

protected:
    ListView();

    /// Makes the bars that the direction lacks.
    virtual void initScrollBar();
    /// One move of the scrolling finger.
    virtual void handleMoveLogic(Touch& touch);
    /// In the list's space. False when the list has no extent to touch.
    [[nodiscard]] bool movePoints(const Touch& touch, Vec2& now, Vec2& before) const;
    /// Counts what the content has moved since the last call towards the speed of the fling.
    void recordMove(const Touch& touch);

    Ref<ScrollBar> verticalBar, horizontalBar;

private:
    /// False also while the list or anything around it is hidden.
    bool isUnder(const Touch& touch) const;
    bool onTouchBegan(Touch& touch);
    void onTouchMoved(Touch& touch);
    bool onWheel(const Touch& place, int lines);
    void layOut();
    void renewBars();
    template <class Function>
    void forEachBar(Function function);
    /// The nearest position of the content that leaves no gap.
    Vec2 withinEnds(const Vec2& position) const;

    Ref<Node> _viewport, _content;
    std::vector<Ref<Node>> _items;
    ScrollDirection _direction = ScrollDirection::Vertical;
    bool _bounces = false, _hasBars = true;

    Ref<TouchListener> _listener;
    /// The finger on the list, or null; where it landed; and whether it has begun to scroll.
    Ref<Touch> _finger;
    Vec2 _landing;
    bool _isDragging = false;
    /// Where the content was at the last recorded move, its way in this frame, and its speed in units a second.
    Vec2 _recorded, _way, _speed;
};

} // namespace pelio2d
