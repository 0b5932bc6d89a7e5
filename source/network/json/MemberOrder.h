#pragma once

#include "network/json/Value.h"

#include <string_view>

namespace json {

/// A member as the text names it. The key lies where it was read.
struct FoundMember {
    std::string_view key;
    const Value* value;
};

/// The members in byte order of their keys. Raises `key_error` when a key stands there twice.
std::vector<Member> inKeyOrder(const std::vector<FoundMember>& members);

} // namespace json
