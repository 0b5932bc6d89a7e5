/*
 * Reserves one loopback port for the process and rewrites the package's address list so that its
 * services lead there.
 */
#include "support/ClosedPort.h"

#include <boost/asio/ip/tcp.hpp>

#include <regex>

namespace support {

int closedPort()
{
    using boost::asio::ip::tcp;
    // Bound, but never listening.
    static boost::asio::io_context service;
    // Port 0 lets the system choose a free one. Being static, the socket keeps it until the
    // process exits.
    static const tcp::socket reserved(service, {boost::asio::ip::address_v4::loopback(), 0});
    static const int port = reserved.local_endpoint().port();
    return port;
}

void pointAtClosedPort(const TempPackage& files)
{
    const char* const name = "zuother/addresses.plist";
    const std::regex address("127\\.0\\.0\\.1:[0-9]+");
    files.put(name,
              std::regex_replace(readFile(files.package + name), address, "127.0.0.1:" + std::to_string(closedPort())));
}

} // namespace support
