/*
 * Builds values in arena storage and links them into a chain through `previous` and `next`, with
 * `newest` as its head. The factory methods go through make(), free() takes one value out of the
 * chain, and the destructor walks what is left. Reading and writing are handed to Reader,
 * Unmarshaller and Marshaller.
 */
#include "network/json/Pool.h"

#include "network/json/Marshaller.h"
#include "network/json/Reader.h"
#include "network/json/Unmarshaller.h"

#include <sstream>

namespace json {

Pool::~Pool()
{
    // `newest` moves on before the destructor runs, since the link lies in the value itself.
    while (Value* value = newest) {
        newest = value->previous;
        value->~Value();
    }
}

template <class Kind, class... Arguments>
Kind& Pool::make(Arguments&&... arguments)
{
    // A constructor that throws leaves the chain untouched, as linking comes after it.
    auto* value = new (arena.take(sizeof(Kind))) Kind(std::forward<Arguments>(arguments)...);
    value->owner = this;
    value->previous = newest;
    if (newest)
        newest->next = value;
    newest = value;
    return *value;
}

json::Array& Pool::Array()
{
    return make<json::Array>(this);
}

json::Struct& Pool::Struct()
{
    return make<json::Struct>(this);
}

const json::Bool& Pool::Bool(bool value)
{
    return make<json::Bool>(value);
}

const json::Double& Pool::Double(double value)
{
    return make<json::Double>(value);
}

const json::Int& Pool::Int(long long value)
{
    return make<json::Int>(value);
}

const json::String& Pool::String(const char* bytes, unsigned length)
{
    return make<json::String>(bytes, length);
}

const json::String& Pool::String(const char* text)
{
    return make<json::String>(text);
}

const json::String& Pool::String(std::string text)
{
    return make<json::String>(std::move(text));
}

// Of A, B and C, made in that order, freeing B sets C's `previous` to A and A's `next` to C;
// freeing C makes B the newest.
void Pool::free(const Value& value)
{
    if (value.owner != this)
        return;
    (value.next ? value.next->previous : newest) = value.previous;
    if (value.previous)
        value.previous->next = value.next;
    value.~Value();
}

const json::Struct& Pool::unmarshall(std::istream& stream)
{
    return cast::Struct(Unmarshaller(stream).unmarshall(*this));
}

const json::Struct& Pool::unmarshall(const std::string& text)
{
    json::Struct& document = Struct();
    Reader(text, *this, document).read();
    return document;
}

void Pool::marshall(std::ostream& stream, const json::Struct& value) const
{
    Marshaller(stream).marshall(value);
}

std::string Pool::marshall(const json::Struct& value) const
{
    std::ostringstream text;
    marshall(text, value);
    return text.str();
}

} // namespace json
