#pragma once

#include "document/text/Font.h"
#include "document/values/Colour.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"
#include "document/values/Types.h"
#include "document/values/Vector2.h"
#include "document/values/WString.h"

#include <map>
#include <vector>

namespace Folio::Core {

class FontEffect;
class Geometry;

/// One font face at one size, for one set of characters. Measures text and turns it into quads.
///
/// Everything it answers is in document units.
class FontFaceHandle : public ReferenceCountable {
public:
    FontFaceHandle();
    ~FontFaceHandle() noexcept(false) override;

    int GetSize() const { return size; }
    int GetCharacterWidth() const { return character_width; }
    int GetXHeight() const { return x_height; }
    int GetLineHeight() const { return line_height; }
    /// From the bottom of a line up to the baseline.
    int GetBaseline() const { return baseline; }

    /// The text with the face's ligatures.
    WString Subst(const WString& string) const;
    int GetStringWidth(const WString& string, word prior_character = 0) const;

    /// Appends a line of text, whose left end on the baseline is given. Answers its width.
    int GenerateString(std::vector<Geometry>& geometry, const WString& string, const Vector2f& position,
                       const Colourb& colour, int layer_configuration_index, bool right_to_left) const;
    /// The effects that are drawn with a text, as a number for `GenerateString`; 0 draws the text alone.
    int GenerateLayerConfiguration(const std::map<String, FontEffect*>& font_effects);

protected:
    void OnReferenceDeactivate() override;

private:
    int size = 0;
    int character_width = 0;
    int x_height = 0;
    int line_height = 0;
    int baseline = 0;
};

} // namespace Folio::Core
