/*
 * Formats a message, puts the prefix of its level before it and passes it to the platform's log; a
 * failed assertion is also reported to the observer.
 */
#include "animation/math/Log.h"

#include "platform/package/AssertionObserver.h"
#include "platform/package/Log.h"

#include <cstdarg>
#include <cstdio>

namespace DUD {

void Log(int level, const char* format, ...)
{
    static constexpr struct {
        const char* prefix;
        void (*log)(const char* format, ...);
    } levels[] = {{"DUD: ", pelio2d::logLine},
                  {"DUD - assert: ", pelio2d::logError},
                  {"DUD - error: ", pelio2d::logError},
                  {"DUD - warning: ", pelio2d::logWarning}};
    char message[16384];
    va_list arguments;
    va_start(arguments, format);
    // Longer messages are cut to 16383 characters and the closing zero.
    std::vsnprintf(message, sizeof(message), format, arguments);
    va_end(arguments);
    // Levels outside 1 to 3 share the plain entry 0.
    const auto& [prefix, log] = levels[level >= 1 && level <= 3 ? level : 0];
    // The finished text goes in as an argument, so a percent sign in it is not read as a format
    // again.
    log("%s%s", prefix, message);
    if (level == 1)
        pelio2d::noteFailedAssertion(message);
}

} // namespace DUD
