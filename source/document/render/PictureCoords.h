#pragma once

#include "document/values/String.h"
#include "document/values/Vector2.h"

#include <optional>

namespace Folio::Core {

class Element;

/// The part of its picture that an element shows: the attribute "coords", as "left, top, right, bottom".
struct PictureCoords {
    Vector2f begin, end;

    /// None without the attribute, and, after a warning, for a value that is no rectangle. The function reads one of
    /// the numbers; a negative one is invalid.
    static std::optional<PictureCoords> Read(const Element& element, float (*number)(const String& text));
    /// Reads whole texels.
    static float Texels(const String& text);

    /// Of texels, as fractions of the texture.
    PictureCoords PartOf(const Vector2i& texture) const;
};

} // namespace Folio::Core
