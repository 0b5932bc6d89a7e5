/*
 * Checks the deadlines, the abort and the end of a socket stream against an acceptor in the same
 * process. The system completes a connection to a listening port by itself, so a stream connects
 * even if the test never accepts it. A replaced getaddrinfo makes one name hang and gives another
 * name two addresses.
 */
#include "network/http/SocketStream.h"
#include "http/Fixture.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/write.hpp>
#include <boost/thread/thread_only.hpp>

#include <dlfcn.h>
#include <future>

using boost::asio::ip::tcp;

namespace {

// Read by lookups on other threads; once it is false, they end.
std::atomic<bool> lookupsHang{true};
const boost::posix_time::milliseconds soon(100);

} // namespace

/// Takes the place of the C library's name lookup, for two names of our own.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** found)
{
    // RTLD_NEXT finds the definition after this one, the C library's own. A plain call would come
    // back here.
    static const auto lookUp = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (host == std::string("hangs.invalid")) {
        while (lookupsHang)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return EAI_NONAME;
    }
    if (host != std::string("two.invalid"))
        return lookUp(host, port, hints, found);
    addrinfo numeric{};
    numeric.ai_socktype = SOCK_STREAM;
    return lookUp("127.0.0.2", port, &numeric, found) || lookUp("127.0.0.1", port, &numeric, &(*found)->ai_next);
}

namespace {

/// A peer that accepts connections and does nothing unless the test makes it.
class SocketStream : public testing::Test {
protected:
    support::CapturedLog log;
    boost::asio::io_context service;
    tcp::acceptor peer{service, {boost::asio::ip::address_v4::loopback(), 0}};
    const uint16_t port = peer.local_endpoint().port();
};

TEST_F(SocketStream, AHangingNameLookupOutlastsNeitherDeadlineNorAbortNorDestruction)
{
    // The sanitizers start a thread of their own with the first one.
    std::thread([] {}).join();
    const long threads = countOwn("task");
    EXPECT_THROW(sockstream("hangs.invalid", port, soon, patience, patience), sockstreambuf_device::connect_timeout);
    {
        sockstream stream;
        // This connect has no deadline, so only the abort can end it.
        auto connecting = std::async(std::launch::async, [&] {
            stream.connect("hangs.invalid", port, boost::posix_time::pos_infin, patience, patience);
        });
        EXPECT_EQ(connecting.wait_for(std::chrono::milliseconds(50)), std::future_status::timeout);
        stream.abort();
        EXPECT_THROW(connecting.get(), sockstreambuf_device::connect_timeout);
        EXPECT_FALSE(stream.connected());
    }
    // Lookups left behind may end now, and the number of threads must fall back to what it was.
    lookupsHang = false;
    EXPECT_TRUE(support::waitUntil([&] { return countOwn("task") <= threads; }));
    EXPECT_THROW(sockstream("hangs.invalid", port, patience, patience, patience), boost::system::system_error);
}

TEST_F(SocketStream, TheSecondAddressIsTriedWhenTheFirstRefuses)
{
    sockstream stream("two.invalid", port, patience, patience, patience);
    // The accepted socket is a temporary that closes at the end of this line, so the stream reads
    // 'a' and then the end.
    boost::asio::write(*std::make_unique<tcp::socket>(peer.accept()), boost::asio::buffer("a", 1));
    EXPECT_EQ(stream.get(), 'a');
    EXPECT_EQ(stream.get(), EOF);
    EXPECT_THROW(stream.connect("two.invalid", port, patience, patience, patience), std::exception);

    peer.close();
    log.clear();
    EXPECT_THROW(sockstream("two.invalid", port, patience, patience, patience), boost::system::system_error);
    EXPECT_THAT(log.failures(), testing::ElementsAre("Exception: Connection refused"));
}

TEST_F(SocketStream, AMissedDeadlineClosesTheConnection)
{
    for (const bool reads : {true, false}) {
        sockstreambuf buffer("127.0.0.1", port, patience, soon, soon);
        const std::string block(4096, 'x');
        const auto writeForEver = [&] {
            // The peer reads nothing, so the buffers in between fill up and a write has to wait
            // until its deadline.
            while (true)
                buffer.sputn(block.data(), 4096);
        };
        if (reads)
            EXPECT_THROW(buffer.sgetc(), sockstreambuf_device::read_timeout);
        else
            EXPECT_THROW(writeForEver(), sockstreambuf_device::write_timeout);
        EXPECT_EQ(buffer.sgetc(), EOF);
        EXPECT_THROW(writeForEver(), sockstreambuf_device::connection_closed);
    }
}

TEST_F(SocketStream, TheEndOfTheInputStaysTheEnd)
{
    sockstreambuf buffer("127.0.0.1", port, patience, patience, patience);
    boost::asio::write(*std::make_unique<tcp::socket>(peer.accept()), boost::asio::buffer("a", 1));
    EXPECT_EQ(buffer.sbumpc(), 'a');
    for (int read = 0; read < 3; ++read)
        EXPECT_EQ(buffer.sgetc(), EOF);
}

TEST_F(SocketStream, AnInterruptedWriteIsNotRepeatedAtDestruction)
{
    std::atomic<long> written{0};
    boost::thread worker([&] {
        // Writes have no deadline, so a destructor that tried the rest again would wait for ever,
        // and the join below with it.
        sockstream stream("127.0.0.1", port, patience, patience, boost::posix_time::pos_infin);
        for (const std::string block(4096, 'x');; ++written)
            stream << block;
    });
    long before = 0;
    // Writing is stuck when two looks 100 ms apart find the same count. Asking for more than 0
    // rules out a worker that has not begun.
    EXPECT_TRUE(support::repeatUntil([&] { return written > 0 && std::exchange(before, written) == written; },
                                     [] { std::this_thread::sleep_for(std::chrono::milliseconds(100)); }));
    worker.interrupt();
    worker.join();
}

TEST_F(SocketStream, TheConnectDeadlineCoversTheHandshake)
{
    const support::TempPackage files{BOOK_TEST_OUTPUT};
    for (const std::string name : {"client.pem", "cacert.pem"})
        files.put(name, support::readFile(BOOK_SERVER_FILES "/" + name));
    // The TCP connection succeeds but nobody answers the handshake, so only a deadline that covers
    // both can end this.
    EXPECT_THROW(ssl_sockstream("127.0.0.1", port, soon, patience, patience),
                 ssl_sockstreambuf_device::connect_timeout);
}

TEST_F(SocketStream, AnAttachedSocketStaysItsOwners)
{
    tcp::socket socket(service);
    socket.connect(peer.local_endpoint());
    tcp::socket other = peer.accept();
    auto work = boost::asio::make_work_guard(service);
    std::thread runner([&] { service.run(); });
    {
        sockstream stream(socket, patience, patience);
        boost::asio::write(other, boost::asio::buffer("a", 1));
        EXPECT_EQ(stream.get(), 'a');
        // Nothing flushes this by hand; it must have been sent by the time the stream is gone.
        stream << 'b';
    }
    char last = 0;
    other.read_some(boost::asio::buffer(&last, 1));
    EXPECT_EQ(last, 'b');
    work.reset();
    runner.join();
    EXPECT_TRUE(socket.is_open());
}

} // namespace
