/*
 * Takes a URL apart from left to right in the constructor and throws at the first part that does
 * not fit, so a finished object holds checked parts.
 */
#include "network/http/Uri.h"

#include "network/http/Error.h"
#include "network/http/Syntax.h"

#include <algorithm>

namespace httpclient {
namespace {

void require(bool isValid)
{
    if (!isValid)
        throw Error("Invalid URI");
}

} // namespace

Uri::Uri(const std::string& url)
{
    require(std::none_of(url.begin(), url.end(), isControlOrSpace));

    constexpr std::string_view separator = "://";
    const size_t schemeEnd = url.find(separator);
    const std::string scheme = url.substr(0, schemeEnd);
    // Without a separator `scheme` is the whole text, so "http" alone would pass the second test.
    require(schemeEnd != url.npos && (scheme == "http" || scheme == "https"));
    isSecure = scheme == "https";

    const size_t hostStart = schemeEnd + separator.size(), pathStart = url.find('/', hostStart);
    require(pathStart != url.npos);
    pathText = url.substr(pathStart);

    const std::string hostAndPort = url.substr(hostStart, pathStart - hostStart);
    const size_t colon = hostAndPort.find(':');
    hostName = hostAndPort.substr(0, colon);
    const std::optional<uint16_t> port =
        colon == hostAndPort.npos ? defaultPort() : parseDigits<uint16_t>(hostAndPort.substr(colon + 1));
    require(port.has_value());
    portNumber = *port;
}

std::string Uri::authority() const
{
    return portNumber == defaultPort() ? hostName : hostName + ":" + std::to_string(portNumber);
}

} // namespace httpclient
