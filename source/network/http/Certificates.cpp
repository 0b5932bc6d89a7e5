#include "network/http/Certificates.h"

#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"

#include <boost/asio/ssl/context.hpp>
#include <boost/system/system_error.hpp>

#include <filesystem>
#include <fstream>

namespace ssl = boost::asio::ssl;
namespace fs = std::filesystem;

namespace {

constexpr fs::perms ownerOnly = fs::perms::owner_read | fs::perms::owner_write;

bool isPrivateCopy(const std::string& path, const std::string& bytes)
{
    std::error_code ignored;
    if (fs::status(path, ignored).permissions() != ownerOnly || fs::file_size(path, ignored) != bytes.size())
        return false;
    std::string stored(bytes.size(), '\0');
    return std::ifstream(path, std::ios::binary).read(stored.data(), std::streamsize(stored.size())) && stored == bytes;
}

void requireLoaded(const char* step, const boost::system::error_code& error)
{
    if (!error)
        return;
    pelio2d::logError("%s %s", step, error.message().c_str());
    throw boost::system::system_error(error);
}

} // namespace

ssl::context& setupCertificates(ssl::context& context)
{
    boost::system::error_code error;
    const std::string client = resaveFileToTemp("client.pem");
    context.use_private_key_file(client, ssl::context::pem, error);
    requireLoaded("e1", error);
    context.use_certificate_file(client, ssl::context::pem, error);
    requireLoaded("e2", error);
    context.load_verify_file(resaveFileToTemp("cacert.pem"), error);
    requireLoaded("e3", error);

    context.set_verify_mode(ssl::verify_peer | ssl::verify_fail_if_no_peer_cert);
    SSL_CTX_set_min_proto_version(context.native_handle(), TLS1_2_VERSION);
    return context;
}

std::string resaveFileToTemp(std::string name)
{
    if (!pelio2d::Package::exists(name))
        throw std::runtime_error("File not exists");
    const std::string bytes = pelio2d::Files::packageBytes(name);
    if (bytes.empty())
        throw std::runtime_error("Can't read file");

    const std::string path = pelio2d::Files::writableFolder() + name;
    if (isPrivateCopy(path, bytes) || pelio2d::replaceFile(path, bytes, int(ownerOnly)))
        return path;
    pelio2d::logError("Can't write to temporary file");
    throw std::runtime_error("Can't write to temporary file");
}
