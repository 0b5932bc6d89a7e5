#pragma once

#include "network/json/Value.h"

#include <iosfwd>

namespace json {

/// Writes a value as compact JSON text in plain ASCII: no blanks, members in key order, everything else escaped.
///
/// Nested values go through the same virtual operation, so a derived writer sees each of them.
class Marshaller {
public:
    explicit Marshaller(std::ostream& stream) : stream(stream) {}
    virtual ~Marshaller() = default;

    /// Raises `json::error` "Invalid UTF-8 data" for a text that ends inside a character.
    virtual void marshall(const Value& value);

private:
    void writeText(const std::string& text);
    void writeDouble(double number);

    std::ostream& stream;
};

} // namespace json
