#pragma once

#include <vector>

namespace keycodes {

/// What a key types, as UTF-16: one unit, or none.
///
/// Offered to other books; the sample book doesn't use it.
std::vector<unsigned short> getText(const int& code);

} // namespace keycodes
