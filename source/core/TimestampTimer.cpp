/*
 * Reads the wall clock in whole seconds and tells how long a named timer has run, forgetting it on
 * request.
 */
#include "core/TimestampTimer.h"

#include <ctime>

namespace zu {

int32_t TimestampTimer::getCurrentTimestamp()
{
    return int32_t(std::time(nullptr));
}

int32_t TimestampTimer::getTimer(const std::string& name, bool remove)
{
    const auto found = timers.find(name);
    if (found == timers.end())
        return 0;
    // Read before the erase, which invalidates the iterator.
    const int32_t seconds = getDiff(found->second);
    if (remove)
        timers.erase(found);
    return seconds;
}

} // namespace zu
