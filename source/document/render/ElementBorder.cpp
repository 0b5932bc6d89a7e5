#include "document/render/ElementBorder.h"

#include "document/elements/Element.h"
#include "document/layout/Box.h"
#include "document/style/StyleNames.h"

#include <utility>

namespace Folio::Core {

namespace {

constexpr Box::Edge EDGES[] = {Box::TOP, Box::RIGHT, Box::BOTTOM, Box::LEFT};

Colourb Faded(const Colourb& colour, float opacity)
{
    const auto scaled = [opacity](unsigned char channel) { return static_cast<unsigned char>(channel * opacity); };
    return {scaled(colour.red), scaled(colour.green), scaled(colour.blue), scaled(colour.alpha)};
}

} // namespace

ElementBorder::ElementBorder(Element* element) : element(element) {}

void ElementBorder::RenderBorder()
{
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
    int quads = 0;
    for (int i = 0; i < element->GetNumBoxes(); ++i) {
        for (Box::Edge edge : EDGES)
            quads += element->GetBox(i).GetEdge(Box::BORDER, edge) > 0;
    }

    if (quads == 0) {
        geometry.reset();
        return;
    }
    if (!geometry)
        geometry = std::make_unique<Geometry>(element);
    geometry->GetVertices().resize(4 * quads);
    geometry->GetIndices().resize(6 * quads);

    const float opacity = element->GetProperty<float>(OPACITY);
    Colourb colours[4];
    const String* const names[] = {&BORDER_TOP_COLOR, &BORDER_RIGHT_COLOR, &BORDER_BOTTOM_COLOR, &BORDER_LEFT_COLOR};
    for (Box::Edge edge : EDGES)
        colours[edge] = Faded(element->GetProperty<Colourb>(*names[edge]), opacity);

    Vertex* vertices = geometry->GetVertices().data();
    unsigned short* indices = geometry->GetIndices().data();
    int index_offset = 0;
    for (int i = 0; i < element->GetNumBoxes(); ++i)
        GenerateBorder(vertices, indices, index_offset, element->GetBox(i), colours);
    geometry->Release();
}

void ElementBorder::GenerateBorder(Vertex*& vertices, unsigned short*& indices, int& index_offset, const Box& box,
                                   const Colourb* colours)
{
    // Clockwise from the top left, so that edge i runs from corner i to the next one.
    const Vector2f start = box.GetPosition(Box::PADDING);
    const Vector2f end = start + box.GetSize(Box::PADDING);
    const Vector2f corners[] = {start, Vector2f(end.x, start.y), end, Vector2f(start.x, end.y)};
    const Vector2f outward[] = {
        Vector2f(0, -box.GetEdge(Box::BORDER, Box::TOP)), Vector2f(box.GetEdge(Box::BORDER, Box::RIGHT), 0),
        Vector2f(0, box.GetEdge(Box::BORDER, Box::BOTTOM)), Vector2f(-box.GetEdge(Box::BORDER, Box::LEFT), 0)};

    for (Box::Edge edge : EDGES) {
        if (box.GetEdge(Box::BORDER, edge) <= 0)
            continue;

        const int previous = (edge + 3) % 4;
        const int next = (edge + 1) % 4;
        const Vector2f positions[] = {corners[edge], corners[edge] + outward[edge] + outward[previous], corners[next],
                                      corners[next] + outward[edge] + outward[next]};
        for (const Vector2f& position : positions)
            *vertices++ = {position, colours[edge], Vector2f(0, 0)};
        for (int corner : {0, 3, 1, 0, 2, 3})
            *indices++ = static_cast<unsigned short>(index_offset + corner);
        index_offset += 4;
    }
}

} // namespace Folio::Core
