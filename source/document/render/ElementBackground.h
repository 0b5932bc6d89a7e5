#pragma once

#include "document/render/Geometry.h"

namespace Folio::Core {

class Box;
class Element;

/// The coloured area behind an element, one quad for each of its boxes, made again only after a
/// change of box or colour.
class ElementBackground {
public:
    explicit ElementBackground(Element* element);

    void RenderBackground();
    void DirtyBackground();
    /// Nothing to draw until the next change.
    bool IsEmpty() const { return !background_dirty && geometry.IsEmpty(); }

    /// Gives the compiled geometry back when the element leaves its document.
    void OnDetach();

private:
    void GenerateBackground();
    void GenerateBackground(Vertex*& vertices, unsigned short*& indices, int& index_offset, const Box& box,
                            const Colourb& colour);

    Element* element;
    Geometry geometry;
    bool background_dirty = true;
};

} // namespace Folio::Core
