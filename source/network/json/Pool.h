#pragma once

#include "network/json/Arena.h"
#include "network/json/Value.h"

#include <iosfwd>

namespace json {

/// Makes values, and frees them all at its end.
class Pool {
public:
    Pool() = default;
    Pool(const Pool&) = delete;
    Pool& operator=(const Pool&) = delete;
    ~Pool();

    json::Array& Array();
    json::Struct& Struct();
    const json::Bool& Bool(bool value);
    const json::Double& Double(double value);
    const json::Int& Int(long long value);
    const json::String& String(const char* bytes, unsigned length);
    const json::String& String(const char* text);
    const json::String& String(std::string text);
    const json::Null& Null() const { return json::Null::instance(); }

    /// Destroys one value of this pool, not its members. Other values are left alone.
    void free(const Value& value);

    /// Read one document, as `Unmarshaller` does.
    const json::Struct& unmarshall(std::istream& stream);
    const json::Struct& unmarshall(const std::string& text);

    /// Write one, as `Marshaller` does.
    void marshall(std::ostream& stream, const json::Struct& value) const;
    std::string marshall(const json::Struct& value) const;

private:
    template <class Kind, class... Arguments>
    Kind& make(Arguments&&... arguments);

    Arena arena;
    Value* newest = nullptr;
};

} // namespace json
