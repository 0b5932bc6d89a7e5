#include "document/layout/LayoutBlockBoxSpace.h"

#include "document/elements/Element.h"
#include "document/layout/ElementScroll.h"
#include "document/layout/LayoutBlockBox.h"
#include "document/style/Keywords.h"

#include <algorithm>
#include <limits>

namespace Folio::Core {

namespace {
// Just enough to be below an edge and not on it.
constexpr float BELOW = 0.01f;
} // namespace

void LayoutBlockBoxSpace::ImportSpace(const LayoutBlockBoxSpace& other)
{
    const bool empty = other.boxes[LEFT].empty() && other.boxes[RIGHT].empty();
    surrounding = empty ? other.surrounding : &other;
}

template <typename Test>
bool LayoutBlockBoxSpace::AnyBoxBelow(float y, Side side, const Test& test) const
{
    if (surrounding && surrounding->AnyBoxBelow(y, side, test))
        return true;
    const auto& list = boxes[side];
    const auto first =
        std::partition_point(list.begin(), list.end(), [y](const SpaceBox& box) { return box.lowest_bottom <= y; });
    return std::any_of(first, list.end(), test);
}

float LayoutBlockBoxSpace::PositionBox(float cursor, Element* element)
{
    const Side side = element->GetFloat() == FLOAT_LEFT ? LEFT : RIGHT;
    const Box& element_box = element->GetBox();
    const Vector2f size = element_box.GetSize(Box::MARGIN);

    // A float never goes higher than an earlier one.
    cursor = std::max({cursor, GetTopOfLastBox(LEFT), GetTopOfLastBox(RIGHT)});
    cursor = ClearBoxes(cursor, element->GetClear());

    Vector2f position;
    PositionBox(position, cursor, size, side);

    auto& list = boxes[side];
    const float bottom = position.y + size.y;
    list.push_back({position, size, list.empty() ? bottom : std::max(bottom, list.back().lowest_bottom)});

    const Vector2f corner = position - parent->GetPosition() - parent->GetBox().GetPosition();
    offset = {std::min(offset.x, corner.x), std::min(offset.y, corner.y)};
    dimensions = {std::max(dimensions.x, corner.x + size.x), std::max(dimensions.y, corner.y + size.y)};

    const Vector2f margin(element_box.GetEdge(Box::MARGIN, Box::LEFT), element_box.GetEdge(Box::MARGIN, Box::TOP));
    const LayoutBlockBox* offset_parent = parent->GetOffsetParent();
    element->SetOffset(position + margin - offset_parent->GetPosition(), offset_parent->GetElement());
    return bottom;
}

void LayoutBlockBoxSpace::PositionBox(Vector2f& box_position, float& box_width, float cursor,
                                      const Vector2f& size) const
{
    box_width = PositionBox(box_position, cursor, size, LEFT);
}

float LayoutBlockBoxSpace::PositionBox(Vector2f& box_position, float cursor, const Vector2f& size, Side side) const
{
    float width;
    // A float that is endlessly high has no place below it.
    for (float before = cursor; !TryPosition(box_position, width, cursor, size, side) && cursor > before;)
        before = cursor;
    return width;
}

bool LayoutBlockBoxSpace::TryPosition(Vector2f& position, float& width, float& cursor, const Vector2f& size,
                                      Side side) const
{
    const Element* element = parent->GetElement();
    const float scrollbar = element ? element->GetElementScroll()->GetScrollbarSize(ElementScroll::VERTICAL) : 0;
    const float content_width = parent->GetBox().GetSize().x;
    const float left = parent->GetPosition().x + parent->GetBox().GetPosition().x;
    const float right = left + content_width - scrollbar;
    const bool to_left = side == LEFT;

    position = {to_left ? left : right - size.x, cursor};
    float next_cursor = std::numeric_limits<float>::max();

    const auto beside = [&](const SpaceBox& box) {
        return box.Bottom() > position.y && box.Top() < position.y + size.y;
    };
    const auto go_below = [&](const SpaceBox& box) {
        next_cursor = std::min(next_cursor, box.Bottom());
        cursor = next_cursor + BELOW;
        return true;
    };

    // Floats of the same side push the box aside, until it leaves the content area.
    const bool pushed_out = AnyBoxBelow(cursor, side, [&](const SpaceBox& box) {
        const bool in_the_way = to_left ? position.x < box.Right() : position.x + size.x > box.Left();
        if (!beside(box) || !in_the_way)
            return false;
        position.x = to_left ? box.Right() : box.Left() - size.x;
        next_cursor = std::min(next_cursor, box.Bottom());
        const float shift = position.x - left;
        return (shift < 0 || shift + size.x > content_width) && go_below(box);
    });
    if (pushed_out)
        return false;

    // Those of the other side take from the width.
    width = to_left ? right - position.x : position.x + size.x;
    const bool collides = AnyBoxBelow(cursor, to_left ? RIGHT : LEFT, [&](const SpaceBox& box) {
        if (!beside(box))
            return false;
        width = std::min(width, to_left ? box.Left() - position.x : position.x + size.x - box.Right());
        return (to_left ? position.x + size.x > box.Left() : position.x < box.Right()) && go_below(box);
    });
    if (collides)
        return false;

    // A box that was pushed aside may have ended up on one that it had passed before.
    const auto covers = [&](const SpaceBox& box) {
        return beside(box) && box.Left() < position.x + size.x && box.Right() > position.x && go_below(box);
    };
    return !AnyBoxBelow(cursor, LEFT, covers) && !AnyBoxBelow(cursor, RIGHT, covers);
}

float LayoutBlockBoxSpace::ClearBoxes(float cursor, int clear_property) const
{
    if (clear_property == CLEAR_LEFT || clear_property == CLEAR_BOTH)
        cursor = std::max(cursor, GetLowestBottom(LEFT));
    if (clear_property == CLEAR_RIGHT || clear_property == CLEAR_BOTH)
        cursor = std::max(cursor, GetLowestBottom(RIGHT));
    return cursor;
}

bool LayoutBlockBoxSpace::IsReachedFromOutside(float y) const
{
    return surrounding && surrounding->ClearBoxes(y, CLEAR_BOTH) > y;
}

float LayoutBlockBoxSpace::GetTopOfLastBox(Side side) const
{
    if (!boxes[side].empty())
        return boxes[side].back().Top();
    return surrounding ? surrounding->GetTopOfLastBox(side) : std::numeric_limits<float>::lowest();
}

float LayoutBlockBoxSpace::GetLowestBottom(Side side) const
{
    const float own = boxes[side].empty() ? std::numeric_limits<float>::lowest() : boxes[side].back().lowest_bottom;
    return surrounding ? std::max(own, surrounding->GetLowestBottom(side)) : own;
}

} // namespace Folio::Core
