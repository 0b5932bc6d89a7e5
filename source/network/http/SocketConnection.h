#pragma once

#include "network/http/Certificates.h"
#include "network/http/SocketStream.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/write.hpp>
#include <boost/thread/condition_variable.hpp>
#include <boost/thread/mutex.hpp>
#include <boost/thread/thread_only.hpp>

#include <fcntl.h>
#include <optional>
#include <tuple>
#include <vector>

/// The inside of a socket device: what the caller, the I/O thread and a name lookup share. For SocketStream.cpp only.
///
/// Only the I/O thread touches the socket while it runs. Completion handlers hold the connection and their operation,
/// with its bytes, so one that comes after its call has given up finds everything in place.
template <class... Layers>
class basic_sockstreambuf_device<Layers...>::Connection : public std::enable_shared_from_this<Connection> {
    using Stream = std::tuple_element_t<sizeof...(Layers) - 1, std::tuple<Layers...>>;
    using ErrorCode = boost::system::error_code;
    using Endpoints = std::vector<boost::asio::ip::tcp::endpoint>;
    using Lock = boost::unique_lock<boost::mutex>;

    struct Operation {
        bool done = false;
        ErrorCode error;
        std::vector<char> bytes;
        size_t count = 0;
    };
    using Pending = std::shared_ptr<Operation>;

    /// What `connect` makes, in the order in which one part needs the other.
    struct Owned {
        boost::asio::io_context service{1};
        boost::asio::executor_work_guard<boost::asio::io_context::executor_type> work{service.get_executor()};
        std::optional<boost::asio::ssl::context> context;
        std::optional<Stream> stream;
        boost::thread ioThread;
    };

public:
    static constexpr bool isSecure = std::is_same_v<Stream, ssl_socket>;

    void attach(Stream& borrowed)
    {
        const Lock lock(mutex);
        requireNoStream();
        stream = &borrowed;
    }

    void connect(const std::string& host, uint16_t port, const Duration& timeout)
    {
        requireNoStream();
        makeStream(host);

        Lock lock(mutex);
        if (aborted)
            throw connect_timeout();
        stream = &*owned->stream;
        owned->ioThread = boost::thread([&service = owned->service] { service.run(); });
        const auto operation = std::make_shared<Operation>();
        resolve(host, port, operation);
        if (!wait(lock, *operation, timeout)) {
            owned->service.stop();
            throw connect_timeout();
        }
        if (operation->error) {
            lock.unlock();
            release();
            throw boost::system::system_error(operation->error);
        }
    }

    size_t read(char* buffer, size_t size, const Duration& timeout)
    {
        if (aborted)
            throw read_timeout();
        if (delivered == received.count && !received.error)
            receive(owned ? readAheadBytes : size, timeout);
        if (delivered == received.count) {
            // It stays: the socket announces its end once, and another read would wait for news until the deadline.
            if (received.error == boost::asio::error::eof || received.error == boost::asio::error::bad_descriptor)
                return 0;
            throw boost::system::system_error(received.error);
        }
        const size_t count = std::min(size, received.count - delivered);
        std::copy_n(received.bytes.data() + delivered, count, buffer);
        delivered += count;
        return count;
    }

    size_t write(const char* characters, size_t count, const Duration& timeout)
    {
        Lock lock(mutex);
        if (aborted)
            throw write_timeout();
        // After an interrupted write the stream's destructor would send the same bytes again, and wait for that.
        if (closing || std::exchange(writing, true))
            throw connection_closed();

        const auto operation = std::make_shared<Operation>();
        operation->bytes.assign(characters, characters + count);
        onIoThread([this, operation] {
            boost::asio::async_write(
                *stream, boost::asio::buffer(operation->bytes),
                locked([this, operation](ErrorCode error, size_t) { handler(error, *operation); }));
        });
        const bool inTime = wait(lock, *operation, timeout);
        writing = false;
        if (!inTime)
            throw write_timeout();
        if (operation->error == boost::asio::error::broken_pipe ||
            operation->error == boost::asio::error::bad_descriptor)
            throw connection_closed();
        if (operation->error)
            throw boost::system::system_error(operation->error);
        return count;
    }

    void abort()
    {
        const Lock lock(mutex);
        aborted = true;
        closeSoon();
        finished.notify_one();
    }

    /// Ends the I/O thread and closes an own socket; forgets a borrowed one. Never waits for a name lookup.
    void release()
    {
        Lock lock(mutex);
        if (stream && !owned && closing)
            closeSocket();
        stream = nullptr;
        lock.unlock();

        if (!owned)
            return;
        const boost::this_thread::disable_interruption mustJoin;
        owned->service.stop();
        if (owned->ioThread.joinable())
            owned->ioThread.join();
        owned.reset();
    }

private:
    /// The stream buffer asks for 4096 bytes at a time. Two thread switches for each would slow a download to a tenth.
    static constexpr size_t readAheadBytes = 256 * 1024;

    void requireNoStream() const
    {
        if (stream)
            throw std::runtime_error("socketstreambuf_device already attached/connected");
    }

    void makeStream([[maybe_unused]] const std::string& host)
    {
        owned = std::make_unique<Owned>();
        if constexpr (isSecure) {
            owned->stream.emplace(owned->service,
                                  setupCertificates(owned->context.emplace(boost::asio::ssl::context::sslv23)));
            owned->stream->set_verify_callback(boost::asio::ssl::host_name_verification(host));
        } else {
            owned->stream.emplace(owned->service);
        }
    }

