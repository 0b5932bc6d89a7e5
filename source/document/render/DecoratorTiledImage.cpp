/*
 * Stretches a single tile over the padding area and, before drawing, rewrites its vertex colours
 * if the opacity of the element has changed.
 */
#include "document/render/DecoratorTiledImage.h"

#include "document/elements/Element.h"
#include "document/style/StyleNames.h"
#include "document/values/Math.h"

namespace Folio::Core {

void DecoratorTiledImage::ArrangeTiles(Element* element, Pieces& pieces) const
{
    PlaceTile(0, element, pieces, {0, 0}, element->GetBox().GetSize(Box::PADDING),
              tiles.front().GetDimensions(element));
}

void DecoratorTiledImage::RenderElement(Element* element, uintptr_t element_data)
{
    Geometry& picture = reinterpret_cast<Pieces*>(element_data)->front();
    const auto alpha = static_cast<unsigned char>(Math::RealToInteger(element->GetProperty<float>(OPACITY) * 255));
    // The vertices get the same alpha, so the first one speaks for the rest. Geometry is released
    // only on a change, so a steady opacity costs one comparison.
    if (!picture.IsEmpty() && picture.GetVertices().front().colour.alpha != alpha) {
        for (Vertex& vertex : picture.GetVertices())
            vertex.colour = Colourb(alpha, alpha, alpha, alpha);
        picture.Release();
    }
    DecoratorTiled::RenderElement(element, element_data);
}

} // namespace Folio::Core
