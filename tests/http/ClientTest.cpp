/*
 * Sends real requests to servers on this machine and checks replies, time limits, aborts,
 * certificates and the choice of addresses. JSON rules tell the fixture's server how to answer,
 * and without a rule these tests expect status 404 for "/". The helpers open, outcome and get
 * perform an exchange and turn it into one string, either the status and body or the text of the
 * failure, so that both can be compared alike. Tests of Client run over http and https, the others
 * choose their own scheme.
 */
#include "http/Fixture.h"
#include "network/http/Addresses.h"
#include "network/http/Certificates.h"
#include "platform/package/Files.h"
#include "platform/package/PropertyList.h"

#include <boost/thread/thread_only.hpp>

#include <csignal>
#include <future>
#include <malloc.h>

using namespace httpclient;
using testing::HasSubstr;
using testing::StartsWith;
using Clock = std::chrono::steady_clock;
namespace fs = std::filesystem;

namespace {

/// The parameter is the scheme.
class Client : public ServerFixture, public testing::WithParamInterface<std::string> {
protected:
    bool isSecure() const { return GetParam() == "https"; }
    std::string url(const std::string& path) const { return isSecure() ? server.url(path) : server.plainUrl(path); }
};
INSTANTIATE_TEST_SUITE_P(Over, Client, testing::Values("http", "https"), [](auto& each) { return each.param; });

TEST_P(Client, GetsPutsAndPostsOverOneKeptConnection)
{
    const std::string login = "?email=family%40lanterns.example&password=lantern";
    const std::tuple<Method, std::string, std::string, std::string> exchanges[] = {
        {Method::GET, "/api/user/me" + login, "", R"(200 {"email": "family@lanterns.example", "points": 40})"},
        {Method::PUT, "/api/achievement" + login, R"({"achievement":"ab1"})" + std::string(20000, ' '), "200 {}"},
        {Method::POST, "/api/user/password/forgot?email=x", "{}", R"(404 {"error": "unknown address"})"},
    };
    std::unique_ptr<HttpClient> client;
    for (const auto& [method, path, body, expected] : exchanges) {
        // The new client takes over the connection of the old one, which is destroyed only after
        // the new one has been built from it.
        client = client ? std::make_unique<HttpClient>(method, url(path), *client) : open(url(path), method);
        client->headersOut().set("Connection", "keep-alive");
        *client << body << std::flush;
        EXPECT_EQ(outcome(*client), expected);
        EXPECT_EQ(client->headersIn().get("Connection").value_or(""), "keep-alive");

        const auto seen = server.requests().back();
        EXPECT_EQ(std::tie(seen.target, seen.body), std::tie(path, body));
        // The server numbers its connections, so 1 in every round proves that the three requests
        // shared the first.
        EXPECT_EQ(seen.connection, 1);
        EXPECT_EQ(seen.secure, isSecure());
    }
    EXPECT_THAT(server.achievements(support::family::email), testing::ElementsAre("ab1"));

    server.closeConnections();
    // The connection it inherits has been closed by the server. This must end in an exception and
    // not in an empty reply.
    HttpClient late(Method::GET, url("/"), *client);
    EXPECT_THROW(late.headersIn(), std::exception);
}

TEST_P(Client, ReadsRepliesHoweverTheyArrive)
{
    // Running numbers instead of one repeated letter, so that a lost, doubled or swapped block
    // changes the text.
    std::string large;
    for (int n = 0; large.size() < 3000000; ++n)
        large += std::to_string(n);
    const std::string file = R"("bodyFile": ")" + support::writeFile(files.writable + "large", large) + '"';
    // Over TLS, an end without the closing message is reported as a truncated stream. Plain TCP
    // sees just a closed connection.
    const std::string cutShort = isSecure() ? "stream truncated" : "Connection closed";

    const std::pair<std::string, std::string> cases[] = {
        {R"("body": "slowly", "trickle": true)", "200 slowly"},
        {R"("body": "slowly", "trickle": true, "chunked": true)", "200 slowly"},
        {file, "200 " + large},
        {file + R"(, "chunked": true, "closeIdle": true)", "200 " + large},
        {file + R"(, "cut": 1000000)", cutShort},
        {R"("body": "less than said", "length": 100)", cutShort},
        {R"("body": "", "endless": true)", "Reply too large"},
    };
    for (const auto& [rule, expected] : cases) {
        // The rule serves one request and is then used up, so the next case meets its own.
        server.addRule(R"({"times": 1, )" + rule + "}");
        const std::string found = get(url("/"));
        // EXPECT_EQ would print both texts of about three million characters on failure. This
        // prints the first 80.
        EXPECT_TRUE(found == expected) << rule << " gives " << found.substr(0, 80);
    }
}

