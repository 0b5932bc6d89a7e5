#pragma once

#include "document/values/Vector2.h"

#include <boost/container/small_vector.hpp>

class OpenType;
struct FT_Size_Metrics_;

namespace Folio::Core {

class FontGlyph;

/// Puts accents and vowel signs on the letter before them, one after the other.
///
/// The font's tables say where. Some fonts have no entry for joined Arabic letters, or for ligatures: there the mark is
/// centred on the letter and moved until they don't overlap. A second mark is placed beyond the first.
class MarkPlacer {
public:
    MarkPlacer(const OpenType& open_type, const FT_Size_Metrics_& size) : open_type(open_type), size(size) {}

    void SetLetter(const FontGlyph& new_letter)
    {
        letter = &new_letter;
        taken.clear();
    }
    bool HasLetter() const { return letter != nullptr; }
    /// From the pen of the letter to that of the mark, in pixels of the screen.
    Vector2f Place(const FontGlyph& mark);

private:
    struct Area {
        Area(const FontGlyph& glyph, const Vector2f& pen);

        bool Covers(const Area& other) const;
        Vector2f GetMiddle() const { return (begin + end) * 0.5f; }

        Vector2f begin;
        Vector2f end;
    };

    const OpenType& open_type;
    const FT_Size_Metrics_& size;
    const FontGlyph* letter = nullptr;
    boost::container::small_vector<Area, 4> taken; // by the marks of the letter
};

} // namespace Folio::Core
