#pragma once

namespace pypelio {

/// Sizes, colours and rectangles.
void bindValues();

} // namespace pypelio
