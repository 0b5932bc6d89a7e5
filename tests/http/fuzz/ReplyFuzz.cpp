#include "http/ScriptedConnection.h"
#include "network/http/HttpClient.h"

#include <algorithm>
#include <cstdlib>

using namespace httpclient;

/// The first line is the URL and the rest are the server's replies. Each is read or refused with an `Error`, and no URL
/// adds a line or a field to the request.
extern "C" int LLVMFuzzerTestOneInput(const char* data, size_t size)
{
    const std::string input(data, size);
    const std::string url = input.substr(0, input.find('\n'));
    std::string sent;
    try {
        HttpClient first(Method::GET, url,
                         std::make_unique<ScriptedConnection>(input.substr(std::min(url.size() + 1, size)), sent), 256);
        first.sendHeaders();
        if (std::count(sent.begin(), sent.end(), '\r') != 3 || std::count(sent.begin(), sent.end(), ' ') != 3)
            std::abort();
        const size_t firstSize = first.readBody(SIZE_MAX).size();
        HttpClient second(Method::POST, url, first);
        if (firstSize + second.readBody(SIZE_MAX).size() > size)
            std::abort();
    } catch (const Error&) {
    }
    return 0;
}
