/*
 * Lays out two ends and a centre along one axis, with the same code for both directions: axis is
 * the direction of the row, and 1 - axis is its breadth. The subclasses supply the surface. The
 * vertical one takes the scrolled content as its surface and moves its pieces by the scroll
 * offset.
 */
#include "document/render/DecoratorTiledStrip.h"

#include "document/elements/Element.h"

namespace Folio::Core {

bool DecoratorTiledStrip::CompleteTiles()
{
    return CompletePair(BEGIN, END, mirrored) && tiles[CENTRE].HasTexture();
}

void DecoratorTiledStrip::ArrangeTiles(Element* element, Pieces& pieces) const
{
    const Vector2f surface = GetSurface(element);
    Vector2f sizes[3];
    for (int tile : {BEGIN, END, CENTRE}) {
        sizes[tile] = tiles[tile].GetDimensions(element);
        // This must come before the ends are summed, because fitting a tile to the breadth may
        // also change its length.
        ScaleTileDimensions(sizes[tile], surface[1 - axis], 1 - axis);
    }

    const float ends = sizes[BEGIN][axis] + sizes[END][axis];
    if (surface[axis] < ends) {
        // Ends of 60 and 40 on a length of 50 become 30 and 20, and the centre is left with a
        // length of 0.
        for (int tile : {BEGIN, END})
            sizes[tile][axis] *= surface[axis] / ends;
    }

    Vector2f centre_origin(0, 0), end_origin(0, 0), centre_surface = sizes[CENTRE];
    centre_origin[axis] = sizes[BEGIN][axis];
    end_origin[axis] = surface[axis] - sizes[END][axis];
    centre_surface[axis] = end_origin[axis] - centre_origin[axis];
    PlaceTile(BEGIN, element, pieces, {0, 0}, sizes[BEGIN], sizes[BEGIN]);
    PlaceTile(CENTRE, element, pieces, centre_origin, centre_surface, sizes[CENTRE]);
    PlaceTile(END, element, pieces, end_origin, sizes[END], sizes[END]);
}

Vector2f DecoratorTiledHorizontal::GetSurface(Element* element) const
{
    return element->GetBox().GetSize(Box::PADDING);
}

Vector2f DecoratorTiledVertical::GetSurface(Element* element) const
{
    return {element->GetScrollWidth(), element->GetScrollHeight()};
}

void DecoratorTiledVertical::RenderElement(Element* element, uintptr_t element_data)
{
    // The pieces are laid out from the top of the scrolled content. After scrolling down by 30
    // they must be drawn 30 higher to move with it.
    const Vector2f scrolled(element->GetScrollLeft(), element->GetScrollTop());
    RenderPieces(*reinterpret_cast<Pieces*>(element_data), element->GetAbsoluteOffset(Box::PADDING) - scrolled);
}

} // namespace Folio::Core
