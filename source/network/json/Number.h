#pragma once

#include <string_view>

namespace json {

/// Numbers in the classic locale. True when the whole text is one: an optional sign, and no blanks around it.
bool readWhole(std::string_view text, int& number);
bool readWhole(std::string_view text, double& number);

} // namespace json
