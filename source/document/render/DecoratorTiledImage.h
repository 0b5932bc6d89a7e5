#pragma once

#include "document/render/DecoratorTiled.h"

namespace Folio::Core {

/// One picture, stretched over the padding area. It fades with the element's opacity.
class DecoratorTiledImage : public DecoratorTiled {
public:
    void RenderElement(Element* element, uintptr_t element_data) override;

protected:
    bool CompleteTiles() override { return tiles.front().HasTexture(); }
    void ArrangeTiles(Element* element, Pieces& pieces) const override;
};

} // namespace Folio::Core
