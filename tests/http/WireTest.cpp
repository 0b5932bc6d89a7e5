/*
 * Checks the exact bytes of requests and the reading of replies without a network. Each client
 * gets a scripted connection that holds the prepared replies and appends what the client writes to
 * sent. Replies that follow one another in a script show where reading stopped, above all when one
 * client takes the connection over from another.
 */
#include "http/Fixture.h"
#include "http/ScriptedConnection.h"

using namespace httpclient;
using namespace std::string_literals;

namespace {

const std::string ok = "HTTP/1.1 200 OK\r\n", chunked = ok + "Transfer-Encoding: chunked\r\n\r\n";
const std::string emptyReply = ok + "Content-Length: 0\r\n\r\n";

class Wire : public testing::Test {
protected:
    HttpClient client(Method method, const std::string& replies, const std::string& url = "http://h/")
    {
        sent.clear();
        return HttpClient(method, url, std::make_unique<ScriptedConnection>(replies, sent), 65536);
    }

    std::string sent;
};

TEST(Uri, IsSplitIntoItsParts)
{
    // The parts are secure, host, port, path and authority. The authority leaves out a port that
    // is the scheme's default, so 80 is dropped for http and kept for https. Query and fragment
    // stay in the path.
    const std::pair<const char*, const char*> cases[] = {
        {"https://h/x", "1 h 443 /x h"},
        {"http://h:8080/a?b=1#c", "0 h 8080 /a?b=1#c h:8080"},
        {"https://h:80/a:b", "1 h 80 /a:b h:80"},
        {"http://h:80/", "0 h 80 / h"},
        {"http:///x", "0  80 /x "},
    };
    for (const auto& [url, parts] : cases) {
        const Uri uri(url);
        EXPECT_EQ((std::ostringstream() << uri.secure() << ' ' << uri.host() << ' ' << uri.port() << ' ' << uri.path()
                                        << ' ' << uri.authority())
                      .str(),
                  parts);
    }
}

TEST(Uri, RefusesWhatIsMalformedOrCouldAddToARequest)
{
    // The braces in Uri{url} matter, because Uri(url); would declare a variable named url. The s
    // on the last text keeps what follows its null byte.
    for (const std::string& url : std::vector<std::string>{
             "", "http", "h/x", "http://h", "http://h:80", "ftp://h/", "HTTP://h/", "http://h:/", "http://h:99999/",
             "http://h:-1/", "http://h:+80/", "http://u:p@h/", "http://h/a b", "http://h/\r\nX:y", "http://h\0.evil/"s})
        EXPECT_EQ(failureOf([&] { Uri{url}; }), "Invalid URI") << url;
}

TEST(MethodAndStatus, ConvertToAndFromText)
{
    EXPECT_EQ(Method::Value(Method("POST"s)), 8u);
    EXPECT_EQ(std::string(Method("post"s)), "UNKNOWN");
    EXPECT_EQ(std::string(Status(306)), "Unknown");
    EXPECT_STREQ(HttpError(Status(416)).what(), "Request Range Not Satisfiable");
}

TEST_F(Wire, HeadersGoOutSortedUnderTheirFirstSpelling)
{
    // Names are compared without regard to case: Content-Type replaces the value of content-type
    // but not its spelling, while add keeps both values of X-Twice. The caller's gzip gives way to
    // the client's chunked. The chunk size 15 is hexadecimal for the 21 bytes of the body.
    HttpClient request = client(Method::PUT, emptyReply, "https://localhost:8443/api?email=a%40b.cz");
    Headers& headers = request.headersOut();
    headers.add("X-Twice", "1");
    headers.add("x-twice", "2");
    headers.add("content-type", "text/plain");
    headers.set("Content-Type", "application/json");
    headers.add("Gone", "soon");
    headers.remove("GONE");
    headers.set("transfer-encoding", "gzip");
    EXPECT_THROW(headers.set("X", "a\r\nEvil: b"), Error);
    EXPECT_THROW(headers.add("Evil: b\nX", "a"), Error);
    request << R"({"achievement":"ab1"})" << std::flush;
    request.finishRequest();

    EXPECT_EQ(
        sent,
        "PUT /api?email=a%40b.cz HTTP/1.1\r\ncontent-type: application/json\r\nHost: localhost:8443\r\n"
        "Transfer-Encoding: chunked\r\nX-Twice: 1\r\nX-Twice: 2\r\n\r\n15\r\n{\"achievement\":\"ab1\"}\r\n0\r\n\r\n");
    EXPECT_THROW(request.headersOut(), HeadersAlreadySent);
}

TEST_F(Wire, OnlyPostAndPutSendABodyAndInChunksOf4096)
{
    const std::string post = "POST / HTTP/1.1\r\nHost: h\r\nTransfer-Encoding: chunked\r\n\r\n";
    const std::string full = "1000\r\n" + std::string(4096, 'x') + "\r\n";
    // 10000 bytes are 4096 + 4096 + 1808, and 1808 is 710 in hexadecimal. An empty POST sends only
    // the closing chunk, and a GET drops its body without failing the stream.
    const std::tuple<Method, size_t, std::string> cases[] = {
        {Method::GET, 5000, "GET / HTTP/1.1\r\nHost: h\r\n\r\n"},
        {Method::POST, 0, post + "0\r\n\r\n"},
        {Method::POST, 10000, post + full + full + "710\r\n" + std::string(1808, 'x') + "\r\n0\r\n\r\n"},
    };
    for (const auto& [method, size, expected] : cases) {
        {
            // The block ends the client before the comparison, so a "too late" written out at its
            // destruction would show up.
            HttpClient request = client(method, emptyReply);
            EXPECT_TRUE(request << std::string(size, 'x') << std::flush);
            request.finishRequest();
            request << "too late";
        }
        EXPECT_EQ(sent, expected);
    }
}

TEST_F(Wire, RepliesAreReadOrRefused)
{
    // The length counts the carriage return but not the line feed: 2 for "X:", bytes - 3 for the
    // filling and 1 for the carriage return. A line of 65535 is read and one of 65536 refused.
    const auto longLine = [](size_t bytes) {
        return ok + "X:" + std::string(bytes - 3, 'x') + "\r\nContent-Length: 0\r\n\r\n";
    };
    // Counted the same way, a chunk line may have 77 bytes but not 78.
    const auto longChunkLine = [](size_t bytes) {
        return chunked + "1;" + std::string(bytes - 3, 'x') + "\r\na\r\n0\r\n\r\n";
    };
    std::string endlessHeaders = ok;
    // Each line has only 1005 bytes, which is allowed, so it is their sum that must be refused.
    while (endlessHeaders.size() < 2 * Headers::maxSectionBytes)
        endlessHeaders += "X: " + std::string(1000, 'x') + "\r\n";

    // Lines may end in a bare line feed, a status needs a space behind it, and chunked wins over a
    // Content-Length. A chunk size may have a space before it and an extension after it: " A;x=y"
    // announces 10 bytes. 2147483648 is one more than a signed 32-bit number holds. Input that
    // ends within the headers also counts as a line too long.
    const std::pair<std::string, std::string> cases[] = {
        {"HTTP/1.1  404  Not Found\ncontent-length:   2\n\nnoNEXT", "404 no"},
        {"HTTP/1.1 200 \r\nContent-Length: 0\r\n\r\n", "200 "},
        {"", "Invalid response line"},
        {"HTTP/1.0 200 OK\r\n", "Invalid response line"},
        {"HTTP/1.1 200\r\n", "Invalid response line"},
        {"HTTP/1.1 -1 Pending\r\n", "Invalid response line"},
        {ok + "No colon\r\n\r\n", "Invalid header line"},
        {ok + "X: y\r\n", "Header line too long"},
        {longLine(65535), "200 "},
        {longLine(65536), "Header line too long"},
        {endlessHeaders + "Content-Length: 0\r\n\r\n", "Header line too long"},
        {ok + "\r\n", "Missing content length and transfer encoding"},
        {ok + "Content-Length: -1\r\n\r\n", "Missing content length"},
        {ok + "Content-Length: 2147483648\r\n\r\n", "Missing content length"},
        {ok + "Content-Length: 5\r\n\r\nabc", "Connection closed"},
        {ok + "Transfer-Encoding: Chunked\r\n\r\n", "Unknown transfer encoding"},
        {ok + "Content-Length: 1\r\nTransfer-Encoding: chunked\r\n\r\n2\r\nab\r\n A;x=y\r\n0123456789\r\n0\r\n\r\n",
         "200 ab0123456789"},
        {longChunkLine(77), "200 a"},
        {longChunkLine(78), "Chunk header line too long"},
        {chunked + "-1\r\n", "Invalid chunk size"},
        {chunked + "100000000\r\n\r\n", "Invalid chunk size"},
        {chunked + "5\r\nab", "Missing newline at end of input"},
        {chunked + "1\r\nabc\r\n0\r\n\r\n", "Missing newline at end of input"},
        {chunked + "0\r\nTrailer: x\r\n\r\n", "Missing newline at end of input"},
    };
    for (const auto& [reply, expected] : cases) {
        HttpClient request = client(Method::GET, reply);
        EXPECT_EQ(outcome(request), expected) << reply.substr(0, 100);
    }
}

TEST_F(Wire, RepliesWithoutABodyEndBehindTheirHeaders)
{
    const std::pair<Method, std::string> cases[] = {
        {Method::PUT, "HTTP/1.1 204 No Content\r\n\r\n"},
        {Method::GET, "HTTP/1.1 304 Not Modified\r\nContent-Length: 5\r\n\r\n"},
        {Method::HEAD, chunked},
    };
    for (const auto& [method, reply] : cases) {
        HttpClient first = client(method, reply + ok + "Content-Length: 4\r\n\r\nnext");
        EXPECT_EQ(outcome(first), reply.substr(9, 3) + " ");
        // A body wrongly read for the first reply would eat into the one that the second client
        // expects.
        HttpClient second(Method::GET, "http://h/2", first);
        EXPECT_EQ(outcome(second), "200 next") << reply;
    }
}

TEST_F(Wire, ReplyHeadersKeepTheirValues)
{
    HttpClient request = client(
        Method::GET, ok + "Content-Type: text/plain; charset=x\r\nX:   a \r\nx:\tb\r\nContent-Length: 0\r\n\r\n");
    // Spaces after the colon are skipped, but a tab there and a space at the end are kept. The
    // index starts at 0, so 2 asks for a third value.
    EXPECT_THAT(request.headersIn().getList("X"), testing::ElementsAre("a ", "\tb"));
    EXPECT_FALSE(request.headersIn().get("X", 2));
    EXPECT_EQ(request.mediaType(), "text/plain");
}

TEST_F(Wire, ATakeoverFindsTheNextReplyUntouched)
{
    HttpClient first =
        client(Method::GET, chunked + "1\r\na\r\n0\r\n\r\n" + ok + "Content-Length: 1\r\n\r\nb" + emptyReply);
    EXPECT_EQ(outcome(first), "200 a");
    // Reading again gives an empty body and leaves the next reply alone.
    EXPECT_EQ(outcome(first), "200 ");
    // A refused URL must leave the connection with first, since second takes it from there.
    EXPECT_THROW(HttpClient(Method::GET, "no URL", first), Error);
    HttpClient second(Method::GET, "http://h/2", first);
    EXPECT_EQ(outcome(second), "200 b");
    HttpClient third(Method::GET, "http://h/3", second);
    EXPECT_EQ(outcome(third), "200 ");
}

} // namespace
