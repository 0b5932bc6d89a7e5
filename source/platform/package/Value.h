#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

namespace pelio2d {

/// A value of a property list.
///
/// It forgives: what is missing or does not convert reads as false, 0, "" or the empty value, so callers of
/// settings and attributes need no checks of their own.
class Value {
public:
    enum class Kind { None, Bool, Integer, Real, Text, List, Map };
    using List = std::vector<Value>;
    using Map = std::map<std::string, Value>;

    Value() = default;
    Value(bool value) : content(value) {}
    Value(int value) : content(int64_t(value)) {}
    Value(int64_t value) : content(value) {}
    Value(double value) : content(value) {}
    Value(const char* value) : content(std::string(value)) {}
    Value(std::string value) : content(std::move(value)) {}
    Value(List value) : content(std::move(value)) {}
    Value(Map value) : content(std::move(value)) {}

    Kind kind() const { return Kind(content.index()); }

    bool asBool() const;
    int64_t asInt() const;
    double asFloat() const;
    std::string asText() const;

    bool has(const std::string& key) const;
    /// The empty value for a missing key or index, and when this is no map or list.
    const Value& operator[](const std::string& key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string(key)]; }
    const Value& operator[](size_t index) const;
    const Value& operator[](int index) const { return (*this)[size_t(index)]; }
    /// In alphabetical order.
    std::vector<std::string> keys() const;
    /// Entries of a list or map; otherwise 0.
    size_t size() const;

    /// What is no map or list yet becomes one.
    void set(const std::string& key, Value value);
    void append(Value value);

    bool operator==(const Value& other) const { return content == other.content; }
    bool operator!=(const Value& other) const { return !(*this == other); }

private:
    std::variant<std::monostate, bool, int64_t, double, std::string, List, Map> content;
};

} // namespace pelio2d
