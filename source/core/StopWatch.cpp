#include "core/StopWatch.h"

#include <sys/time.h>

namespace zu {

void StopWatch::start()
{
    timeval now;
    gettimeofday(&now, nullptr);
    seconds = int32_t(now.tv_sec);
    microseconds = int32_t(now.tv_usec);
}

int32_t StopWatch::getTime() const
{
    StopWatch now;
    now.start();
    // Both counts wrap around in the same way, so their difference holds.
    const auto milliseconds = [](const StopWatch& watch) {
        return uint32_t(watch.seconds) * 1000 + uint32_t(watch.microseconds) / 1000;
    };
    return int32_t(milliseconds(now) - milliseconds(*this));
}

} // namespace zu
