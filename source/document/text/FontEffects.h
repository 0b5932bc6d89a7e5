#pragma once

#include "document/text/FontEffect.h"
#include "document/text/FontEffectInstancer.h"

namespace Folio::Core {

/// The glyphs once more, moved, behind the text.
class FontEffectShadow : public FontEffect {
public:
    explicit FontEffectShadow(const Vector2i& offset);
    bool GetGlyphMetrics(Vector2i& origin, Vector2i& dimensions, const FontGlyph& glyph) const override;

private:
    Vector2i offset;
};

/// The glyphs widened by a round brush, behind the text. The width counts in document units, and so is the same on
/// every screen.
class FontEffectOutline : public FontEffect {
public:
    explicit FontEffectOutline(int width);
    bool HasUniqueTexture() const override { return true; }
    bool GetGlyphMetrics(Vector2i& origin, Vector2i& dimensions, const FontGlyph& glyph) const override;
    void GenerateGlyphTexture(unsigned char* destination_data, Vector2i destination_dimensions, int destination_stride,
                              const FontGlyph& glyph) const override;

private:
    /// The whole pixels around the glyph that the brush colours.
    int GetReach(const FontGlyph& glyph) const;

    float width;
};

/// Draws nothing, and so takes away an effect that an ancestor declares under the same name.
class FontEffectNone : public FontEffect {};

// Lengths of effects count as pixels, whatever their unit.

class FontEffectShadowInstancer : public FontEffectInstancer {
public:
    FontEffectShadowInstancer();
    FontEffect* InstanceFontEffect(const String& name, const PropertyDictionary& properties) override;
};

class FontEffectOutlineInstancer : public FontEffectInstancer {
public:
    FontEffectOutlineInstancer();
    /// Null for an outline of less than a pixel.
    FontEffect* InstanceFontEffect(const String& name, const PropertyDictionary& properties) override;
};

class FontEffectNoneInstancer : public FontEffectInstancer {
public:
    FontEffect* InstanceFontEffect(const String& name, const PropertyDictionary& properties) override;
};

} // namespace Folio::Core
