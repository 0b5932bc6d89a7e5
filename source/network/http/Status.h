#pragma once

#include <string>

namespace httpclient {

/// The status code of a reply. It compares as its number: `client.status() == 200`.
class Status {
public:
    using Value = int;

    explicit Status(Value value) : value(value) {}

    operator Value() const { return value; }
    /// The reason phrase, or "Unknown".
    operator std::string() const;

private:
    Value value;
};

} // namespace httpclient
