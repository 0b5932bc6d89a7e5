/*
 * Runs the browser program as a child process and links it to the book by a socket for messages, a
 * memory file for pictures and a pipe for what it prints. `start` makes these and spawns the
 * program; after that the owner calls `update` and `receive` over and over, which move messages,
 * log output and measure how long the program has been unresponsive. Printed lines are also kept,
 * to explain a lost connection. Destruction kills the whole process group at once and leaves the
 * wait for its leader to a background thread, which `awaitKilled` joins.
 */
#include "platform/browser/BrowserProcess.h"

#include "platform/package/Log.h"
#include "platform/package/Package.h"

#include <algorithm>
#include <csignal>
#include <cstring>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <future>
#include <spawn.h>
#include <sstream>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace pelio2d::browser {

using namespace std::chrono_literals;

namespace {

constexpr auto programName = "book-browser";

/// Closes what was not handed on.
struct Descriptor {
    ~Descriptor()
    {
        if (number >= 0)
            close(number);
    }
    int release() { return std::exchange(number, -1); }

    int number = -1;
};

std::string findProgram()
{
    namespace fs = std::filesystem;
    std::error_code ignored;
    Dl_info library{};
    dladdr(reinterpret_cast<void*>(&findProgram), &library);
    // From a library at /opt/book/lib this tries /opt/book/lib, /opt/book/libexec and
    // /opt/libexec, then the same ways from the running executable. `canonical` resolves links
    // first, so the search starts where the file really lies.
    for (const char* neighbour : {library.dli_fname ? library.dli_fname : "", "/proc/self/exe"}) {
        // A relative name would be looked up from the working folder, which is the writable one.
        const fs::path folder = neighbour[0] == '/' ? fs::canonical(neighbour, ignored).parent_path() : "";
        for (const char* way : {".", "../libexec", "../../libexec"})
            if (const fs::path program = folder / way / programName; !folder.empty() && !access(program.c_str(), X_OK))
                return program.lexically_normal();
    }
    return {};
}

std::vector<char*> environmentOfProgram()
{
    std::vector<char*> entries;
    // What is preloaded into the book, for the JVM's signals or a sanitizer, would disturb WebKit.
    for (char** entry = environ; *entry; ++entry)
        if (std::strncmp(*entry, "LD_PRELOAD=", 11) != 0)
            entries.push_back(*entry);
    entries.push_back(nullptr);
    return entries;
}

/// Zero or an error number.
int spawn(pid_t& process, std::vector<std::string> words, int socket, int picture, int output)
{
    // These point into `words`, which is taken by value and so outlives the spawn.
    std::vector<char*> arguments;
    for (std::string& word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);

    // The picture may lie where the socket goes, so it takes a detour.
    const int aside = std::max({socket, picture, output, pictureDescriptor}) + 1;
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // With the picture at 3, the socket at 5 and the output at 7, the picture waits at 8 while the
    // socket takes 3. The order matters: output is copied before 3 and 4 are overwritten, and the
    // socket before 4 is.
    posix_spawn_file_actions_adddup2(&files, picture, aside);
    posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&files, output, STDERR_FILENO);
    posix_spawn_file_actions_adddup2(&files, socket, socketDescriptor);
    posix_spawn_file_actions_adddup2(&files, aside, pictureDescriptor);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    // The copies made by `dup2` do not close on exec, so the one at `aside` has to be closed here.
    posix_spawn_file_actions_addclosefrom_np(&files, pictureDescriptor + 1);

    // Blocked and ignored signals are inherited through exec, so both are reset for the child.
    sigset_t none, all;
    sigemptyset(&none);
    sigfillset(&all);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setsigmask(&attributes, &none);
    posix_spawnattr_setsigdefault(&attributes, &all);
    // With no group number set, the child leads a new group named by its own process number. The
    // destructor's kill relies on that.
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP | POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF);

    const int error =
        posix_spawn(&process, arguments[0], &files, &attributes, arguments.data(), environmentOfProgram().data());
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    return error;
}

/// One for each killed program: taking a browser down takes longer than a frame.
std::vector<std::future<void>>& reapers()
{
    // Never freed: the destructor of such a future waits for its thread, which would hold up the
    // exit of the book.
    static auto& list = *new std::vector<std::future<void>>;
    return list;
}

std::nullptr_t cannotStart(const std::string& reason)
{
    logError("The browser cannot be started: %s", reason.c_str());
    return nullptr;
}

} // namespace

BrowserProcess::Settings& BrowserProcess::settings()
{
    static auto& instance = *new Settings;
    return instance;
}

