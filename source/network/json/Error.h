#pragma once

#include <stdexcept>

namespace json {

/// Texts that cannot be read or written.
struct error : std::runtime_error {
    using std::runtime_error::runtime_error;
};

struct index_error : error {
    using error::error;
};

struct key_error : error {
    using error::error;
};

/// A value that is not of the wanted kind, and does not convert.
struct bad_cast : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// For callers that tell a null from other kinds.
///
/// Offered to other books; the sample book doesn't use it.
struct null_error : bad_cast {
    using bad_cast::bad_cast;
};

} // namespace json
