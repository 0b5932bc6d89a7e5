/*
 * Reads a volume from the settings and first throws out text that is not a number.
 */
#include "sound/VolumeKeys.h"

#include "platform/package/Log.h"

#include <cstdlib>

namespace zu {

using pelio2d::UserDefaults;

float storedVolume(const char* key)
{
    const std::string text = UserDefaults::getText(key, "1");
    char* end = nullptr;
    std::strtod(text.c_str(), &end);
    // `strtod` stops at the first character it cannot use, so "0.5x" leaves `end` on the x. Empty
    // text leaves it on the final zero and needs its own test.
    if (text.empty() || *end) {
        pelio2d::logWarning("The setting %s holds no number", key);
        UserDefaults::remove(key);
    }
    return float(UserDefaults::getFloat(key, 1));
}

} // namespace zu
