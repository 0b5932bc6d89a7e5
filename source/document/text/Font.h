#pragma once

namespace Folio::Core::Font {

// In the order of the keywords of "font-style" and "font-weight".
enum Style { STYLE_NORMAL = 0, STYLE_ITALIC = 1 };
enum Weight { WEIGHT_NORMAL = 0, WEIGHT_BOLD = 1 };

} // namespace Folio::Core::Font
