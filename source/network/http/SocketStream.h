#pragma once

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/date_time/posix_time/posix_time_duration.hpp>
#include <boost/iostreams/stream_buffer.hpp>
#include <boost/noncopyable.hpp>

#include <istream>
#include <memory>
#include <mutex>
#include <stdexcept>

/// Blocking character streams over TCP and TLS in which no connect, read or write outlasts its deadline.
///
/// Every operation runs asynchronously on the connection's own I/O thread while the caller waits for its result.
/// Deadlines are durations on the steady clock; positive infinity means no limit. Every wait is an interruption point
/// of Boost.Thread. A stream serves one thread; only `abort` may come from another.
///
/// `Layers` is what a caller can `attach`: a TCP socket, or a TLS context and a TLS stream. The names to use are at the
/// end of this file.
template <class... Layers>
class basic_sockstreambuf_device {
public:
    using char_type = char;
    using category = boost::iostreams::bidirectional_device_tag;
    using Duration = boost::posix_time::time_duration;

    struct connection_closed : std::runtime_error {
        connection_closed() : std::runtime_error("Connection closed") {}
    };
    struct connect_timeout : std::runtime_error {
        connect_timeout() : std::runtime_error("Connect timeout") {}
    };
    struct read_timeout : std::runtime_error {
        read_timeout() : std::runtime_error("Read timeout") {}
    };
    struct write_timeout : std::runtime_error {
        write_timeout() : std::runtime_error("Write timeout") {}
    };

    basic_sockstreambuf_device(const Duration& readTimeout, const Duration& writeTimeout);
    /// Copies the deadlines only. The stream buffer copies its device once, when it is opened.
    basic_sockstreambuf_device(const basic_sockstreambuf_device& other);
    basic_sockstreambuf_device& operator=(const basic_sockstreambuf_device&) = delete;
    virtual ~basic_sockstreambuf_device();

    /// Borrows an open connection. No thread is started: the caller runs the socket's I/O service.
    void attach(Layers&... layers);
    /// One deadline covers the name lookup, every address tried and the TLS handshake.
    void connect(const std::string& host, uint16_t port, const Duration& timeout);

    /// 0 at the end of the input. A missed deadline closes the connection, here and in `write`.
    std::streamsize read(char* buffer, std::streamsize size);
    std::streamsize write(const char* characters, std::streamsize count);

    void setReadTimeout(const Duration& timeout) { readTimeout = timeout; }
    void setWriteTimeout(const Duration& timeout) { writeTimeout = timeout; }

    /// Closes the connection. The waiting call and every later one throw their timeout exception at once.
    void abort();

private:
    class Connection;

    Duration readTimeout, writeTimeout;
    const std::shared_ptr<Connection> connection;
};

template <class... Layers>
class basic_sockstreambuf
    : public boost::iostreams::stream_buffer<basic_sockstreambuf_device<Layers...>, std::char_traits<char>,
                                             std::allocator<char>, boost::iostreams::bidirectional>,
      private boost::noncopyable {
public:
    using Device = basic_sockstreambuf_device<Layers...>;
    using Duration = typename Device::Duration;

    basic_sockstreambuf();
    basic_sockstreambuf(Layers&... layers, const Duration& readTimeout, const Duration& writeTimeout);
    basic_sockstreambuf(const std::string& host, uint16_t port, const Duration& connectTimeout,
                        const Duration& readTimeout, const Duration& writeTimeout);
    ~basic_sockstreambuf() override;

    /// A buffer is attached or connected once only, whether or not that succeeds.
    void attach(Layers&... layers, const Duration& readTimeout, const Duration& writeTimeout);
    void connect(const std::string& host, uint16_t port, const Duration& connectTimeout, const Duration& readTimeout,
                 const Duration& writeTimeout);

    void setReadTimeout(const Duration& timeout);
    void setWriteTimeout(const Duration& timeout);
    /// Also holds when it comes before `connect`.
    void abort();

private:
    Device& openDevice(const Duration& readTimeout, const Duration& writeTimeout);

    std::mutex opening;
    Device* device = nullptr;
    bool aborted = false;
};

/// Reading and writing pass the device's exceptions on. A flush turns them all, and an interruption too, into
/// `std::ios_base::failure`.
template <class... Layers>
class basic_sockstream : public std::iostream, public boost::noncopyable {
public:
    using Duration = boost::posix_time::time_duration;

    basic_sockstream();
    basic_sockstream(Layers&... layers, const Duration& readTimeout, const Duration& writeTimeout);
    basic_sockstream(const std::string& host, uint16_t port, const Duration& connectTimeout,
                     const Duration& readTimeout, const Duration& writeTimeout);
    ~basic_sockstream() override;

    void attach(Layers&... layers, const Duration& readTimeout, const Duration& writeTimeout);
    void connect(const std::string& host, uint16_t port, const Duration& connectTimeout, const Duration& readTimeout,
                 const Duration& writeTimeout);

    /// Stays true after a failure.
    bool connected() const { return isConnected; }
    void abort();

private:
    void installBuffer();

    basic_sockstreambuf<Layers...> buffer;
    bool isConnected = false;
};

using tcp_socket = boost::asio::ip::tcp::socket;
using sockstreambuf_device = basic_sockstreambuf_device<tcp_socket>;
using sockstreambuf = basic_sockstreambuf<tcp_socket>;
using sockstream = basic_sockstream<tcp_socket>;

/// The TLS streams verify the server's chain and host name, present the client's certificate (see Certificates.h) and
/// send neither a server name indication nor a closure alert. A connection that ends without the server's closure
/// alert is an error, not the end of the input.
using ssl_socket = boost::asio::ssl::stream<tcp_socket>;
using ssl_sockstreambuf_device = basic_sockstreambuf_device<boost::asio::ssl::context, ssl_socket>;
using ssl_sockstreambuf = basic_sockstreambuf<boost::asio::ssl::context, ssl_socket>;
using ssl_sockstream = basic_sockstream<boost::asio::ssl::context, ssl_socket>;
