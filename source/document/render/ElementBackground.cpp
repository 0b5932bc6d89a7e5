/*
 * Draws the background colour of an element as quads that are kept between frames. DirtyBackground
 * only sets a flag, and the next RenderBackground rebuilds the geometry before drawing it at the
 * padding offset.
 */
#include "document/render/ElementBackground.h"

#include "document/elements/Element.h"
#include "document/layout/Box.h"
#include "document/render/Geometry.h"
#include "document/style/StyleNames.h"

#include <utility>

namespace Folio::Core {

ElementBackground::ElementBackground(Element* element) : element(element) {}

ElementBackground::~ElementBackground() = default;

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
    // Pages are coloured for a background that has its alpha in its channels and is blended by it once more.
    auto colour = element->GetProperty<Colourb>(BACKGROUND_COLOR);
    // The product is a float, so the division by 255 loses nothing: alpha 51 at opacity 1 gives a
    // factor of 0.2.
    colour *= element->GetProperty<float>(OPACITY) * colour.alpha / 255;

    geometry.reset();
    // A colour that ends up with no alpha skips the loop. Geometry then stays null, and IsEmpty
    // can report that there is nothing to draw.
    for (int i = 0; colour.alpha > 0 && i < element->GetNumBoxes(); ++i) {
        const Box& box = element->GetBox(i);
        const Vector2f size = box.GetSize(Box::PADDING);
        if (size.x <= 0 || size.y <= 0)
            continue;
        if (!geometry)
            geometry = std::make_unique<Geometry>(element);
        geometry->AddQuad(box.GetOffset(), size, colour);
    }
}

} // namespace Folio::Core
