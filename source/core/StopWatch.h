#pragma once

#include <chrono>
#include <cstdint>

namespace zu {

/// Milliseconds since `start`, exact for up to 24 days.
class StopWatch {
public:
    void start();
    int32_t getTime() const;

    /// The wall clock. Tests put their own here.
    inline static std::chrono::system_clock::time_point (*now)() = [] { return std::chrono::system_clock::now(); };

private:
    std::chrono::system_clock::time_point begin;
};

} // namespace zu
