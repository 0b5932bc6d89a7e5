/*
 * Passes blocking stream calls down three levels: the stream owns a buffer, the buffer owns a
 * device, and the device shares a Connection that does the network work. Connecting or attaching
 * first opens a fresh device in the buffer and then hands it the target; the stream starts to use
 * the buffer after that has succeeded. Reads and writes reach the device through Boost's stream
 * buffer. An abort may come from another thread, even before there is a device, so the buffer
 * remembers it.
 */
#include "network/http/SocketStream.h"

#include "network/http/SocketConnection.h"
#include "platform/package/Log.h"

template <class... Layers>
basic_sockstreambuf_device<Layers...>::basic_sockstreambuf_device(const Duration& readTimeout,
                                                                  const Duration& writeTimeout)
    : readTimeout(readTimeout), writeTimeout(writeTimeout), connection(std::make_shared<Connection>())
{
}

// The copy gets a connection of its own, so destroying the temporary it was copied from does not
// close the one in use.
template <class... Layers>
basic_sockstreambuf_device<Layers...>::basic_sockstreambuf_device(const basic_sockstreambuf_device& other)
    : basic_sockstreambuf_device(other.readTimeout, other.writeTimeout)
{
}

template <class... Layers>
basic_sockstreambuf_device<Layers...>::~basic_sockstreambuf_device()
{
    // Dropping the pointer would not be enough, since pending handlers may own the connection too.
    // This ends the I/O thread.
    connection->release();
}

// For a TLS pair the index is 1: the stream is kept and the context is not. Only an address is
// stored, so the caller's stream must outlive its use here.
template <class... Layers>
void basic_sockstreambuf_device<Layers...>::attach(Layers&... layers)
{
    // The topmost layer knows those below it.
    connection->attach(std::get<sizeof...(Layers) - 1>(std::tie(layers...)));
}

template <class... Layers>
void basic_sockstreambuf_device<Layers...>::connect(const std::string& host, uint16_t port, const Duration& timeout)
{
    connection->connect(host, port, timeout);
}

template <class... Layers>
std::streamsize basic_sockstreambuf_device<Layers...>::read(char* buffer, std::streamsize size)
{
    // A size of zero must not reach the connection, which could wait for bytes that nobody asked
    // for.
    return size > 0 ? std::streamsize(connection->read(buffer, size_t(size), readTimeout)) : 0;
}

template <class... Layers>
std::streamsize basic_sockstreambuf_device<Layers...>::write(const char* characters, std::streamsize count)
{
    return std::streamsize(connection->write(characters, size_t(count), writeTimeout));
}

template <class... Layers>
void basic_sockstreambuf_device<Layers...>::abort()
{
    connection->abort();
}

template <class... Layers>
basic_sockstreambuf<Layers...>::basic_sockstreambuf() = default;

template <class... Layers>
basic_sockstreambuf<Layers...>::basic_sockstreambuf(Layers&... layers, const Duration& readTimeout,
                                                    const Duration& writeTimeout)
{
    attach(layers..., readTimeout, writeTimeout);
}

template <class... Layers>
basic_sockstreambuf<Layers...>::basic_sockstreambuf(const std::string& host, uint16_t port,
                                                    const Duration& connectTimeout, const Duration& readTimeout,
                                                    const Duration& writeTimeout)
{
    // This bypasses the buffer's own `connect`, so a failure here is not logged.
    openDevice(readTimeout, writeTimeout).connect(host, port, connectTimeout);
}

template <class... Layers>
basic_sockstreambuf<Layers...>::~basic_sockstreambuf() = default;

template <class... Layers>
void basic_sockstreambuf<Layers...>::attach(Layers&... layers, const Duration& readTimeout,
                                            const Duration& writeTimeout)
{
    openDevice(readTimeout, writeTimeout).attach(layers...);
}

template <class... Layers>
void basic_sockstreambuf<Layers...>::connect(const std::string& host, uint16_t port, const Duration& connectTimeout,
                                             const Duration& readTimeout, const Duration& writeTimeout)
{
    // True for plain TCP; a TLS buffer passes its failures on without logging them.
    constexpr bool logsFailures = std::is_same_v<Device, sockstreambuf_device>;
    try {
        openDevice(readTimeout, writeTimeout).connect(host, port, connectTimeout);
    } catch (const std::exception& error) {
        if (logsFailures)
            pelio2d::logWarning("Exception: %s", error.what());
        throw;
    } catch (...) {
        // An interruption, which is no failure.
        if (logsFailures)
            pelio2d::logLine("Unknown exception");
        throw;
    }
}

