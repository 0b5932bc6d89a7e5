#pragma once

namespace Folio::Core::Font {

// In the order of the keywords of "font-style" and "font-weight".
enum Style { STYLE_NORMAL = 0, STYLE_ITALIC = 1 };
enum Weight { WEIGHT_NORMAL = 0, WEIGHT_BOLD = 1 };

/// Lines that decorate a text.
enum Line { UNDERLINE = 0 };

// The host sets both before the first font is used.

/// Pixels in a unit of the documents, as far as the layout is concerned: advances and line heights are whole numbers of
/// them before they are turned into document units.
inline float scale = 1;
/// Pixels of the screen in a unit of the documents. Glyphs are drawn at this resolution. It is higher than the scale
/// where a wide screen cuts a page at the top and bottom.
inline float resolution = 1;
/// Set by the host; texts look the same either way.
inline bool retina = false;

} // namespace Folio::Core::Font
