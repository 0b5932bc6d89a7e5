#pragma once

#include "platform/package/Value.h"

#include <optional>

/// Property lists as bytes, XML or binary. A text that XML cannot carry is written as data and reads as text again.
namespace pelio2d {

/// Nothing for damaged bytes.
std::optional<Value> readPropertyList(const std::string& bytes);
std::string writePropertyList(const Value& value);

} // namespace pelio2d
