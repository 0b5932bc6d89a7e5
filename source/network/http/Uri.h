#pragma once

#include <cstdint>
#include <string>

namespace httpclient {

/// A URL of the form `http[s]://host[:port]/path`. User information and IPv6 literals are not understood.
class Uri {
public:
    /// Throws `Error` for any other form, and for spaces and control characters, which could add lines to a request.
    explicit Uri(const std::string& url);

    bool secure() const { return isSecure; }
    const std::string& host() const { return hostName; }
    uint16_t port() const { return portNumber; }
    /// Begins with "/" and keeps query and fragment.
    const std::string& path() const { return pathText; }

    /// The value of the "Host" header: with the port, unless that is the scheme's own.
    std::string authority() const;

private:
    uint16_t defaultPort() const { return isSecure ? 443 : 80; }

    bool isSecure = false;
    std::string hostName;
    uint16_t portNumber = 0;
    std::string pathText;
};

} // namespace httpclient
