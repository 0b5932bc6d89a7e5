#pragma once

#include <string>

namespace boost::asio::ssl {
class context;
}

/// Loads the client's key and certificate from "client.pem" and the trusted authorities from "cacert.pem", and makes
/// the context insist on a verified peer and on TLS 1.2 or later. Throws when a file is missing or rejected.
boost::asio::ssl::context& setupCertificates(boost::asio::ssl::context& context);

/// Returns the path of an up-to-date copy of a file of the package in the writable folder, for the TLS library to open.
///
/// The search paths are not asked: downloaded content could plant an authority of its own there. The copy is readable
/// by its owner only. Thread-safe; throws `std::runtime_error`.
std::string resaveFileToTemp(std::string name);
