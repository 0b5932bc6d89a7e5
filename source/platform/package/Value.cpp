/*
 * Reads and changes a variant leniently: each accessor looks at the kind it holds, converts what
 * it can and otherwise gives a neutral result. Numbers, flags and texts meet in `asFloat`, to
 * which the readers of flags and integers turn when they find no more direct answer. Failed
 * lookups share one constant empty value, so lookups can be chained without checks.
 */
#include "platform/package/Value.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace pelio2d {
namespace {

/// Made on first use: static objects of other files may read values before this one is set up.
const Value& emptyValue()
{
    static const Value value;
    return value;
}

// `to_chars` ignores the locale and writes the shortest digits that read back as the same number.
// Neither a 64-bit integer nor a double needs more than 32 characters.
template <class Number>
std::string written(Number number)
{
    char digits[32];
    return {digits, std::to_chars(digits, digits + sizeof digits, number).ptr};
}

// The whole text must be the number: "12px", " 12" and "" fail. `number` may have been written
// even then, so callers use it only after true.
template <class Number>
bool converts(const std::string& text, Number& number)
{
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, number);
    return result.ec == std::errc() && result.ptr == end;
}

int64_t truncated(double number)
{
    // The limits themselves do not fit a double exactly, and an overflowing cast is undefined.
    constexpr double bound = 9.2e18;
    // Cuts toward zero, so -2.7 gives -2; infinities end at the bound.
    return std::isnan(number) ? 0 : int64_t(std::min(std::max(number, -bound), bound));
}

} // namespace

bool Value::asBool() const
{
    if (const auto* flag = std::get_if<bool>(&content))
        return *flag;
    if (const auto* text = std::get_if<std::string>(&content); text && *text == "true")
        return true;
    // Other texts count as numbers: "0.5" is true, while "0" and "yes" are false.
    return asFloat() != 0;
}

int64_t Value::asInt() const
{
    if (const auto* integer = std::get_if<int64_t>(&content))
        return *integer;
    int64_t integer = 0;
    // Integers in text are read directly, since a double would turn "9007199254740993" into
    // ...992. "2.7" fails here and becomes 2 by way of `asFloat`.
    if (const auto* text = std::get_if<std::string>(&content); text && converts(*text, integer))
        return integer;
    return truncated(asFloat());
}

// `kind` is the variant's index cast to `Kind`, so each `std::get` fits its case only while the
// enumeration and the variant's types keep the same order.
double Value::asFloat() const
{
    double number = 0;
    switch (kind()) {
    case Kind::Bool:
        return std::get<bool>(content);
    case Kind::Integer:
        return double(std::get<int64_t>(content));
    case Kind::Real:
        return std::get<double>(content);
    case Kind::Text:
        return converts(std::get<std::string>(content), number) ? number : 0;
    default:
        return 0;
    }
}

std::string Value::asText() const
{
    switch (kind()) {
    case Kind::Bool:
        // Digits rather than words, so the text reads back correctly as a flag and as a number.
        return std::get<bool>(content) ? "1" : "0";
    case Kind::Integer:
        return written(std::get<int64_t>(content));
    case Kind::Real:
        return written(std::get<double>(content));
    case Kind::Text:
        return std::get<std::string>(content);
    default:
        return {};
    }
}

bool Value::has(const std::string& key) const
{
    const auto* map = std::get_if<Map>(&content);
    return map && map->count(key);
}

const Value& Value::operator[](const std::string& key) const
{
    const auto* map = std::get_if<Map>(&content);
    if (!map)
        return emptyValue();
    const auto found = map->find(key);
    return found == map->end() ? emptyValue() : found->second;
}

const Value& Value::operator[](size_t index) const
{
    const auto* list = std::get_if<List>(&content);
    // A negative `int` index arrives as a huge `size_t` and so also gives the empty value.
    return list && index < list->size() ? (*list)[index] : emptyValue();
}

std::vector<std::string> Value::keys() const
{
    std::vector<std::string> names;
    if (const auto* map = std::get_if<Map>(&content))
        for (const auto& entry : *map)
            names.push_back(entry.first);
    return names;
}

size_t Value::size() const
{
    if (const auto* list = std::get_if<List>(&content))
        return list->size();
    const auto* map = std::get_if<Map>(&content);
    return map ? map->size() : 0;
}

// Whatever else was held, such as a text or a list, is dropped. An existing key gets the new
// value.
void Value::set(const std::string& key, Value value)
{
    if (kind() != Kind::Map)
        content = Map();
    std::get<Map>(content)[key] = std::move(value);
}

void Value::append(Value value)
{
    if (kind() != Kind::List)
        content = List();
    std::get<List>(content).push_back(std::move(value));
}

} // namespace pelio2d
