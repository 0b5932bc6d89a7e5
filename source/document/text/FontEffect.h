#pragma once

#include "document/values/Colour.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"
#include "document/values/Vector2.h"

namespace Folio::Core {

class FontEffectInstancer;
class FontGlyph;

/// An extra layer of glyphs behind or before a text: a shadow, an outline. Elements whose style
/// declares the same effect share one.
class FontEffect : public ReferenceCountable {
public:
    FontEffect();

    /// Whether the layer draws glyphs of its own instead of the face's.
    virtual bool HasUniqueTexture() const;
    /// Changes place and size of a glyph for this layer; false when the layer doesn't show it.
    virtual bool GetGlyphMetrics(Vector2i& origin, Vector2i& dimensions, const FontGlyph& glyph) const;
    virtual void GenerateGlyphTexture(unsigned char* destination_data, Vector2i destination_dimensions,
                                      int destination_stride, const FontGlyph& glyph) const;

    const String& GetName() const { return name; }
    const Colourb& GetColour() const { return colour; }
    void SetColour(const Colourb& colour) { this->colour = colour; }
    /// Below 0 is behind the text.
    float GetZIndex() const { return z_index; }
    void SetZIndex(float z_index) { this->z_index = z_index; }
    int GetSpecificity() const { return specificity; }
    void SetSpecificity(int specificity) { this->specificity = specificity; }
    /// Effects of one kind with equal keys draw equal glyphs.
    const String& GetGenerationKey() const { return generation_key; }

protected:
    void OnReferenceDeactivate() override;

private:
    friend class Factory;

    FontEffectInstancer* instancer = nullptr;
    String name;
    Colourb colour{255, 255, 255, 255};
    float z_index = 0;
    int specificity = -1;
    String generation_key;
};

} // namespace Folio::Core
