#pragma once

#include <string>

/// The second analytics front. It records nothing on this kind of device.
class PLFlurry {
public:
    static void logEvent(std::string event) {}
    static void logEvent(std::string event, std::string parameter, std::string value, bool timed) {}
};
