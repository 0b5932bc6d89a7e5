#include "network/json/Unmarshaller.h"

#include <cstdlib>
#include <functional>
#include <sstream>

namespace {

std::string outcome(json::Pool& pool, const std::function<const json::Struct&()>& read)
{
    try {
        return pool.marshall(read());
    } catch (const std::exception& failure) {
        return failure.what();
    }
}

} // namespace

/// Any bytes are read or refused, and the same from memory as from a stream.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size)
{
    const std::string text(data, size);
    std::istringstream stream(text);
    json::Pool pool;
    const std::string written = outcome(pool, [&]() -> const json::Struct& { return pool.unmarshall(text); });
    if (written != outcome(pool, [&]() -> const json::Struct& { return pool.unmarshall(stream); }))
        std::abort();
    return 0;
}
