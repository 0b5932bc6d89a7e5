#pragma once

#include "document/values/WString.h"

namespace fribidixx {

/// Prepares a text for a renderer that draws one glyph a character: Arabic letters take the form that their
/// neighbours ask for, Lam and Alef join, and brackets between right-to-left letters are mirrored.
///
/// The characters stay in reading order. A line that runs from right to left is drawn that way.
Folio::Core::WString shape(const Folio::Core::WString& text);

} // namespace fribidixx
