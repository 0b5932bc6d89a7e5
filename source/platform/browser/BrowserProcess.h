#pragma once

#include "platform/browser/Connection.h"

#include <chrono>
#include <memory>
#include <sys/types.h>
#include <vector>

namespace pelio2d::browser {

/// The book's handle on one running browser program. Nothing here waits for it. GL thread.
///
/// The program leads a process group with WebKit's helper processes. The destructor kills that group; if the book dies
/// instead, the program sees its socket close and kills the group itself.
class BrowserProcess {
public:
    struct Settings {
        /// Empty: "book-browser" beside the book's library or program, or in "libexec" one or two folders up.
        std::string program;
        /// The only hosts that pages can reach.
        std::vector<std::string> hosts;
        /// A page that runs no script for so long counts as hung. Time without frames is not counted.
        std::chrono::milliseconds patience{30000};
    };
    /// For the programs started from now on.
    static Settings& settings();

    /// Null, with an error in the log, when the program cannot be started.
    static std::unique_ptr<BrowserProcess> start();
    /// Waits until the programs that were killed are gone.
    static void awaitKilled();
    ~BrowserProcess();

    void send(const Message& message) { _connection.send(message); }
    /// Once a frame: sends what is queued, logs what the program printed, and watches for a hang.
    void update();
    /// The next message. A program that has ended or hangs is reported as a `Failure`.
    std::optional<Message> receive();
    /// What a `Picture` announced; empty when it makes no sense.
    const std::vector<unsigned char>& readPicture(int width, int height);

private:
    using Clock = std::chrono::steady_clock;

    BrowserProcess(pid_t process, int socket, int picture, int output);
    void logOutput();

    const pid_t _process;
    Connection _connection;
    const int _picture, _output;
    std::vector<unsigned char> _pixels;
    Clock::time_point _lastUpdate = Clock::now();
    Clock::duration _sincePong{};
    bool _awaitsPong = false;
    /// Printed since the last message: why it ended, such as a library that is missing.
    std::string _lastWords;
};

} // namespace pelio2d::browser
