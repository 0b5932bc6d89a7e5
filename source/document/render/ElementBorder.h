#pragma once

#include <memory>

namespace Folio::Core {

class Box;
class Element;
class Geometry;

/// The border of an element: a trapezoid for each edge, mitred where two meet, made again only after
/// a change of box, width or colour.
class ElementBorder {
public:
    explicit ElementBorder(Element* element);
    ~ElementBorder();

    void RenderBorder();
    void DirtyBorder();
    /// Nothing to draw until the next change.
    bool IsEmpty() const { return !border_dirty && !geometry; }

private:
    void GenerateBorder();
    void GenerateBorder(const Box& box);

    Element* element;
    std::unique_ptr<Geometry> geometry; // null when there is nothing to draw
    bool border_dirty = true;
};

} // namespace Folio::Core
