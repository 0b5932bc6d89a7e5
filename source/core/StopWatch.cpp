/*
 * Measures elapsed milliseconds as the difference between two readings of now().
 */
#include "core/StopWatch.h"

namespace zu {

void StopWatch::start()
{
    begin = now();
}

int32_t StopWatch::getTime() const
{
    return int32_t(std::chrono::duration_cast<std::chrono::milliseconds>(now() - begin).count());
}

} // namespace zu
