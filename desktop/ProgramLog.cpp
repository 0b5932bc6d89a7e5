/*
 * Collects log lines from any thread and hands them to the terminal, the log file and a list for
 * recorded input. `install` creates the shared state and registers `take`, which then receives
 * each line. Until `open` names the file, lines gather in memory; `open` writes them out first, so
 * the file keeps their order.
 */
#include "desktop/ProgramLog.h"

#include "platform/package/Log.h"

#include <algorithm>
#include <cstdio>
#include <deque>
#include <fcntl.h>
#include <mutex>
#include <unistd.h>

namespace desktop::ProgramLog {

using pelio2d::LogPriority;

namespace {

constexpr size_t largestFile = 1 << 20, mostRememberedLines = 10000;

// The mutex guards all fields. `beginFile` and `writeToFile` don't lock it themselves: their
// callers hold it already, and it cannot be locked twice.
struct State {
    std::mutex mutex;
    Terminal terminal = Terminal::Failures;
    /// Empty until the log is opened.
    std::string path;
    /// What came before that: all of it, and what the terminal did not show.
    std::string early, earlyChatter;
    int file = -1;
    size_t fileSize = 0;
    bool remembers = false;
    std::deque<std::string> remembered;

    void beginFile()
    {
        // The renaming replaces an older book.log.1, so one earlier file is kept. Where there is
        // no book.log yet it fails without consequence.
        if (file >= 0)
            close(file);
        std::rename(path.c_str(), (path + ".1").c_str());
        file = ::open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC | O_NOFOLLOW, 0600);
        fileSize = 0;
    }

    void writeToFile(const std::string& text)
    {
        // With 1048500 bytes written, a text of 100 would pass the limit of 1048576, so it goes
        // whole into a new file. An empty file is never exchanged; a text above the limit is cut
        // instead.
        if (file >= 0 && fileSize > 0 && fileSize + text.size() > largestFile)
            beginFile();
        if (file >= 0)
            fileSize += std::max<ssize_t>(0, write(file, text.data(), std::min(text.size(), largestFile)));
    }
};

// Never destroyed: the library logs while it is being unloaded.
State* state;

void take(LogPriority priority, const std::string& tag, const std::string& line)
{
    const char* mark = priority == LogPriority::Error ? "error: " : priority == LogPriority::Warning ? "warning: " : "";
    const std::string text = mark + (tag.empty() ? "" : tag + ": ") + line + "\n";
    const bool isShown = priority >= LogPriority::Warning;

    const std::lock_guard lock(state->mutex);
    if (isShown || state->terminal == Terminal::Everything)
        std::fwrite(text.data(), 1, text.size(), stderr);
    if (state->path.empty()) {
        state->early += text;
        state->earlyChatter += isShown ? "" : text;
    }
    state->writeToFile(text);
    if (state->remembers) {
        state->remembered.push_back(text);
        if (state->remembered.size() > mostRememberedLines)
            state->remembered.pop_front();
    }
}

void install(int, char**, char**)
{
    // The state comes first, because `take` uses it without asking whether it exists.
    state = new State;
    pelio2d::setLogSink(take);
}

// The dynamic loader runs this before the initialisers of any shared library.
__attribute__((section(".preinit_array"), used)) void (*installFirst)(int, char**, char**) = install;

} // namespace

void open(const std::string& folder, Terminal terminal)
{
    const std::lock_guard lock(state->mutex);
    state->terminal = terminal;
    state->path = folder + "/book.log";
    state->beginFile();
    state->writeToFile(state->early);
    // Warnings and errors were shown when they came, so only the rest is printed now.
    if (terminal == Terminal::Everything)
        std::fputs(state->earlyChatter.c_str(), stderr);
}

void remember()
{
    const std::lock_guard lock(state->mutex);
    state->remembers = true;
}

bool takeLine(const std::string& text)
{
    const std::lock_guard lock(state->mutex);
    auto& lines = state->remembered;
    const auto found =
        std::find_if(lines.begin(), lines.end(), [&](auto& line) { return line.find(text) != line.npos; });
    if (found == lines.end())
        return false;
    // Of lines A, B and C, a match in B leaves only C.
    lines.erase(lines.begin(), found + 1);
    return true;
}

void forget()
{
    const std::lock_guard lock(state->mutex);
    state->remembered.clear();
}

} // namespace desktop::ProgramLog
