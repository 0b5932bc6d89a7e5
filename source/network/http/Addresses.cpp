#include "network/http/Addresses.h"

#include "network/http/Error.h"
#include "network/http/Uri.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "platform/package/PropertyList.h"

#include <arpa/inet.h>

namespace zu {
namespace {

constexpr const char* fileName = "zuother/addresses.plist";

enum class PlainHttp { Never, ToLoopback, Anywhere };

bool isLoopback(const std::string& host)
{
    in_addr address{};
    return host == "localhost" ||
           (inet_pton(AF_INET, host.c_str(), &address) == 1 && ntohl(address.s_addr) >> 24 == IN_LOOPBACKNET);
}

std::string serviceUrl(const pelio2d::Value& addresses, const char* key, PlainHttp plain)
{
    const std::string url = addresses[key].asText();
    try {
        const httpclient::Uri uri(url + "/");
        if (uri.secure() || plain == PlainHttp::Anywhere || (plain == PlainHttp::ToLoopback && isLoopback(uri.host())))
            return url;
        pelio2d::logError("%s: \"%s\" must be an https URL", fileName, key);
    } catch (const httpclient::Error&) {
        pelio2d::logError("%s: \"%s\" is missing or no valid URL", fileName, key);
    }
    return {};
}

std::string updateUrl(const char* key)
{
    const pelio2d::Value addresses = Addresses::all();
    return serviceUrl(addresses, key,
                      addresses["allowPlainUpdates"].asBool() ? PlainHttp::Anywhere : PlainHttp::ToLoopback);
}

} // namespace

pelio2d::Value Addresses::all()
{
    if (!pelio2d::Package::exists(fileName))
        return {};
    const auto addresses = pelio2d::readPropertyList(pelio2d::Files::packageBytes(fileName));
    if (!addresses)
        pelio2d::logError("%s is no valid property list", fileName);
    return addresses.value_or(pelio2d::Value());
}

std::string Addresses::accounts()
{
    return serviceUrl(all(), "accounts", PlainHttp::Never);
}

std::string Addresses::updates()
{
    return updateUrl("updates");
}

std::string Addresses::updatesDevelopment()
{
    return updateUrl("updatesDevelopment");
}

} // namespace zu
