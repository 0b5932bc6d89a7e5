#pragma once

#include "platform/package/UserDefaults.h"

/// The names under which the two volumes are stored.
namespace zu::keys {

constexpr auto effectsVolume = "EffectsVolume";
constexpr auto musicVolume = "BackgroundMusicVolume";

} // namespace zu::keys

namespace zu {

/// Full until somebody has set it.
inline float storedVolume(const char* key)
{
    return float(pelio2d::UserDefaults::getFloat(key, 1));
}

} // namespace zu
