#pragma once

#include <cstdint>

namespace zu {

/// Milliseconds since `start`, exact for up to 24 days.
class StopWatch {
public:
    void start();
    int32_t getTime() const;

private:
    int32_t seconds = 0;
    int32_t microseconds = 0;
};

} // namespace zu
