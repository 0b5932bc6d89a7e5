#include "document/text/FontEffect.h"

#include "document/text/FontDatabase.h"
#include "document/text/FontEffectInstancer.h"

namespace Folio::Core {

FontEffect::FontEffect() = default;

bool FontEffect::HasUniqueTexture() const
{
    return false;
}

bool FontEffect::GetGlyphMetrics(Vector2i&, Vector2i&, const FontGlyph&) const
{
    return false;
}

void FontEffect::GenerateGlyphTexture(unsigned char*, Vector2i, int, const FontGlyph&) const {}

void FontEffect::OnReferenceDeactivate()
{
    FontDatabase::ReleaseFontEffect(this);
    if (instancer)
        instancer->ReleaseFontEffect(this);
}

} // namespace Folio::Core