TEST_P(Client, AStalledReplyEndsAtTheReadDeadline)
{
    server.addRule(R"({"fill": 10000, "holdAfter": 5000})");
    // The short limit of 200 ms is the one for reading. The other two are generous, so that
    // neither can end the call first.
    HttpClient client(Method::GET, url("/"), patience, boost::posix_time::milliseconds(200), patience, 65536);
    const auto start = Clock::now();
    EXPECT_EQ(outcome(client), "Read timeout");
    // Just a lower bound: the deadline must not strike early, while a busy machine may well be
    // late.
    EXPECT_GE(Clock::now() - start, std::chrono::milliseconds(200));
}

TEST_P(Client, AbortCutsACallShortWithin50Milliseconds)
{
    server.addRule(R"({"hold": true})");
    // The best of a few, because a busy machine can hold up any one.
    auto best = Clock::duration::max();
    for (size_t attempt = 1; attempt <= 20 && best > std::chrono::milliseconds(50); ++attempt) {
        auto client = open(url("/"));
        auto result = std::async(std::launch::async, [&] { return outcome(*client); });
        // The server counts requests over all attempts, so the number to wait for grows with them.
        // Aborting before the request is there would test another phase of the call.
        ASSERT_TRUE(waitForRequests(attempt));
        const auto start = Clock::now();
        client->abort();
        // The server can have the request before the client's flush has heard of it.
        EXPECT_THAT(result.get(), testing::AnyOf("Read timeout", HasSubstr("iostream error")));
        // The worker has finished by now, so the client may go. Its destruction is part of the
        // measured time, since it must not wait for the held reply either.
        client.reset();
        best = std::min(best, Clock::now() - start);
    }
    EXPECT_LE(best, std::chrono::milliseconds(50));
}

TEST_P(Client, AbortHoldsWheneverItComes)
{
    server.addRule(R"({"hold": true})");
    const auto start = Clock::now();
    // Thirty aborts, from 0 to 2900 microseconds after the start, fall into different phases of
    // the call. The earliest may come before the worker has begun and must not be forgotten.
    for (int delay = 0; delay < 3000; delay += 100) {
        const auto client = open(url("/"), Method::POST);
        auto result = std::async(std::launch::async, [&] { return outcome(*client); });
        std::this_thread::sleep_for(std::chrono::microseconds(delay));
        client->abort();
        EXPECT_THAT(result.get(), testing::Not(StartsWith("404")));
    }
    // All thirty together stay below a single time limit, so none of them ended by waiting for
    // one.
    EXPECT_LT(Clock::now() - start, support::patience);
}

TEST_P(Client, AFailedConnectIsReportedThoughAFlushHidIt)
{
    server.stop();
    const auto client = open(url("/"), Method::POST);
    // A stream reports a failed flush by its state and not by an exception. The reason must be
    // kept, so that reading the outcome later can still name it.
    EXPECT_FALSE(*client << "body" << std::flush);
    EXPECT_EQ(outcome(*client), "Connection refused");
    server.start();
    EXPECT_THAT(get(url("/")), StartsWith("404"));
}

TEST_P(Client, TwoHundredRequestsLeaveNothingBehind)
{
    const auto request = [&] { ASSERT_THAT(get(url("/")), StartsWith("404")); };
    // The first request sets up whatever is created once and then kept, so that it does not count
    // as a leak.
    request();
    const long threads = countOwn("task"), descriptors = countOwn("fd");
    // The margin of 300000 bytes allowed below is 1500 for each of the 200 requests, so a larger
    // steady loss fails the test.
    const size_t memory = mallinfo2().uordblks;
    for (int n = 0; n < 200; ++n)
        request();
    // A thread may still be ending when its request has returned, so this count is waited for.
    // Descriptors must be back to the exact number at once.
    EXPECT_TRUE(support::waitUntil([&] { return countOwn("task") <= threads; }));
    EXPECT_EQ(countOwn("fd"), descriptors);
    // The allocator counts its cache of freed blocks, which has a bound, as memory in use.
    EXPECT_LT(mallinfo2().uordblks, memory + 300000);
}

TEST_F(ServerFixture, AnInterruptedThreadStopsWaiting)
{
    server.addRule(R"({"body": "never sent", "holdAfter": 0})");
    const auto client = open(server.plainUrl("/"));
    client->finishRequest();
    boost::thread worker([&] { EXPECT_THROW(client->readBody(100), boost::thread_interrupted); });
    // No pause is needed before this. Boost keeps an interruption that comes early and delivers it
    // at the thread's next interruption point.
    worker.interrupt();
    worker.join();
}

TEST_F(ServerFixture, AnUnusedClientStillSendsItsHeaders)
{
    // The client is a temporary and dies at the end of this statement, so its destruction has to
    // send the request.
    open(server.plainUrl("/unused"));
    ASSERT_TRUE(waitForRequests(1));
    EXPECT_EQ(server.requests()[0].target, "/unused");
}

