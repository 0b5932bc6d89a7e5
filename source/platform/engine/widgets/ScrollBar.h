#pragma once

#include "platform/engine/scene/Node.h"

namespace pelio2d {

class ListView;

enum class ScrollDirection { None, Vertical, Horizontal, Both };

/// By which a list moves for a line of the mouse wheel, in design units.
constexpr float wheelLine = 32;

/// Shows which part of a list's content is in view. A derived bar brings its own look.
///
/// Its position is the middle of its lower end. A horizontal bar is an upright one turned by a quarter, so there it is
/// the middle of the left end.
class ScrollBar : public Node {
public:
    static ScrollBar* create(ListView* list, ScrollDirection direction);
    /// The list owns the bar.
    ScrollBar(ListView* list, ScrollDirection direction);
    bool init() override;

    virtual void setWidth(float width);
    virtual void updateLength(float length);
    /// x is the distance of the bar's middle from the list's right or lower edge, y the gap at its ends.
    void setPositionFromCorner(const Vec2& distance);
    void setAutoHide(bool on);

    /// Places and shows the bar. The offset is how far the content is pulled beyond its ends, which shortens the bar.
    void onScrolled(const Vec2& offset);
    void addProtectedChild(Node* child, int z = 0) { addChild(child, z); }
    void update(float seconds) override;

protected:
    /// For `init`: the body is the bar's look, which `setWidth` and `updateLength` stretch. The bar is laid out, and
    /// hidden until the list scrolls.
    void initWithBody(Node* body);

    uint8_t displayOpacity = 102;
    /// Seconds until the bar has faded.
    float autoHideTime = 0;

private:
    void layOut(const Vec2& offset);

    ListView* _list;
    ScrollDirection _direction;
    Vec2 _fromCorner{20, 20};
    bool _autoHide = true;
    Ref<Node> _body;
};

} // namespace pelio2d
