#include "document/text/FontEffects.h"

#include "document/style/PropertyDefinition.h"
#include "document/style/PropertyDictionary.h"
#include "document/text/ConvolutionFilter.h"
#include "document/text/FontGlyph.h"
#include "document/values/Log.h"
#include "document/values/Math.h"

#include <algorithm>
#include <cmath>

namespace Folio::Core {
namespace {

constexpr float behind_text = -1;

// The time to make an outline grows with the fourth power of its width.
constexpr int widest_outline = 20, farthest_shadow = 10000;

int WholeNumber(const PropertyDictionary& properties, const char* name, int limit)
{
    const Property* property = properties.GetProperty(name);
    const int number = property ? Math::RealToInteger(property->Get<float>()) : 0;
    const int used = std::clamp(number, -limit, limit);
    if (used != number)
        Log::Message(Log::Warning, "The %s of a font effect is limited to %d.", name, used);
    return used;
}

} // namespace

// Shadow

FontEffectShadow::FontEffectShadow(const Vector2i& offset) : offset(offset)
{
    SetZIndex(behind_text);
}

bool FontEffectShadow::GetGlyphMetrics(Vector2i& origin, Vector2i&, const FontGlyph&) const
{
    origin += offset;
    return true;
}

FontEffectShadowInstancer::FontEffectShadowInstancer()
{
    RegisterProperty("offset-x", "0").AddParser("length");
    RegisterProperty("offset-y", "0").AddParser("length");
    RegisterShorthand("offset", "offset-x, offset-y");
}

FontEffect* FontEffectShadowInstancer::InstanceFontEffect(const String&, const PropertyDictionary& properties)
{
    return new FontEffectShadow(Vector2i(WholeNumber(properties, "offset-x", farthest_shadow),
                                         WholeNumber(properties, "offset-y", farthest_shadow)));
}

// Outline

FontEffectOutline::FontEffectOutline(int width) : width(static_cast<float>(width))
{
    SetZIndex(behind_text);
}

bool FontEffectOutline::GetGlyphMetrics(Vector2i& origin, Vector2i& dimensions, const FontGlyph& glyph) const
{
    if (dimensions.x * dimensions.y < 1)
        return false;
    const int reach = GetReach(glyph);
    origin -= Vector2i(reach, reach);
    dimensions += Vector2i(reach, reach);
    return true;
}

void FontEffectOutline::GenerateGlyphTexture(unsigned char* destination_data, Vector2i destination_dimensions,
                                             int destination_stride, const FontGlyph& glyph) const
{
    const int reach = GetReach(glyph);
    ConvolutionFilter brush;
    brush.Initialise(reach, ConvolutionFilter::MAXIMUM);
    for (int y = -reach; y <= reach; ++y) {
        for (int x = -reach; x <= reach; ++x) {
            const float distance = std::sqrt(static_cast<float>(x * x + y * y));
            brush[y + reach][x + reach] = std::clamp(width * glyph.resolution + 1 - distance, 0.0f, 1.0f);
        }
    }
    brush.Run(destination_data, destination_dimensions, destination_stride, glyph.bitmap.get(), glyph.bitmap_size,
              Vector2i(reach, reach));
}

int FontEffectOutline::GetReach(const FontGlyph& glyph) const
{
    return Math::RoundUp(width * glyph.resolution);
}

FontEffectOutlineInstancer::FontEffectOutlineInstancer()
{
    RegisterProperty("width", "1").AddParser("length");
}

FontEffect* FontEffectOutlineInstancer::InstanceFontEffect(const String&, const PropertyDictionary& properties)
{
    const int width = WholeNumber(properties, "width", widest_outline);
    return width < 1 ? nullptr : new FontEffectOutline(width);
}

// None

FontEffect* FontEffectNoneInstancer::InstanceFontEffect(const String&, const PropertyDictionary&)
{
    return new FontEffectNone;
}

} // namespace Folio::Core
