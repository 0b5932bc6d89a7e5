/*
 * Parses an element's picture rectangle, checks it, and scales it to texture coordinates. Reading
 * needs no texture, so the result can be kept in texels until the size is known.
 */
#include "document/render/PictureCoords.h"

#include "document/elements/Element.h"
#include "document/values/Log.h"
#include "document/values/Math.h"
#include "document/values/StringUtilities.h"

#include <cstdlib>

namespace Folio::Core {

std::optional<PictureCoords> PictureCoords::Read(const Element& element, float (*number)(const String& text))
{
    if (!element.HasAttribute("coords"))
        return std::nullopt;

    StringList values;
    StringUtilities::ExpandString(values, element.GetAttribute<String>("coords", ""));
    if (values.size() != 4) {
        Log::Message(Log::Warning,
                     "Element '%s' has an invalid 'coords' attribute; coords requires 4 values, found %d.",
                     element.GetAddress().CString(), static_cast<int>(values.size()));
        return std::nullopt;
    }
    const PictureCoords coords{{number(values[0]), number(values[1])}, {number(values[2]), number(values[3])}};
    // No comparison holds for what is not a number.
    if (coords.begin.x >= 0 && coords.begin.y >= 0 && coords.end.x >= coords.begin.x && coords.end.y >= coords.begin.y)
        return coords;
    Log::Message(Log::Warning, "Element '%s' has an invalid 'coords' attribute; invalid coordinate values specified.",
                 element.GetAddress().CString());
    return std::nullopt;
}

// Takes the leading whole number: "12.7" gives 12, and text without a number gives 0, which counts
// as valid.
float PictureCoords::Texels(const String& text)
{
    return static_cast<float>(std::atoi(text.CString()));
}

PictureCoords PictureCoords::PartOf(const Vector2i& texture) const
{
    // A texture that failed to load has size (0, 0); at least 1 avoids dividing by zero. For a 64
    // by 64 texture, 16 to 48 becomes 0.25 to 0.75.
    const Vector2f size(static_cast<float>(Math::Max(texture.x, 1)), static_cast<float>(Math::Max(texture.y, 1)));
    return {{begin.x / size.x, begin.y / size.y}, {end.x / size.x, end.y / size.y}};
}

} // namespace Folio::Core
