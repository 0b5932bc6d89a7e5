#pragma once

#include "document/values/Math.h"
#include "document/values/Vector2.h"

namespace Folio::Core {

/// The areas of one laid-out box: the content, with padding, border and margin around it.
///
/// Positions are relative to the border area of the element's principal box. Only an element that is split over
/// several lines has further boxes, and those have an offset.
class Box {
public:
    /// From the outside in. Content has a size, but no edges.
    enum Area { MARGIN, BORDER, PADDING, CONTENT };
    enum Edge { TOP, RIGHT, BOTTOM, LEFT };

    Box() = default;
    explicit Box(const Vector2f& content) : content(content) {}

    const Vector2f& GetOffset() const { return offset; }
    void SetOffset(const Vector2f& new_offset) { offset = new_offset; }
    void SetContent(const Vector2f& size) { content = size; }
    void SetEdge(Area area, Edge edge, float width) { edges[area][edge] = width; }
    float GetEdge(Area area, Edge edge) const { return edges[area][edge]; }
    /// From the outside of the margin to the inside of the area.
    float GetCumulativeEdge(Area area, Edge edge) const;

    /// The top left corner.
    Vector2f GetPosition(Area area = CONTENT) const;
    Vector2f GetSize(Area area = CONTENT) const;

    /// Sizes and edges only; a moved box is the same box.
    bool operator==(const Box& other) const;
    bool operator!=(const Box& other) const { return !(*this == other); }

private:
    Vector2f content{0, 0};
    float edges[CONTENT][4] = {};
    Vector2f offset{0, 0};
};

inline float Box::GetCumulativeEdge(Area area, Edge edge) const
{
    float width = 0;
    for (int i = MARGIN; i <= Math::Min(area, PADDING); ++i)
        width += edges[i][edge];
    return width;
}

inline Vector2f Box::GetPosition(Area area) const
{
    Vector2f position = offset - Vector2f(edges[MARGIN][LEFT], edges[MARGIN][TOP]);
    for (int i = MARGIN; i < area; ++i)
        position += Vector2f(edges[i][LEFT], edges[i][TOP]);
    return position;
}

inline Vector2f Box::GetSize(Area area) const
{
    Vector2f size = content;
    for (int i = PADDING; i >= area; --i)
        size += Vector2f(edges[i][LEFT] + edges[i][RIGHT], edges[i][TOP] + edges[i][BOTTOM]);
    return size;
}

} // namespace Folio::Core