    /// Makes a completion handler that runs under the mutex, and not at all once the connection is released.
    template <class Function>
    auto locked(Function function)
    {
        return [self = this->shared_from_this(), function = std::move(function)](auto... results) {
            const Lock lock(self->mutex);
            if (self->stream)
                function(results...);
        };
    }

    /// The mutex is held.
    template <class Function>
    void onIoThread(Function function)
    {
        if (stream)
            boost::asio::post(stream->get_executor(), locked(std::move(function)));
    }

    /// False, with the connection closed, when the deadline passed or the operation was aborted.
    bool wait(Lock& lock, const Operation& operation, const Duration& timeout)
    {
        // With a duration, rather than a time of day, Boost waits on the monotonic clock.
        if (timeout > Duration(0, 0, 0))
            finished.timed_wait(lock, timeout, [&] { return operation.done || aborted; });
        if (operation.done && !aborted && operation.error != boost::asio::error::operation_aborted)
            return true;
        closeSoon();
        return false;
    }

    void closeSoon()
    {
        closing = true;
        onIoThread([this] { closeSocket(); });
    }

    void closeSocket()
    {
        ErrorCode ignored;
        stream->lowest_layer().close(ignored);
    }

    /// A name lookup cannot be cancelled, so it gets a thread that nobody waits for.
    void resolve(const std::string& host, uint16_t port, const Pending& operation)
    {
        const auto report = [this, operation](ErrorCode error, const Endpoints& endpoints) {
            onIoThread([=] { resolveHandler(error, endpoints, operation); });
        };
        ErrorCode isName;
        if (const auto address = boost::asio::ip::make_address(host, isName); !isName)
            return report({}, {{address, port}});

        boost::thread([host, port, report = locked(report)] {
            using Resolver = boost::asio::ip::tcp::resolver;
            boost::asio::io_context service;
            ErrorCode error;
            const auto found =
                Resolver(service).resolve(host, std::to_string(port), Resolver::address_configured, error);
            report(error, Endpoints(found.begin(), found.end()));
        }).detach();
    }

    void resolveHandler(ErrorCode error, const Endpoints& endpoints, const Pending& operation)
    {
        if (error)
            handler(error, *operation);
        else
            tryNextAddress(boost::asio::error::host_not_found, endpoints, operation);
    }

    void tryNextAddress(ErrorCode lastError, const Endpoints& endpoints, const Pending& operation)
    {
        if (endpoints.empty() || closing)
            return handler(lastError, *operation);
        closeSocket();
        const Endpoints remaining(endpoints.begin() + 1, endpoints.end());
        auto& socket = stream->lowest_layer();
        socket.async_connect(endpoints.front(),
                             locked([=](ErrorCode error) { connectHandler(error, remaining, operation); }));
        // A child process that inherited the socket would keep the connection open.
        ::fcntl(socket.native_handle(), F_SETFD, FD_CLOEXEC);
    }

    void connectHandler(ErrorCode error, const Endpoints& remaining, const Pending& operation)
    {
        if (error)
            return tryNextAddress(error, remaining, operation);

        // Writes are buffered already, and `receiveAvailable` must not block.
        auto& socket = stream->lowest_layer();
        socket.set_option(boost::asio::ip::tcp::no_delay(true), error);
        socket.non_blocking(true, error);
        if constexpr (isSecure)
            if (!error)
                return stream->async_handshake(Stream::client,
                                               locked([=](ErrorCode result) { handshakeHandler(result, *operation); }));
        handler(error, *operation);
    }

    void handshakeHandler(ErrorCode error, Operation& operation) { handler(error, operation); }

    void handler(ErrorCode error, Operation& operation)
    {
        operation.error = error;
        operation.done = true;
        finished.notify_one();
    }

    /// Refills `received`. An error that follows some bytes is kept behind them.
    void receive(size_t capacity, const Duration& timeout)
    {
        Lock lock(mutex);
        if (closing) {
            received.error = boost::asio::error::bad_descriptor;
            return;
        }
        const auto operation = std::make_shared<Operation>();
        operation->bytes = std::move(received.bytes);
        operation->bytes.resize(capacity);
        onIoThread([this, operation, readsAhead = owned != nullptr] {
            stream->async_read_some(boost::asio::buffer(operation->bytes), locked([=](ErrorCode error, size_t count) {
                                        operation->count = count;
                                        handler(error || !readsAhead ? error : receiveAvailable(*operation),
                                                *operation);
                                    }));
        });
        if (!wait(lock, *operation, timeout))
            throw read_timeout();
        received = std::move(*operation);
        delivered = 0;
    }

    /// Adds what has arrived already: one TLS read yields a single record of at most 16 KB.
    ErrorCode receiveAvailable(Operation& operation)
    {
        ErrorCode error;
        while (!error && operation.count < operation.bytes.size())
            operation.count += stream->read_some(boost::asio::buffer(operation.bytes) + operation.count, error);
        return error == boost::asio::error::would_block ? ErrorCode() : error;
    }

    // The caller's thread only.
    std::unique_ptr<Owned> owned;
    Operation received;
    size_t delivered = 0;
    bool writing = false;

    boost::mutex mutex;
    boost::condition_variable finished;
    /// Null before `connect` or `attach` and after `release`.
    Stream* stream = nullptr;
    bool closing = false;
    std::atomic<bool> aborted{false};
};
