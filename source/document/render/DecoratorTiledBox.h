#pragma once

#include "document/render/DecoratorTiled.h"

namespace Folio::Core {

/// A frame of nine pieces over the padding area: corners, which may be missing, edges and a centre. Corners that don't
/// fit shrink, and an edge as broad as its corner shrinks with it, so that the frame stays in one line.
class DecoratorTiledBox : public DecoratorTiled {
protected:
    bool CompleteTiles() override;
    void ArrangeTiles(Element* element, Pieces& pieces) const override;
};

} // namespace Folio::Core
