#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace zu {

/// Time in whole seconds: since 1970, and since named timers were started. GL thread.
class TimestampTimer {
public:
    static int32_t getCurrentTimestamp();
    static int32_t getDiff(int32_t start) { return getCurrentTimestamp() - start; }

    /// A timer that runs keeps its first start.
    static void setTimer(const std::string& name) { timers.emplace(name, getCurrentTimestamp()); }
    /// The seconds since the timer was started; 0 for an unknown one.
    static int32_t getTimer(const std::string& name, bool remove);

private:
    inline static std::map<std::string, int32_t> timers;
};

} // namespace zu
