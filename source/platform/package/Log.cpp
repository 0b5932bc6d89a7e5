/*
 * Formats printf-style messages into one string and hands each to the current sink, or to the
 * standard error stream when there is none. The public log functions differ only in priority and
 * tag and meet in `write`. A failed assertion takes the same path and then reaches a separate
 * observer. The sink is guarded by a mutex, the observer is an atomic pointer.
 */
#include "platform/package/Log.h"

#include "platform/package/AssertionObserver.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <memory>
#include <mutex>

namespace pelio2d {
namespace {

// Never destroyed: static objects of every module may log from their own destructors.
struct Outlet {
    std::mutex mutex;
    std::shared_ptr<LogSink> sink;
};

Outlet& outlet()
{
    static auto* instance = new Outlet;
    return *instance;
}

std::atomic<AssertionObserver> assertionObserver{nullptr};

std::string formatted(const char* format, va_list arguments)
{
    va_list again;
    // The first `vsnprintf` only measures and uses up its argument list, so the second one needs
    // its own.
    va_copy(again, arguments);
    const int length = std::vsnprintf(nullptr, 0, format, again);
    va_end(again);
    if (length <= 0)
        return {};
    // One more for the terminator, which is dropped again: "abc" measures 3, takes 4 and ends as
    // 3.
    std::string text(size_t(length) + 1, '\0');
    std::vsnprintf(text.data(), text.size(), format, arguments);
    text.pop_back();
    return text;
}

// The letters follow the order of `LogPriority`, so a warning tagged "net" begins with "W/net: ".
void write(LogPriority priority, const std::string& tag, const std::string& line)
{
    std::shared_ptr<LogSink> sink;
    {
        std::lock_guard lock(outlet().mutex);
        // The sink is called on a copy after the unlock, so it may log or be replaced meanwhile.
        // Several threads may be inside it at once.
        sink = outlet().sink;
    }
    if (sink)
        return (*sink)(priority, tag, line);

    // One call for the whole line, so that lines of several threads do not mix.
    const std::string whole = (tag.empty() ? "" : "DIWE"[int(priority)] + ("/" + tag) + ": ") + line + "\n";
    std::fwrite(whole.data(), 1, whole.size(), stderr);
}

} // namespace

void logLine(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatted(format, arguments);
    va_end(arguments);
    write(LogPriority::Info, {}, line);
}

void logWarning(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatted(format, arguments);
    va_end(arguments);
    write(LogPriority::Warning, {}, line);
}

void logError(const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatted(format, arguments);
    va_end(arguments);
    write(LogPriority::Error, {}, line);
}

void logTagged(LogPriority priority, const char* tag, const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    const std::string line = formatted(format, arguments);
    va_end(arguments);
    write(priority, tag, line);
}

void assertionFailed(const char* text, const char* file, const char* function, int line)
{
    logError("Assert failed: %s", text);
    logTagged(LogPriority::Error, "assert", "%s:%d in %s", file, line, function);
    // Comes after both lines, so the log is complete when the observer runs.
    noteFailedAssertion(text);
}

void setAssertionObserver(AssertionObserver observer)
{
    assertionObserver = observer;
}

void noteFailedAssertion(const char* text)
{
    // Loaded once, so the pointer tested is the pointer called.
    if (const AssertionObserver observer = assertionObserver)
        observer(text);
}

void setLogSink(LogSink sink)
{
    // After the swap this holds the old sink, which is released after the unlock; its destructor
    // may therefore log.
    auto next = sink ? std::make_shared<LogSink>(std::move(sink)) : nullptr;
    std::lock_guard lock(outlet().mutex);
    outlet().sink.swap(next);
}

} // namespace pelio2d
