#pragma once

#include "network/http/Error.h"
#include "network/http/Headers.h"
#include "network/http/HttpStreambuf.h"
#include "network/http/Method.h"
#include "network/http/Uri.h"

#include <boost/date_time/posix_time/posix_time_duration.hpp>

#include <istream>
#include <memory>

namespace httpclient {

/// One HTTP/1.1 request and its reply, as a blocking stream for a worker thread.
///
///     HttpClient client(Method::PUT, url, seconds(5), seconds(5), seconds(5), 65536);
///     client.headersOut().set("Content-Type", "application/json");
///     client << body << std::flush;
///     client.headersIn();
///     if (client.status() == 200)
///         reply = client.readBody(limit);
///
/// The connection is opened when the headers first go out. Only POST and PUT send a body, always in chunks. A
/// reply's body needs chunks or a length. No status is an error, and none is followed as a redirect.
///
/// Failures are standard exceptions, whose messages never hold the URL; an interrupted thread gets
/// `boost::thread_interrupted`. The stream's own input functions turn both into the bad bit, so read the body with
/// `readBody` or from `rdbuf()`. After a failure the client may only be destroyed.
class HttpClient : public std::iostream, public boost::noncopyable {
public:
    using Duration = boost::posix_time::time_duration;

    /// `maxLine` bounds the status line and each header line of the reply.
    HttpClient(Method method, const std::string& url, const Duration& connectTimeout, const Duration& readTimeout,
               const Duration& writeTimeout, unsigned maxLine);
    /// Takes over the connection, with its peer and deadlines, from a client whose reply has been read to its end. That
    /// client may then only be destroyed.
    HttpClient(Method method, const std::string& url, HttpClient& other);
    /// Speaks over any stream that is open already.
    HttpClient(Method method, const std::string& url, std::unique_ptr<std::iostream> connection, unsigned maxLine);
    /// Sends what is still unsent, also the headers of a client that was never used, but does not end the request.
    ~HttpClient() override;

    const Method& method() const { return requestMethod; }
    bool headersSent() const { return areHeadersSent; }
    bool requestFinished() const { return isFinished; }
    /// 200 until the request is finished.
    const Status& status() const { return replyStatus; }
    const std::string& contentType() const { return replyContentType; }
    /// The content type without its parameters.
    std::string mediaType() const { return replyContentType.substr(0, replyContentType.find(';')); }

    /// These two throw `HeadersAlreadySent` when it is too late.
    Headers& headersOut();
    void sendHeaders();

    /// Ends the request and reads the reply's status and headers, once. Flush a body first.
    void finishRequest();
    /// Finishes the request if need be.
    const Headers& headersIn();
    /// The rest of the reply's body. Throws when it breaks off or has more than `limit` bytes.
    std::string readBody(size_t limit);

    /// From any thread: the blocked call and all later ones fail at once. It must not coincide with a takeover.
    void abort();

private:
    /// Numbers on the wire and in JSON are those of the "C" locale.
    struct ReinitLocale {
        ReinitLocale();
    };

    HttpClient(Method method, const Uri& uri, std::unique_ptr<std::iostream>&& connection, unsigned maxLine);

    void connect();
    void readStatusLine();
    long bodyLength() const;

    ReinitLocale localeResetter;
    unsigned maxLine;
    Method requestMethod;
    Uri uri;
    Duration connectTimeout, readTimeout, writeTimeout;
    std::unique_ptr<std::iostream> connection;
    bool triedToConnect = false;
    Status replyStatus{200};
    Headers requestHeaders{this};
    std::string replyContentType = "application/octet-stream";
    bool areHeadersSent = false;
    bool isFinished = false;
    HttpStreambuf body;
    Headers replyHeaders{this};
};

} // namespace httpclient
