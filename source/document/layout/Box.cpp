#include "document/layout/Box.h"

#include <cstring>

namespace Folio::Core {

float Box::GetCumulativeEdge(Area area, Edge edge) const
{
    float width = 0;
    for (int i = MARGIN; i <= Math::Min(area, PADDING); ++i)
        width += edges[i][edge];
    return width;
}

Vector2f Box::GetPosition(Area area) const
{
    Vector2f position = offset - Vector2f(edges[MARGIN][LEFT], edges[MARGIN][TOP]);
    for (int i = MARGIN; i < area; ++i)
        position += Vector2f(edges[i][LEFT], edges[i][TOP]);
    return position;
}

Vector2f Box::GetSize(Area area) const
{
    Vector2f size = content;
    for (int i = PADDING; i >= area; --i)
        size += Vector2f(edges[i][LEFT] + edges[i][RIGHT], edges[i][TOP] + edges[i][BOTTOM]);
    return size;
}

bool Box::operator==(const Box& other) const
{
    return content == other.content && std::memcmp(edges, other.edges, sizeof(edges)) == 0;
}

} // namespace Folio::Core
