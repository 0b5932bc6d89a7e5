#pragma once

namespace Folio::Core::Font {

// In the order of the keywords of "font-style" and "font-weight".
enum Style { STYLE_NORMAL = 0, STYLE_ITALIC = 1 };
enum Weight { WEIGHT_NORMAL = 0, WEIGHT_BOLD = 1 };

/// Lines that decorate a text.
enum Line { UNDERLINE = 0 };

/// Pixels of the screen in a unit of the documents. Glyphs are drawn at the screen's resolution, and everything that
/// the layout sees is in document units. The host sets it before the first font is used.
inline float scale = 1;
/// Set by the host; texts look the same either way.
inline bool retina = false;

} // namespace Folio::Core::Font
