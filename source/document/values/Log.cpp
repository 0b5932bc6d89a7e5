/*
 * Formats messages into fixed buffers on the stack and hands them to the installed
 * SystemInterface, which also supplies the time. ParseError formats its own text first and then
 * goes through Message, so the file name and the text share one limit. Failed assertions take
 * their own path, because they need an answer and must be seen without a host too.
 */
#include "document/values/Log.h"

#include "document/values/SystemInterface.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace Folio::Core {

namespace {

constexpr int message_limit = 1022;

struct Line {
    Line(const char* format, std::va_list arguments) { std::vsnprintf(text, message_limit, format, arguments); }

    char text[message_limit] = {};
};

} // namespace

void Log::Message(Type type, const char* format, ...)
{
    SystemInterface* host = GetSystemInterface();
    if (!host)
        return;
    std::va_list arguments;
    va_start(arguments, format);
    const Line line(format, arguments);
    va_end(arguments);
    host->LogMessage(type, line.text);
}

void Log::ParseError(const String& file, int line_number, const char* format, ...)
{
    std::va_list arguments;
    va_start(arguments, format);
    const Line line(format, arguments);
    va_end(arguments);
    // The finished text goes in as an argument, so percent signs in it are not read as a format.
    if (line_number >= 0)
        Message(Error, "%s:%d: %s", file.CString(), line_number, line.text);
    else
        Message(Error, "%s: %s", file.CString(), line.text);
}

bool Assert(const char* message, const char* file, int line)
{
    char text[1024];
    std::snprintf(text, sizeof(text), "%s\n%s:%d", message, file, line);
    // The host's answer becomes the result; without a host the text goes to stderr and the result
    // is true.
    if (SystemInterface* host = GetSystemInterface())
        return host->LogMessage(Log::Assert, text);
    std::fprintf(stderr, "%s\n", text);
    return true;
}

Time Clock::GetElapsedTime()
{
    SystemInterface* host = GetSystemInterface();
    return host ? host->GetElapsedTime() : 0;
}

} // namespace Folio::Core
