#pragma once

#include <cstdint>
#include <string>

namespace zu {

/// One child of a family. An empty UUID means that there is no such child.
struct Kid {
    std::string uuid, name, birthDay, gender;
    /// As stored on this device.
    int points = 0;
    /// Of the picture on the service; may be empty.
    std::string avatarUrl;
    /// Of a built-in picture, or -1.
    int avatarId = -1;
    /// Red is the lowest byte.
    uint32_t color = 0xFF00FFFF;
};

} // namespace zu
