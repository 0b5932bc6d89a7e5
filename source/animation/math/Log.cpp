#include "animation/math/Log.h"

#include <cstdarg>
#include <cstdio>

namespace DUD {

void Log(int level, const char* format, ...)
{
    static constexpr const char* prefixes[] = {"DUD: ", "DUD - assert: ", "DUD - error: ", "DUD - warning: "};
    char message[16384];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof(message), format, arguments);
    va_end(arguments);
    std::printf("%s%s\n", prefixes[level >= 1 && level <= 3 ? level : 0], message);
}

} // namespace DUD
