/*
 * Supplies what an engine inherits when it lacks a feature: mostly a warning and a neutral result,
 * and for synchronised effects an ordinary start. It also separates storing a volume from applying
 * it, which is left to the engine's `doSet` methods.
 */
#include "sound/Abstract_SoundEngine.h"

#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "sound/VolumeKeys.h"

namespace zu::SoundEngine {

using pelio2d::UserDefaults;

namespace {

void logUnsupported(const char* function)
{
    pelio2d::logWarning("Function %s not supporeted. Change audio engine", function);
}

void save(const char* key, float volume)
{
    UserDefaults::setFloat(key, volume);
    // Every saved change is flushed on its own. Passing false for `saved` avoids that during a
    // gradual change.
    UserDefaults::flush();
}

} // namespace

int Abstract_SoundEngine::playEffect(const std::string& path, bool loop, float pitch, float pan, float volume)
{
    logUnsupported("playEffect(const std::string &filePath, bool loop, float pitch, float pan, float volume)");
    return -1;
}

void Abstract_SoundEngine::setPitch(int id, float pitch)
{
    logUnsupported("setPitch(int effectId, float pitch)");
}

void Abstract_SoundEngine::setCurrentTime(int id, float time)
{
    logUnsupported("setCurrentTime(int effectId, float time)");
}

void Abstract_SoundEngine::setSoundFilter(int id, SoundFilter filter)
{
    logUnsupported("setSoundFilter(int effectId, SoundFilter filter)");
}

void Abstract_SoundEngine::removeAllFilters(int id)
{
    logUnsupported("removeAllFilters(int effectId)");
}

int Abstract_SoundEngine::playEffectSync(const char* path, bool loop, float volume)
{
    // Starts at once instead of waiting for `syncFlush`. The argument types select the engine's
    // own three-argument `playEffect`, not the unsupported one above.
    return playEffect(path, loop, volume);
}

int Abstract_SoundEngine::playEffectSync(const char* path, Callback end, int number, bool loop, float volume)
{
    return playEffect(path, std::move(end), number, loop, volume);
}

float Abstract_SoundEngine::getLength(const char* path)
{
    logUnsupported("getLength");
    // Callers that divide by a length or wait for it must expect zero.
    return 0;
}

int Abstract_SoundEngine::playReverse(const char* path, Callback end)
{
    // `end` is not called, so nothing may wait for it here.
    logUnsupported("playReverse");
    return 0;
}

void Abstract_SoundEngine::setEffectsVolume(float volume, bool saved)
{
    if (saved)
        save(keys::effectsVolume, volume);
    doSetEffectsVolume(volume);
}

void Abstract_SoundEngine::setBackgroundMusicVolume(float volume, bool saved)
{
    if (saved)
        save(keys::musicVolume, volume);
    doSetBackgroundMusicVolume(volume);
}

float Abstract_SoundEngine::getBackgroundMusicVolume()
{
    // An unsaved change does not show here: after 0.8 saved and 0.2 unsaved, the engine was given
    // 0.2 but the stored volume is still 0.8.
    return storedVolume(keys::musicVolume);
}

} // namespace zu::SoundEngine
