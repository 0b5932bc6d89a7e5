#pragma once

#include "network/json/Value.h"

namespace json {

/// Into byte order of the keys.
void sortMembers(std::vector<Member>& members);

} // namespace json
