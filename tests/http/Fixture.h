/*
 * Gives the HTTP tests a local server with its files and a captured log, and helpers that turn a
 * client's result or failure into one string to compare. A URL goes through open into a client,
 * and outcome then reads its reply. Tests that watch several requests at once poll the server
 * through the fixture.
 */
#pragma once

#include "network/http/HttpClient.h"
#include "support/CapturedLog.h"
#include "support/LocalServer.h"
#include "support/TempPackage.h"
#include "support/Waiting.h"

#include <gmock/gmock.h>

#include <filesystem>

inline const boost::posix_time::seconds patience(support::patience.count());

/// The message of the exception, or "nothing thrown".
template <class Function>
std::string failureOf(Function function)
{
    try {
        function();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "nothing thrown";
}

/// "200 body", or the message of the failure.
inline std::string outcome(httpclient::HttpClient& client)
{
    try {
        const std::string body = client.readBody(1 << 24);
        return std::to_string(int(client.status())) + " " + body;
    } catch (const std::exception& error) {
        return error.what();
    }
}

inline std::unique_ptr<httpclient::HttpClient> open(const std::string& url,
                                                    httpclient::Method method = httpclient::Method::GET,
                                                    boost::posix_time::time_duration timeout = patience)
{
    return std::make_unique<httpclient::HttpClient>(method, url, timeout, timeout, timeout, 65536);
}

inline std::string get(const std::string& url)
{
    return outcome(*open(url));
}

/// "task" for this process's threads, "fd" for its descriptors.
inline long countOwn(const std::string& kind)
{
    // A count of "fd" includes the descriptor that the iterator itself holds open while it reads
    // the folder.
    return std::distance(std::filesystem::directory_iterator("/proc/self/" + kind), {});
}

class ServerFixture : public testing::Test {
protected:
    [[nodiscard]] bool waitForRequests(size_t count)
    {
        return support::waitUntil([&] { return server.requests().size() >= count; });
    }

    // The order matters: the server is given the package of files, so files is built before it and
    // destroyed after it.
    support::CapturedLog log;
    support::TempPackage files{BOOK_TEST_OUTPUT};
    support::LocalServer server{files.package};
};
