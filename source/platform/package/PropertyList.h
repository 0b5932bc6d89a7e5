#pragma once

#include "platform/package/Value.h"

#include <optional>

/// XML property lists as bytes. A text that XML cannot carry is written as data; data reads as text.
namespace pelio2d {

/// Nothing for damaged bytes.
std::optional<Value> readPropertyList(const std::string& bytes);
std::string writePropertyList(const Value& value);

} // namespace pelio2d
