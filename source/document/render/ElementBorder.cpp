/*
 * Builds the border of an element from one four-cornered piece for each edge that has a width, and
 * keeps the geometry until DirtyBorder is called. The next RenderBorder then discards it and goes
 * through the boxes of the element again, collecting their edges in one geometry.
 */
#include "document/render/ElementBorder.h"

#include "document/elements/Element.h"
#include "document/layout/Box.h"
#include "document/render/Geometry.h"
#include "document/style/StyleNames.h"

#include <utility>

namespace Folio::Core {

namespace {

const struct {
    Box::Edge edge;
    const String& colour;
} EDGES[] = {
    {Box::TOP, BORDER_TOP_COLOR},
    {Box::RIGHT, BORDER_RIGHT_COLOR},
    {Box::BOTTOM, BORDER_BOTTOM_COLOR},
    {Box::LEFT, BORDER_LEFT_COLOR},
};

} // namespace

ElementBorder::ElementBorder(Element* element) : element(element) {}

ElementBorder::~ElementBorder() = default;

void ElementBorder::RenderBorder()
{
    // The flag is cleared before the work starts, so a change reported during it would still lead
    // to another pass.
    if (std::exchange(border_dirty, false))
        GenerateBorder();
    if (geometry)
        geometry->Render(element->GetAbsoluteOffset(Box::BORDER));
}

void ElementBorder::DirtyBorder()
{
    border_dirty = true;
    element->DirtyBox();
}

void ElementBorder::GenerateBorder()
{
    geometry.reset();
    for (int i = 0; i < element->GetNumBoxes(); ++i)
        GenerateBorder(element->GetBox(i));
}

void ElementBorder::GenerateBorder(const Box& box)
{
    // Clockwise from the top left, so that edge i runs from corner i to the next one.
    const Vector2f start = box.GetPosition(Box::PADDING);
    const Vector2f end = start + box.GetSize(Box::PADDING);
    const Vector2f corners[] = {start, Vector2f(end.x, start.y), end, Vector2f(start.x, end.y)};
    // How far the border reaches out from the padding area on each edge. This array and corners
    // are both indexed by Box::Edge, which must therefore count top, right, bottom and left from
    // 0.
    const Vector2f outward[] = {
        Vector2f(0, -box.GetEdge(Box::BORDER, Box::TOP)), Vector2f(box.GetEdge(Box::BORDER, Box::RIGHT), 0),
        Vector2f(0, box.GetEdge(Box::BORDER, Box::BOTTOM)), Vector2f(-box.GetEdge(Box::BORDER, Box::LEFT), 0)};

    for (const auto& [edge, colour_name] : EDGES) {
        // Geometry is made for the first edge with a width, so an element without a border keeps
        // it null.
        if (box.GetEdge(Box::BORDER, edge) <= 0)
            continue;
        if (!geometry)
            geometry = std::make_unique<Geometry>(element);

        const Colourb colour = element->GetProperty<Colourb>(colour_name) * element->GetProperty<float>(OPACITY);
        // Adding 3 steps back by one without going negative: for edge 0 the previous edge is 3,
        // the left one.
        const int previous = (edge + 3) % 4, next = (edge + 1) % 4;
        const auto first = static_cast<int>(geometry->GetVertices().size());
        // Each outer corner moves out by this edge and by its neighbour, which gives the mitre.
        // With a top of 2 and a left of 3, the outer top left lies at (-3, -2) from the inner one.
        // A neighbour without width adds nothing, and the end is cut square.
        for (const Vector2f& position : {corners[edge], corners[edge] + outward[edge] + outward[previous],
                                         corners[next], corners[next] + outward[edge] + outward[next]})
            geometry->GetVertices().push_back({position, colour, Vector2f(0, 0)});
        // Two triangles that share the diagonal from vertex 0, inner at the start, to vertex 3,
        // outer at the end. The indices count from first, since earlier edges and boxes have
        // vertices in the same geometry.
        for (int corner : {0, 3, 1, 0, 2, 3})
            geometry->GetIndices().push_back(static_cast<unsigned short>(first + corner));
    }
}

} // namespace Folio::Core
