#pragma once

#include "document/render/DecoratorTiled.h"

namespace Folio::Core {

/// Three pieces in a row along one axis: an end, the other end, and a centre that fills what is between them. All are
/// scaled to the breadth of the surface, and the ends shrink when they don't fit.
class DecoratorTiledStrip : public DecoratorTiled {
protected:
    enum TileIndex { BEGIN, END, CENTRE };

    DecoratorTiledStrip(int axis, Tile::Orientation mirrored) : axis(axis), mirrored(mirrored) {}

    bool CompleteTiles() override;
    void ArrangeTiles(Element* element, Pieces& pieces) const override;
    virtual Vector2f GetSurface(Element* element) const = 0;

private:
    int axis; // 0 for x, 1 for y
    Tile::Orientation mirrored;
};

/// Left end, right end and centre, over the padding area.
class DecoratorTiledHorizontal : public DecoratorTiledStrip {
public:
    DecoratorTiledHorizontal() : DecoratorTiledStrip(0, Tile::MIRRORED_HORIZONTALLY) {}

protected:
    Vector2f GetSurface(Element* element) const override;
};

/// Top, bottom and centre. This kind covers everything that the element scrolls, and scrolls along.
class DecoratorTiledVertical : public DecoratorTiledStrip {
public:
    DecoratorTiledVertical() : DecoratorTiledStrip(1, Tile::MIRRORED_VERTICALLY) {}
    void RenderElement(Element* element, uintptr_t element_data) override;

protected:
    Vector2f GetSurface(Element* element) const override;
};

} // namespace Folio::Core
