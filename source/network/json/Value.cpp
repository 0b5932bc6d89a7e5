/*
 * Converts JSON values and looks them up. The conversion operators and lookups of Value go through
 * the functions of `cast`, which compare type() before casting down and raise `bad_cast` on a
 * mismatch. Array and Struct store plain pointers, and the serialize() functions make a scalar in
 * the given pool for Struct::append().
 */
#include "network/json/Value.h"

#include "network/json/Number.h"
#include "network/json/Pool.h"

#include <limits>

namespace json {
namespace {

[[noreturn]] void refuse(const Value& value, const char* target)
{
    throw bad_cast("Invalid cast from " + value.typeName() + " to " + target);
}

template <class Kind>
const Kind& as(const Value& value, Type type, const char* target)
{
    if (value.type() != type)
        refuse(value, target);
    // Only type() vouches for the class here, so a class must not answer with another's code.
    return static_cast<const Kind&>(value);
}

} // namespace

Value::~Value() = default;

std::string Value::typeName() const
{
    // In the order of Type, whose codes are the indexes.
    constexpr const char* names[] = {"Array", "Bool", "Double", "Int", "Null", "String", "Struct"};
    const auto code = size_t(type());
    return code < std::size(names) ? names[code] : "Value";
}

Value::operator bool() const
{
    return cast::Bool(*this);
}

Value::operator double() const
{
    return cast::Double(*this);
}

Value::operator long long() const
{
    return cast::Int(*this);
}

Value::operator unsigned long long() const
{
    return static_cast<unsigned long long>(cast::Int(*this));
}

Value::operator int() const
{
    return static_cast<int>(cast::Int(*this));
}

Value::operator unsigned int() const
{
    return static_cast<unsigned int>(cast::Int(*this));
}

Value::operator const std::string&() const
{
    return cast::String(*this);
}

const Value* Value::get(const std::string& key) const
{
    // Null means a missing key only; a value that is no struct raises `bad_cast`.
    return cast::Struct(*this).get(key);
}

const Value& Value::get_(const std::string& key) const
{
    return cast::Struct(*this)[key];
}

const Value& Value::get_(unsigned index) const
{
    return cast::Array(*this)[index];
}

namespace cast {

const json::Array& Array(const Value& value)
{
    return as<json::Array>(value, Type::Array, "Array");
}

const json::Struct& Struct(const Value& value)
{
    return as<json::Struct>(value, Type::Struct, "Struct");
}

const std::string& String(const Value& value)
{
    // The answer refers to the value itself, so it lasts only as long as that.
    return as<json::String>(value, Type::String, "String");
}

bool Bool(const Value& value)
{
    // The cast picks the conversion of json::Bool; Value's own would call this function again
    // without end.
    if (value.type() == Type::Bool)
        return static_cast<const json::Bool&>(value);
    if (value.type() != Type::String)
        refuse(value, "Bool");
    const std::string& text = String(value);
    if (text != "true" && text != "false")
        refuse(value, "Bool");
    return text == "true";
}

double Double(const Value& value)
{
    double number = 0;
    if (value.type() == Type::Double)
        return static_cast<const json::Double&>(value);
    if (value.type() == Type::Int)
        return static_cast<const json::Int&>(value);
    // A text has to be a number from end to end and within range: "1.5" passes, " 1" and "1e999"
    // are refused.
    if (value.type() != Type::String || !readWhole(String(value), number))
        refuse(value, "Double");
    return number;
}

long long Int(const Value& value)
{
    // Texts are read as `int`, so "3000000000" is refused, and so is "12.0"; an Int value may be
    // larger.
    int number = 0;
    if (value.type() == Type::Int)
        return static_cast<const json::Int&>(value);
    if (value.type() != Type::String || !readWhole(String(value), number))
        refuse(value, "Int");
    return number;
}

} // namespace cast

const Null& Null::instance()
{
    // No pool owns it, so Pool::free() passes it over.
    static const Null null;
    return null;
}

Array& Array::push_back(const Value& value)
{
    std::vector<const Value*>::push_back(&value);
    return *this;
}

const Value& Array::operator[](unsigned index) const
{
    if (index >= size())
        throw index_error("Index out of range");
    return *std::vector<const Value*>::operator[](index);
}

Struct& Struct::insert(std::string key, const Value& value)
{
    // emplace() leaves a member that is there already as it was.
    if (!emplace(std::move(key), &value).second)
        throw key_error("Key already exists");
    return *this;
}

const Value& Struct::operator[](const std::string& key) const
{
    if (const Value* found = get(key))
        return *found;
    throw key_error("Key doesn't exist");
}

const Value* Struct::get(const std::string& key) const
{
    const auto found = find(key);
    return found == end() ? nullptr : found->second;
}

Struct& Struct::operator+=(const Struct& other)
{
    // Only the pointers are copied, so the pool behind the other struct's values must last as long
    // as this struct is used.
    Members::insert(other.begin(), other.end());
    return *this;
}

const Value& serialize(bool item, Pool* pool)
{
    return pool->Bool(item);
}

const Value& serialize(double item, Pool* pool)
{
    return pool->Double(item);
}

const Value& serialize(long long item, Pool* pool)
{
    return pool->Int(item);
}

const Value& serialize(const char* item, Pool* pool)
{
    // Without this overload a literal would become a Bool, since a pointer converts to bool before
    // it converts to std::string.
    return pool->String(item);
}

const Value& serialize(const std::string& item, Pool* pool)
{
    return pool->String(item);
}

} // namespace json
