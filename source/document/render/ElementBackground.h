#pragma once

#include <memory>

namespace Folio::Core {

class Element;
class Geometry;

/// The coloured area behind an element, one quad for each of its boxes, made again only after a
/// change of box or colour.
class ElementBackground {
public:
    explicit ElementBackground(Element* element);
    ~ElementBackground();

    void RenderBackground();
    void DirtyBackground();
    /// Nothing to draw until the next change.
    bool IsEmpty() const { return !background_dirty && !geometry; }

    /// Gives the compiled geometry back when the element leaves its document.
    void OnDetach();

private:
    void GenerateBackground();

    Element* element;
    std::unique_ptr<Geometry> geometry; // null when there is nothing to draw
    bool background_dirty = true;
};

} // namespace Folio::Core
