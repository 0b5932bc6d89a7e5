#pragma once

#include "document/values/Colour.h"
#include "document/values/Vector2.h"

namespace Folio::Core {

/// What the render interface draws, in arrays.
struct Vertex {
    Vector2f position;
    Colourb colour;
    Vector2f tex_coord;
};

} // namespace Folio::Core
