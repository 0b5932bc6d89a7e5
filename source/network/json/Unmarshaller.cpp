/*
 * Hands the stream's buffer to a Reader, which fills the given struct or a new one from the pool.
 */
#include "network/json/Unmarshaller.h"

#include "network/json/Reader.h"

namespace json {

Unmarshaller::Unmarshaller(std::istream& source) : stream(source.rdbuf()) {}

Struct& Unmarshaller::unmarshall(Pool& pool, Struct& target)
{
    Reader(*stream.rdbuf(), pool, target).read();
    return target;
}

const Value& Unmarshaller::unmarshall(Pool& pool)
{
    return unmarshall(pool, pool.Struct());
}

} // namespace json
