#pragma once

#include "network/json/Error.h"

#include <boost/container/flat_map.hpp>
#include <string>
#include <type_traits>
#include <vector>

/// JSON values that belong to a pool.
///
/// Scalars never change; arrays and structs grow. A container does not own what it holds, so one value may stand
/// in many places, and must not be used after its pool is gone. A pool and its values serve one thread at a time.
namespace json {

class Array;
class Pool;
class Struct;

enum class Type : unsigned char { Array, Bool, Double, Int, Null, String, Struct };

class Value {
public:
    Value() = default;
    Value(const Value&) {}
    Value& operator=(const Value&) { return *this; }
    virtual ~Value() = 0;

    virtual Type type() const = 0;
    virtual bool isNull() const { return false; }
    std::string typeName() const;

    /// Conversions, each as the function of `cast`. The narrow integers keep the low bits.
    operator bool() const;
    operator double() const;
    operator long long() const;
    operator unsigned long long() const;
    operator int() const;
    operator unsigned int() const;
    operator const std::string&() const;

    /// A member of a struct, or null.
    const Value* get(const std::string& key) const;
    const Value& get_(const std::string& key) const;
    const Value& get_(unsigned index) const;

private:
    friend class Pool;
    /// The values of a pool form a chain, so that one can leave it without a search.
    Pool* owner = nullptr;
    Value* previous = nullptr;
    Value* next = nullptr;
};

/// Each raises `bad_cast`, which names both kinds, for what does not convert.
namespace cast {

const json::Array& Array(const Value& value);
const json::Struct& Struct(const Value& value);
/// Of texts only.
const std::string& String(const Value& value);
/// Also from the texts "true" and "false".
bool Bool(const Value& value);
/// Also from integers and from texts.
double Double(const Value& value);
/// Also from texts that hold a 32-bit integer, but not from doubles.
long long Int(const Value& value);

} // namespace cast

class Null final : public Value {
public:
    /// Belongs to no pool.
    static const Null& instance();

    Type type() const override { return Type::Null; }
    bool isNull() const override { return true; }
};

class Int final : public Value {
public:
    explicit Int(long long value) : value(value) {}
    Type type() const override { return Type::Int; }
    operator long long() const { return value; }
    operator double() const { return double(value); }

private:
    const long long value;
};

class Double final : public Value {
public:
    explicit Double(double value) : value(value) {}
    Type type() const override { return Type::Double; }
    operator double() const { return value; }

private:
    const double value;
};

class Bool final : public Value {
public:
    explicit Bool(bool value) : value(value) {}
    Type type() const override { return Type::Bool; }
    operator bool() const { return value; }

private:
    const bool value;
};

class String final : public Value, public std::string {
public:
    String(const char* bytes, size_t length) : std::string(bytes, length) {}
    explicit String(const char* text) : std::string(text) {}
    explicit String(std::string text) : std::string(std::move(text)) {}
    Type type() const override { return Type::String; }
};

/// The elements are read through the vector.
class Array final : public Value, public std::vector<const Value*> {
public:
    explicit Array(Pool*) {}
    Type type() const override { return Type::Array; }

    Array& push_back(const Value& value);
    /// Raises `index_error`.
    const Value& operator[](unsigned index) const;
};

using Member = std::pair<std::string, const Value*>;
/// One sorted row instead of a tree: a document is read at once and then only looked up.
using Members = boost::container::flat_map<std::string, const Value*, std::less<std::string>, std::vector<Member>>;

/// The members are read through the map, in byte order of their keys.
class Struct final : public Value, public Members {
public:
    explicit Struct(Pool* pool) : pool(pool) {}
    Type type() const override { return Type::Struct; }

    /// Raises `key_error` for a key that is there already. What is no value yet becomes one of this struct's pool.
    template <class Item>
    Struct& append(std::string key, const Item& item);

    /// Raises `key_error`.
    const Value& operator[](const std::string& key) const;
    const Value& operator[](const char* key) const { return (*this)[std::string(key)]; }
    /// Null when the key is missing.
    const Value* get(const std::string& key) const;
    bool hasKey(const std::string& key) const { return count(key) != 0; }

    /// Keeps its own values for keys that both have.
    Struct& operator+=(const Struct& other);

private:
    Struct& insert(std::string key, const Value& value);

    Pool* pool;
};

const Value& serialize(bool item, Pool* pool);
const Value& serialize(double item, Pool* pool);
const Value& serialize(long long item, Pool* pool);
const Value& serialize(const char* item, Pool* pool);
const Value& serialize(const std::string& item, Pool* pool);
void serialize(float item, Pool* pool) = delete;
void serialize(unsigned long long item, Pool* pool) = delete;
template <class Integer, class = std::enable_if_t<std::is_integral_v<Integer>>>
const Value& serialize(Integer item, Pool* pool)
{
    return serialize(static_cast<long long>(item), pool);
}

/// Assigns the converted value.
template <class Target>
Target& operator%=(Target& target, const Value& value)
{
    if constexpr (std::is_same_v<Target, bool>)
        return target = cast::Bool(value);
    else if constexpr (std::is_same_v<Target, double>)
        return target = cast::Double(value);
    else if constexpr (std::is_integral_v<Target>)
        return target = static_cast<Target>(cast::Int(value));
    else
        return target = cast::String(value);
}

template <class Item>
Struct& Struct::append(std::string key, const Item& item)
{
    if constexpr (std::is_base_of_v<Value, Item>)
        return insert(std::move(key), item);
    else
        return insert(std::move(key), serialize(item, pool));
}

} // namespace json
