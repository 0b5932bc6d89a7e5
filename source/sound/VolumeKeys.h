#pragma once

#include "platform/package/UserDefaults.h"

/// The names under which the two volumes are stored.
namespace zu::keys {

constexpr auto effectsVolume = "EffectsVolume";
constexpr auto musicVolume = "BackgroundMusicVolume";

} // namespace zu::keys

namespace zu {

/// Full until somebody has set it. What is no number is reported once and forgotten.
float storedVolume(const char* key);

} // namespace zu