std::unique_ptr<BrowserProcess> BrowserProcess::start()
{
    // The folder comes before the hosts, so those begin at the second argument after the program's
    // name.
    std::vector<std::string> words{settings().program.empty() ? findProgram() : settings().program,
                                   Package::folder() + "zufonts"};
    words.insert(words.end(), settings().hosts.begin(), settings().hosts.end());
    if (words[0].empty())
        return cannotStart(std::string(programName) + " is not installed beside the book");

    // The -1 lets each `Descriptor` below skip whatever was not made when a step fails halfway.
    int sockets[2] = {-1, -1}, pipe[2] = {-1, -1};
    Descriptor picture{memfd_create("web page", MFD_CLOEXEC)};
    // The pipe must not block, because `logOutput` reads it on every update, mostly with nothing
    // there.
    const bool isMade = picture.number >= 0 && socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, sockets) == 0 &&
                        pipe2(pipe, O_CLOEXEC | O_NONBLOCK) == 0;
    Descriptor ourSocket{sockets[0]}, itsSocket{sockets[1]}, ourOutput{pipe[0]}, itsOutput{pipe[1]};
    pid_t process = 0;
    // The `&&` chain stops at the first call that fails, so `errno` still holds its error. `spawn`
    // returns its error instead.
    if (const int error = isMade ? spawn(process, words, itsSocket.number, picture.number, itsOutput.number) : errno)
        return cannotStart(words[0] + ": " + std::strerror(error));
    logLine("The browser runs as process %d", int(process));
    // The program's own ends are closed on return. If the book kept a copy of that socket end, the
    // death of the program would never show as a closed connection.
    return std::unique_ptr<BrowserProcess>(
        new BrowserProcess(process, ourSocket.release(), picture.release(), ourOutput.release()));
}

BrowserProcess::BrowserProcess(pid_t process, int socket, int picture, int output)
    : _process(process), _connection(socket), _picture(picture), _output(output)
{
}

BrowserProcess::~BrowserProcess()
{
    // The minus sign addresses the group, helpers included. Output is read once more afterwards,
    // before the pipe goes; the socket is closed by `_connection` itself.
    kill(-_process, SIGKILL);
    logOutput();
    close(_output);
    close(_picture);

    auto& all = reapers();
    const auto isDone = [](auto& reaper) { return reaper.wait_for(0s) == std::future_status::ready; };
    all.erase(std::remove_if(all.begin(), all.end(), isDone), all.end());
    // The future has to be stored, since dropping it here would wait for the thread. The process
    // number is captured by value because this object is gone before the thread ends.
    all.push_back(std::async(std::launch::async, [process = _process] {
        while (waitpid(process, nullptr, 0) < 0 && errno == EINTR) {
        }
    }));
}

void BrowserProcess::awaitKilled()
{
    // Each future joins its thread.
    reapers().clear();
}

void BrowserProcess::update()
{
    _connection.flush();
    logOutput();

    const auto now = Clock::now();
    // A gap of ten seconds between two frames counts as 250 ms, so a book that was suspended does
    // not find its page hung. With a patience of 30 s the ping goes out after 3 s, and just one is
    // under way at a time.
    _sincePong += std::min<Clock::duration>(now - std::exchange(_lastUpdate, now), 250ms);
    if (_sincePong > settings().patience / 10 && !std::exchange(_awaitsPong, true))
        send({Kind::Ping});
}

std::optional<Message> BrowserProcess::receive()
{
    // Pongs are used up here, and they alone reset the clock: other messages do not prove that the
    // page still runs scripts. What was printed before a message cannot explain a later failure,
    // so it is forgotten.
    while (auto message = _connection.receive()) {
        _lastWords.clear();
        if (message->kind != Kind::Pong)
            return message;
        _sincePong = {};
        _awaitsPong = false;
    }
    // This comes after the buffered messages are used up. The state stays, so further calls report
    // the failure again until the owner drops the object.
    if (!_connection.isOpen()) {
        logOutput();
        return Message{Kind::Failure, {}, "the connection to it is lost" + _lastWords};
    }
    if (_sincePong > settings().patience)
        return Message{Kind::Failure, {}, "it does not answer"};
    return {};
}

const std::vector<unsigned char>& BrowserProcess::readPicture(int width, int height)
{
    const bool isPossible = width > 0 && height > 0 && width <= longestSide && height <= longestSide;
    // An impossible size becomes zero bytes, for which `pread` returns 0 and the result is empty.
    // Reading at a fixed offset also leaves alone the file position, which the program shares.
    _pixels.resize(isPossible ? size_t(width) * height * 4 : 0);
    // Read, not mapped: a file that shrinks under a mapping would kill the book.
    if (pread(_picture, _pixels.data(), _pixels.size(), 0) != ssize_t(_pixels.size()))
        _pixels.clear();
    return _pixels;
}

void BrowserProcess::logOutput()
{
    char bytes[4096];
    // At most 4096 bytes are taken per call and the rest waits for the next, so a long line may be
    // logged in two pieces.
    const ssize_t count = read(_output, bytes, sizeof bytes);
    if (count <= 0)
        return;
    std::istringstream text(std::string(bytes, size_t(count)));
    for (std::string line; std::getline(text, line);)
        if (!line.empty()) {
            logTagged(LogPriority::Debug, "browser", "%s", line.c_str());
            _lastWords = ": " + line;
        }
}

} // namespace pelio2d::browser
