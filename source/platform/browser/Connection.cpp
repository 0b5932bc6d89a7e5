/*
 * Carries messages over a stream socket as a fixed header followed by the text, without ever
 * waiting. Sending appends to a buffer that `flush` drains as far as the socket takes it;
 * receiving gathers bytes until `takeBuffered` can cut a whole message off the front. Both
 * directions share `_open`, which stays false once it has become so.
 */
#include "platform/browser/Connection.h"

#include <cerrno>
#include <cstring>
#include <sys/socket.h>
#include <unistd.h>

namespace pelio2d::browser {

namespace {

// Six words of 32 bits without padding, so it can be copied to and from the stream as raw bytes.
struct Header {
    Kind kind;
    std::array<int32_t, 4> numbers;
    uint32_t textLength;
};

constexpr size_t mostQueuedBytes = 16 << 20;

bool wouldBlock()
{
    return errno == EAGAIN || errno == EINTR;
}

} // namespace

Connection::~Connection()
{
    close(_socket);
}

void Connection::send(const Message& message)
{
    // A message that would push the queue past 16777216 bytes is not queued and closes the
    // connection for all later ones.
    _open = _open && _output.size() + message.text.size() <= mostQueuedBytes;
    if (!_open)
        return;
    const Header header{message.kind, message.numbers, uint32_t(message.text.size())};
    _output.append(reinterpret_cast<const char*>(&header), sizeof header).append(message.text);
    flush();
}

void Connection::flush()
{
    if (_output.empty())
        return;
    const ssize_t sent = ::send(_socket, _output.data(), _output.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
    // A peer that is gone is noticed by `receive`, after its last messages.
    if (sent >= 0 || !wouldBlock())
        _output.erase(0, sent < 0 ? _output.size() : size_t(sent));
}

std::optional<Message> Connection::receive()
{
    while (_open) {
        if (auto message = takeBuffered())
            return message;
        char bytes[16384];
        const ssize_t count = recv(_socket, bytes, sizeof bytes, MSG_DONTWAIT);
        if (count < 0 && wouldBlock())
            break;
        if (count > 0)
            _input.append(bytes, size_t(count));
        else
            _open = false;
    }
    return {};
}

std::optional<Message> Connection::takeBuffered()
{
    Header header;
    if (_input.size() < sizeof header)
        return {};
    std::memcpy(&header, _input.data(), sizeof header);
    // An excessive length means that the stream can no longer be followed, so nothing after it is
    // read.
    _open = header.textLength <= mostQueuedBytes;
    if (!_open || _input.size() - sizeof header < header.textLength)
        return {};
    Message message{header.kind, header.numbers, _input.substr(sizeof header, header.textLength)};
    _input.erase(0, sizeof header + header.textLength);
    return message;
}

} // namespace pelio2d::browser
