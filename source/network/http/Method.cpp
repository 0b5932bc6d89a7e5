#include "network/http/Method.h"

#include <utility>

namespace httpclient {
namespace {

constexpr std::pair<Method::Value, const char*> names[] = {
    {Method::OPTIONS, "OPTIONS"}, {Method::GET, "GET"},       {Method::HEAD, "HEAD"},   {Method::POST, "POST"},
    {Method::PUT, "PUT"},         {Method::DELETE, "DELETE"}, {Method::TRACE, "TRACE"}, {Method::CONNECT, "CONNECT"},
};

} // namespace

Method::Value Method::fromString(const std::string& text)
{
    for (const auto& [method, name] : names)
        if (text == name)
            return method;
    return UNKNOWN;
}

Method::operator std::string() const
{
    for (const auto& [method, name] : names)
        if (method == value)
            return name;
    return "UNKNOWN";
}

} // namespace httpclient
