#pragma once

#include "document/text/FontFace.h"

#include <algorithm>
#include <list>

namespace Folio::Core {

/// The fonts that go by one name.
class FontFamily {
public:
    void AddFace(FT_FaceRec_* face, Font::Style style, Font::Weight weight, std::unique_ptr<byte[]> data)
    {
        faces.emplace_back(face, style, weight, std::move(data));
    }

    bool HasFace(Font::Style style) const
    {
        return std::any_of(faces.begin(), faces.end(),
                           [style](const FontFace& face) { return face.GetStyle() == style; });
    }

    /// Of the faces in the right style: the first in the right weight, else the last. No other style will do.
    FontFace* FindFace(Font::Style style, Font::Weight weight)
    {
        FontFace* best = nullptr;
        for (FontFace& face : faces) {
            if (face.GetStyle() != style)
                continue;
            best = &face;
            if (face.GetWeight() == weight)
                break;
        }
        return best;
    }

private:
    std::list<FontFace> faces;
};

} // namespace Folio::Core
