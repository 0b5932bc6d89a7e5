#pragma once

#include "network/json/Pool.h"

#include <istream>

namespace json {

/// Reads one JSON document whose top level is an object, while it arrives.
///
/// A text that breaks the grammar raises `json::error` "Invalid JSON data at line L column C". A number is a Double
/// exactly when it has a point or an exponent; integers are 32-bit in the text. What was read before an error stays
/// in the pool.
///
/// Offered to other books; the sample book doesn't use it.
class Unmarshaller {
public:
    explicit Unmarshaller(std::istream& stream);
    virtual ~Unmarshaller() = default;

    /// The members of the document are appended to `target`.
    virtual Struct& unmarshall(Pool& pool, Struct& target);
    virtual const Value& unmarshall(Pool& pool);

private:
    /// Of our own, so that the caller's stream keeps its state.
    std::istream stream;
};

} // namespace json
