#pragma once

#include "core/StopWatch.h"

#include <algorithm>
#include <ctime>
#include <utility>

namespace support {

/// While it lives, the book's wall clock stands still at noon of a local day, until the test moves it.
class TestClock {
public:
    TestClock() : _real(std::exchange(zu::StopWatch::now, [] { return time; }))
    {
        std::tm noon{};
        noon.tm_year = 125;
        noon.tm_mon = 5;
        noon.tm_mday = 10;
        noon.tm_hour = 12;
        noon.tm_isdst = -1;
        time = std::chrono::system_clock::from_time_t(std::mktime(&noon));
    }
    ~TestClock() { zu::StopWatch::now = _real; }
    TestClock(const TestClock&) = delete;
    TestClock& operator=(const TestClock&) = delete;

    /// At once, as when the device sleeps.
    void advance(std::chrono::milliseconds span) { time += span; }
    /// As while somebody reads: from frame to frame, each of which the function runs.
    template <class Frame>
    void pass(std::chrono::seconds span, Frame frame)
    {
        for (constexpr std::chrono::seconds step(5); span > std::chrono::seconds::zero(); span -= step) {
            advance(std::min(step, span));
            frame();
        }
    }

private:
    inline static std::chrono::system_clock::time_point time;
    decltype(zu::StopWatch::now) _real;
};

} // namespace support