TEST_F(ServerFixture, OnlyAValidCertificateForTheHostIsAccepted)
{
    const std::string byAddress = server.url("/"),
                      byName = "https://localhost" + byAddress.substr(byAddress.rfind(':'));
    const char *refused = "certificate verify failed", *accepted = "404";
    // A 404 counts as accepted, because the server can answer only after the handshake. The common
    // name is enough for a host name, but not for an address.
    const std::tuple<const char*, std::string, const char*> cases[] = {
        {"server", byName, accepted},    {"common-name", byName, accepted},  {"common-name", byAddress, refused},
        {"other-host", byName, refused}, {"other-host", byAddress, refused}, {"other-authority", byAddress, refused},
        {"expired", byAddress, refused},
    };
    for (const auto& [certificate, url, expected] : cases) {
        server.useCertificate(certificate);
        EXPECT_THAT(get(url), HasSubstr(expected)) << certificate << " " << url;
    }
    // Just the two accepted cases reach the server. With a refused certificate, no request may be
    // sent at all.
    EXPECT_EQ(server.requests().size(), 2u);
}

TEST_F(ServerFixture, CertificatesAndAddressesComeFromThePackageOnly)
{
    for (const char* name : {"cacert.pem", "client.pem", "zuother/addresses.plist", "downloads/cacert.pem",
                             "downloads/zuother/addresses.plist"})
        support::writeFile(files.writable + name, "planted or cut short");
    // The planted files now come first in the search path, so a lookup through it would find them
    // before those of the package.
    pelio2d::Files::setSearchPaths({files.writable + "downloads", files.writable});

    EXPECT_EQ(zu::Addresses::accounts(), server.url("/api"));
    EXPECT_THAT(get(server.url("/")), StartsWith("404"));
    EXPECT_EQ(fs::status(files.writable + "client.pem").permissions(), fs::perms::owner_read | fs::perms::owner_write);

    // A damaged authority file in the package must stop connections. Falling back on certificates
    // that were loaded earlier would let the request through.
    files.put("cacert.pem", "renewed, but damaged");
    EXPECT_THAT(get(server.url("/")), testing::Not(StartsWith("404")));
    EXPECT_THAT(log.failures(), testing::ElementsAre(StartsWith("e3 ")));
    files.remove("client.pem");
    // The copy in the writable directory must not stand in for the missing file of the package.
    EXPECT_EQ(get(server.url("/")), "File not exists");
}

TEST(Addresses, PlainHttpIsRefusedWhereItIsUnsafe)
{
    const support::CapturedLog log;
    const support::TempPackage files{BOOK_TEST_OUTPUT};
    // Accounts demand https. Updates may also use plain http from this machine itself or where the
    // list allows it. The host is compared as a whole, so 127.0.0.1.example is not local, and an
    // address without a scheme is refused even when plain http is allowed.
    const struct {
        const char* url;
        bool allowPlain, forAccounts, forUpdates;
    } cases[] = {
        {"https://books.example/api", false, true, true},
        {"http://books.example/api", false, false, false},
        {"http://books.example/api", true, false, true},
        {"http://127.0.0.1:8080/api", false, false, true},
        {"http://localhost/api", false, false, true},
        {"http://127.0.0.1.example/api", false, false, false},
        {"books.example", true, false, false},
    };
    for (const auto& each : cases) {
        // The list changes with every row within one process, so the addresses have to be read
        // anew on each call. A refused one comes back empty.
        files.put("zuother/addresses.plist",
                  pelio2d::writePropertyList(pelio2d::Value::Map{
                      {"accounts", each.url}, {"updates", each.url}, {"allowPlainUpdates", each.allowPlain}}));
        EXPECT_EQ(zu::Addresses::accounts(), each.forAccounts ? each.url : "");
        EXPECT_EQ(zu::Addresses::updates(), each.forUpdates ? each.url : "");
    }
}

TEST(OrdinaryWebServer, ServesFilesAndErrors)
{
    const support::TempPackage files{BOOK_TEST_OUTPUT};
    const std::string page(300000, 'p');
    files.put("page.txt", page);
    // The shell prints its process number and exec keeps it, so a signal to that number reaches
    // timeout, which passes it on to the server. Port 0 lets the system choose a free one, -u
    // sends the line with the port through the pipe at once, and timeout ends a server that is
    // left behind.
    const std::string command = "echo $$; exec timeout 600 /usr/bin/python3 -u -m http.server 0 --bind 127.0.0.1 "
                                "--protocol HTTP/1.1 --directory '" +
                                files.package + "' 2>/dev/null";
    FILE* output = popen(command.c_str(), "r");
    int process = 0, port = 0;
    // This blocks until the server has announced its port, so no further wait is needed before the
    // first request.
    ASSERT_EQ(fscanf(output, "%d Serving HTTP on 127.0.0.1 port %d", &process, &port), 2);

    const std::string origin = "http://127.0.0.1:" + std::to_string(port);
    const auto first = open(origin + "/page.txt");
    EXPECT_TRUE(outcome(*first) == "200 " + page);
    HttpClient second(Method::GET, origin + "/missing", *first);
    EXPECT_THAT(outcome(second), StartsWith("404 <!DOCTYPE"));

    // The signal must come first, because pclose waits for the process to end.
    kill(process, SIGTERM);
    pclose(output);
}

} // namespace
