#include "network/http/HttpClient.h"

#include "network/http/SocketStream.h"
#include "network/http/Syntax.h"

#include <boost/algorithm/string/split.hpp>

#include <clocale>
#include <mutex>

namespace httpclient {
namespace {

std::unique_ptr<std::iostream> makeSocketStream(const Uri& uri)
{
    if (uri.secure())
        return std::make_unique<ssl_sockstream>();
    return std::make_unique<sockstream>();
}

template <class Function>
void withSocketStream(std::iostream* connection, Function function)
{
    if (auto* plain = dynamic_cast<sockstream*>(connection))
        function(*plain);
    else if (auto* secure = dynamic_cast<ssl_sockstream*>(connection))
        function(*secure);
}

} // namespace

HttpClient::ReinitLocale::ReinitLocale()
{
    // Setting the locale disturbs threads that format text, even when it changes nothing.
    static std::mutex mutex;
    const std::lock_guard lock(mutex);
    if (std::setlocale(LC_ALL, nullptr) != std::string_view("C"))
        std::setlocale(LC_ALL, "C");
}

HttpClient::HttpClient(Method method, const Uri& uri, std::unique_ptr<std::iostream>&& stream, unsigned maxLine)
    : std::iostream(nullptr), maxLine(maxLine), requestMethod(method), uri(uri), connection(std::move(stream)),
      body(this, connection.get())
{
    requestHeaders.set("Host", uri.authority());
    rdbuf(&body);
}

HttpClient::HttpClient(Method method, const std::string& url, const Duration& connectTimeout,
                       const Duration& readTimeout, const Duration& writeTimeout, unsigned maxLine)
    : HttpClient(method, Uri(url), makeSocketStream(Uri(url)), maxLine)
{
    this->connectTimeout = connectTimeout;
    this->readTimeout = readTimeout;
    this->writeTimeout = writeTimeout;
}

HttpClient::HttpClient(Method method, const std::string& url, HttpClient& other)
    : HttpClient(method, Uri(url), std::move(other.connection), other.maxLine)
{
}

HttpClient::HttpClient(Method method, const std::string& url, std::unique_ptr<std::iostream> stream, unsigned maxLine)
    : HttpClient(method, Uri(url), std::move(stream), maxLine)
{
}

HttpClient::~HttpClient()
{
    if (!connection || (triedToConnect && !areHeadersSent))
        return;
    try {
        body.pubsync();
    } catch (...) {
        // Nobody is left to be told.
    }
}

Headers& HttpClient::headersOut()
{
    if (areHeadersSent)
        throw HeadersAlreadySent();
    return requestHeaders;
}

void HttpClient::sendHeaders()
{
    Headers& headers = headersOut();
    if (requestMethod.hasBody())
        headers.set_("Transfer-Encoding", "chunked");
    connect();

    *connection << std::string(requestMethod) << ' ' << uri.path() << " HTTP/1.1\r\n";
    for (const auto& [name, values] : headers)
        for (const std::string& value : values)
            *connection << name.text() << ": " << value << "\r\n";
    *connection << "\r\n";
    areHeadersSent = true;
}

void HttpClient::connect()
{
    triedToConnect = true;
    withSocketStream(connection.get(), [this](auto& stream) {
        if (!stream.connected())
            stream.connect(uri.host(), uri.port(), connectTimeout, readTimeout, writeTimeout);
    });
}

void HttpClient::finishRequest()
{
    if (std::exchange(isFinished, true))
        return;
    body.rethrowSendFailure();
    if (!areHeadersSent)
        sendHeaders();
    if (requestMethod.hasBody())
        body.finish();
    connection->flush();

    readStatusLine();
    replyHeaders = Headers(this, *connection, maxLine);
    replyContentType = replyHeaders.get("Content-Type").value_or(replyContentType);
    body.attach(bodyLength());
}

void HttpClient::readStatusLine()
{
    std::string line;
    std::vector<std::string> fields;
    if (readLimitedLine(*connection, line, maxLine))
        boost::split(
            fields, line, [](char byte) { return byte == ' '; }, boost::token_compress_on);
    const auto code = fields.size() >= 3 && fields[0] == "HTTP/1.1" ? parseDigits<int>(fields[1]) : std::nullopt;
    if (!code)
        throw Error("Invalid response line");
    replyStatus = Status(*code);
}

/// Negative for chunks.
long HttpClient::bodyLength() const
{
    // These have no body, whatever length their headers name.
    constexpr int noContent = 204, notModified = 304;
    if (requestMethod == Method::HEAD || replyStatus == noContent || replyStatus == notModified)
        return 0;
    if (const auto encoding = replyHeaders.get("Transfer-Encoding")) {
        if (*encoding != "chunked")
            throw Error("Unknown transfer encoding");
        return -1;
    }
    const auto text = replyHeaders.get("Content-Length");
    if (!text)
        throw Error("Missing content length and transfer encoding");
    const auto length = parseDigits<int32_t>(*text);
    if (!length)
        throw Error("Missing content length");
    return *length;
}

const Headers& HttpClient::headersIn()
{
    finishRequest();
    return replyHeaders;
}

std::string HttpClient::readBody(size_t limit)
{
    std::string text;
    char block[4096];
    while (const auto count = size_t(body.sgetn(block, sizeof block))) {
        if (count > limit - text.size())
            throw Error("Reply too large");
        text.append(block, count);
    }
    return text;
}

void HttpClient::abort()
{
    withSocketStream(connection.get(), [](auto& stream) { stream.abort(); });
}

} // namespace httpclient