template <class... Layers>
void basic_sockstreambuf<Layers...>::setReadTimeout(const Duration& timeout)
{
    // Without a device this does nothing: `connect` and `attach` bring their own deadlines.
    if (device)
        device->setReadTimeout(timeout);
}

template <class... Layers>
void basic_sockstreambuf<Layers...>::setWriteTimeout(const Duration& timeout)
{
    if (device)
        device->setWriteTimeout(timeout);
}

template <class... Layers>
void basic_sockstreambuf<Layers...>::abort()
{
    // The lock closes the gap around opening: either the device is there and is aborted here, or
    // `openDevice` finds the flag afterwards. It is not held during a connect, which can therefore
    // be interrupted.
    const std::lock_guard lock(opening);
    aborted = true;
    if (device)
        device->abort();
}

template <class... Layers>
auto basic_sockstreambuf<Layers...>::openDevice(const Duration& readTimeout, const Duration& writeTimeout) -> Device&
{
    const std::lock_guard lock(opening);
    this->open(Device(readTimeout, writeTimeout));
    // `open` stores a copy, and the pointer must name that one, because the temporary is gone
    // after the previous line.
    device = &**this;
    // `connect` then throws its timeout before it looks up the name; `attach` succeeds, and the
    // first read or write throws.
    if (aborted)
        device->abort();
    return *device;
}

// The member `buffer` does not exist yet when the base is built. A null buffer sets badbit, so
// input and output fail until `installBuffer`.
template <class... Layers>
basic_sockstream<Layers...>::basic_sockstream() : std::iostream(nullptr)
{
}

template <class... Layers>
basic_sockstream<Layers...>::basic_sockstream(Layers&... layers, const Duration& readTimeout,
                                              const Duration& writeTimeout)
    : basic_sockstream()
{
    attach(layers..., readTimeout, writeTimeout);
}

template <class... Layers>
basic_sockstream<Layers...>::basic_sockstream(const std::string& host, uint16_t port, const Duration& connectTimeout,
                                              const Duration& readTimeout, const Duration& writeTimeout)
    : basic_sockstream()
{
    connect(host, port, connectTimeout, readTimeout, writeTimeout);
}

template <class... Layers>
basic_sockstream<Layers...>::~basic_sockstream() = default;

template <class... Layers>
void basic_sockstream<Layers...>::attach(Layers&... layers, const Duration& readTimeout, const Duration& writeTimeout)
{
    buffer.attach(layers..., readTimeout, writeTimeout);
    installBuffer();
}

template <class... Layers>
void basic_sockstream<Layers...>::connect(const std::string& host, uint16_t port, const Duration& connectTimeout,
                                          const Duration& readTimeout, const Duration& writeTimeout)
{
    buffer.connect(host, port, connectTimeout, readTimeout, writeTimeout);
    // Not reached when connecting throws: the stream then stays without a buffer and `connected`
    // stays false.
    installBuffer();
}

template <class... Layers>
void basic_sockstream<Layers...>::abort()
{
    buffer.abort();
}

template <class... Layers>
void basic_sockstream<Layers...>::installBuffer()
{
    // Setting the buffer also clears the badbit left by the null one. It has to come first, as
    // `exceptions` throws at once if badbit is still set.
    rdbuf(&buffer);
    // With this mask the stream rethrows what the device threw instead of just setting badbit. The
    // end of input sets other bits and does not throw.
    exceptions(badbit);
    isConnected = true;
}

// The member definitions are visible in this file only, so another set of layers needs its own
// three lines here.
template class basic_sockstreambuf_device<tcp_socket>;
template class basic_sockstreambuf<tcp_socket>;
template class basic_sockstream<tcp_socket>;

template class basic_sockstreambuf_device<boost::asio::ssl::context, ssl_socket>;
template class basic_sockstreambuf<boost::asio::ssl::context, ssl_socket>;
template class basic_sockstream<boost::asio::ssl::context, ssl_socket>;
