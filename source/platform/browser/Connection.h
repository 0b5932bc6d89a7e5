#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

/// The protocol between the book and its browser program. Both sides compile this file.
///
/// The program inherits two descriptors: a stream socket for messages, and a memory file for the latest picture (RGBA,
/// rows tightly packed, top row first). Its arguments are the hosts that it may reach. On the socket a message is six
/// 32-bit words in the machine's byte order (kind, four numbers, length of the text) and then the text.
namespace pelio2d::browser {

constexpr int socketDescriptor = 3, pictureDescriptor = 4;
/// Pixels; larger pictures are refused.
constexpr int longestSide = 8192;

enum class Kind : int32_t {
    // From the book.
    Resize,     ///< Width and height in CSS pixels, and device pixels per 1000 of them.
    SetVisible, ///< 1 or 0.
    LoadFile,   ///< Text: an absolute path.
    LoadUrl,    ///< Text: the URL.
    StopLoading,
    Evaluate,     ///< Text: a script.
    Touch,        ///< A `TouchStep`, then x and y in device pixels from the top left.
    Scroll,       ///< The place as x and y in device pixels, and by how many CSS pixels down.
    Decision,     ///< The number of a `Navigation`, and 1 to load it or 0.
    PictureTaken, ///< The memory file may be written again.
    Ping,         ///< Answered with `Pong` once the page's own process has run a script.

    // From the program.
    Navigation, ///< A number for the `Decision`. Text: the URL.
    Picture,    ///< Width and height of what the memory file now holds.
    Pong,
    Warning, ///< Text: what went wrong. The page goes on.
    Failure, ///< Text: why the page is gone.
};

enum class TouchStep : int32_t { Down, Move, Up };

struct Message {
    Kind kind;
    std::array<int32_t, 4> numbers{};
    std::string text{};
};

/// One end of the socket. No operation blocks: what the peer does not take yet stays queued.
class Connection {
public:
    /// Takes over the descriptor.
    explicit Connection(int socket) : _socket(socket) {}
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;
    ~Connection();

    void send(const Message& message);
    /// Writes as much of the queue as the socket takes.
    void flush();
    /// The next message that has arrived whole.
    std::optional<Message> receive();
    /// False once the peer has closed its end, has broken the format, or has let the queue grow too long.
    bool isOpen() const { return _open; }

private:
    std::optional<Message> takeBuffered();

    const int _socket;
    std::string _input, _output;
    bool _open = true;
};

} // namespace pelio2d::browser
