#pragma once

#include <string>

namespace httpclient {

/// The method of a request.
class Method {
public:
    enum Value : unsigned {
        UNKNOWN = 0,
        OPTIONS = 1,
        GET = 2,
        HEAD = 4,
        POST = 8,
        PUT = 16,
        DELETE = 32,
        TRACE = 64,
        CONNECT = 128,
    };

    Method(Value value) : value(value) {}
    Method(const std::string& text) : value(fromString(text)) {}

    /// Letter case counts; any other text is `UNKNOWN`.
    static Value fromString(const std::string& text);

    operator Value() const { return value; }
    operator std::string() const;

    /// Whether the client sends a body with it.
    bool hasBody() const { return value == POST || value == PUT; }

private:
    Value value;
};

} // namespace httpclient
