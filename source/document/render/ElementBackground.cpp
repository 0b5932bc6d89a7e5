#include "document/render/ElementBackground.h"

#include "document/elements/Element.h"
#include "document/layout/Box.h"
#include "document/render/GeometryUtilities.h"
#include "document/style/StyleNames.h"

#include <utility>

namespace Folio::Core {

namespace {

bool HasPaddingArea(const Box& box)
{
    const Vector2f size = box.GetSize(Box::PADDING);
    return size.x > 0 && size.y > 0;
}

/// Pages are coloured for a background that carries its alpha in its channels already and is
/// blended by it once more.
Colourb Premultiplied(const Colourb& colour, float opacity)
{
    const float factor = opacity * colour.alpha / 255;
    const auto scaled = [factor](unsigned char channel) { return static_cast<unsigned char>(channel * factor); };
    return {scaled(colour.red), scaled(colour.green), scaled(colour.blue), scaled(colour.alpha)};
}

} // namespace

ElementBackground::ElementBackground(Element* element) : element(element) {}

void ElementBackground::RenderBackground()
{
    if (std::exchange(background_dirty, false))
        GenerateBackground();
    if (geometry)
        geometry->Render(element->GetAbsoluteOffset(Box::PADDING));
}

void ElementBackground::OnDetach()
{
    if (geometry)
        geometry->Release();
}

void ElementBackground::DirtyBackground()
{
    background_dirty = true;
    element->DirtyBox();
}

void ElementBackground::GenerateBackground()
{
    const auto colour =
        Premultiplied(element->GetProperty<Colourb>(BACKGROUND_COLOR), element->GetProperty<float>(OPACITY));
    int quads = 0;
    if (colour.alpha > 0) {
        for (int i = 0; i < element->GetNumBoxes(); ++i)
            quads += HasPaddingArea(element->GetBox(i));
    }

    if (quads == 0) {
        geometry.reset();
        return;
    }
    if (!geometry)
        geometry = std::make_unique<Geometry>(element);
    geometry->GetVertices().resize(4 * quads);
    geometry->GetIndices().resize(6 * quads);

    Vertex* vertices = geometry->GetVertices().data();
    unsigned short* indices = geometry->GetIndices().data();
    int index_offset = 0;
    for (int i = 0; i < element->GetNumBoxes(); ++i)
        GenerateBackground(vertices, indices, index_offset, element->GetBox(i), colour);
    geometry->Release();
}

void ElementBackground::GenerateBackground(Vertex*& vertices, unsigned short*& indices, int& index_offset,
                                           const Box& box, const Colourb& colour)
{
    if (!HasPaddingArea(box))
        return;
    GeometryUtilities::GenerateQuad(vertices, indices, box.GetOffset(), box.GetSize(Box::PADDING), colour,
                                    index_offset);
    vertices += 4;
    indices += 6;
    index_offset += 4;
}

} // namespace Folio::Core
