#pragma once

#include "sound/Abstract_SoundEngine.h"

namespace zu::SoundEngine {

/// Audio type 1: every sound has a volume and an end of its own, and the music is one of them.
class StandardEngine : public Abstract_SoundEngine {
public:
    static StandardEngine* getInstance();

    int playEffect(const char* path, bool loop, float volume) override;
    int playEffect(const char* path, Callback end, int number, bool loop, float volume) override;
    int playEffect(const std::string& path, bool loop, float pitch, float pan, float volume) override;
    void stopEffect(unsigned id) override;
    void pauseEffect(int id) override;
    void resumeEffect(int id) override;
    float getEffectVolume(int id) override;
    void setEffectVolume(int id, float volume) override;
    void stopAllEffects() override;
    void pauseAllEffects() override;
    void resumeAllEffects() override;

    /// Loops at full volume, whatever is asked; the stored volume counts from the next resume on.
    void playBackgroundMusic(const char* path, bool loop) override;
    void playBackgroundMusicWithCallback(const char* path, Callback end, bool loop, float volume) override;
    void stopBackgroundMusic() override;
    void pauseBackgroundMusic() override;
    void resumeBackgroundMusic() override;
    bool isBackgroundMusicPlaying() override;
    int getMusicId() override { return _musicId; }

    /// In seconds.
    void setCurrentTime(int id, float time) override;
    void setPitch(int id, float pitch) override {}
    void setSoundFilter(int id, SoundFilter filter) override {}
    void removeAllFilters(int id) override {}

    /// The stored volume counts when an effect starts.
    void doSetEffectsVolume(float volume) override {}
    void doSetBackgroundMusicVolume(float volume) override;

private:
    StandardEngine() = default;

    int _musicId = -1;
};

} // namespace zu::SoundEngine
