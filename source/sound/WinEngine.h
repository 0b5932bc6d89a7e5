/*
 * Fulfils the engine interface without playing anything, so that the controller can make the same
 * calls whether or not there is sound. It adds no state of its own: starts give back no sound, and
 * stops, pauses and resumes have nothing to act on.
 */
#pragma once

#include "sound/Abstract_SoundEngine.h"

namespace zu::SoundEngine {

/// Audio type 2: silence, on every system.
class WinEngine : public Abstract_SoundEngine {
public:
    WinEngine() { initSpeaker(); }
    void initSpeaker() {}

    using Abstract_SoundEngine::playEffect;
    int playEffect(const char* path, bool loop, float volume) override { return -1; }
    // The -1 is the id for a sound that was not started. The end callback is dropped without being
    // run.
    int playEffect(const char* path, Callback end, int number, bool loop, float volume) override { return -1; }
    void stopEffect(unsigned id) override {}
    void pauseEffect(int id) override {}
    void resumeEffect(int id) override {}
    float getEffectVolume(int id) override { return 0; }
    void setEffectVolume(int id, float volume) override { setEffectsVolume(volume, false); }
    void stopAllEffects() override {}
    void pauseAllEffects() override {}
    void resumeAllEffects() override {}

    void playBackgroundMusic(const char* path, bool loop) override {}
    void stopBackgroundMusic() override {}
    void pauseBackgroundMusic() override {}
    void resumeBackgroundMusic() override {}
    bool isBackgroundMusicPlaying() override { return false; }

    void doSetEffectsVolume(float volume) override {}
    void doSetBackgroundMusicVolume(float volume) override {}
};

} // namespace zu::SoundEngine
