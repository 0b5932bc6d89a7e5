#pragma once

#include "platform/engine/base/Object.h"
#include "sound/Abstract_SoundEngine.h"

namespace zu {

/// Every sound of the book starts here.
///
/// Effects are known by an id, -1 when nothing was started; an end callback runs on a later frame, never inside a call,
/// and with the full engine also for a file that is missing or damaged.
/// The sounds themselves are played by one back-end, which `Shared::setAudioType` chooses; until then a simple one
/// plays. GL thread.
class SoundsController : public pelio2d::Object {
public:
    static SoundsController* shared();
    ~SoundsController() override;

    /// The engine is not owned, and the one before is left as it is.
    void setAudioEngine(SoundEngine::Abstract_SoundEngine* engine) { _engine = engine; }

    // --- Effects

    /// The number of the forms with a callback changes nothing.
    int playEffect(const char* path, Callback end, int number, bool loop);
    int playWithCallback(const char* path, Callback end, bool loop, float volume);
    int playEffect(const char* path, bool loop);
    static int playEffect(const char* path, bool loop, float volume);
    int playEffect(const std::string& path, bool loop, float pitch, float pan, float volume);
    /// Held back until the next flush, at which all of them begin in the same instant.
    int playEffectSync(const char* path, bool loop, float volume);
    int playEffectSync(const char* path, Callback end, int number, bool loop, float volume);
    void syncFlush();
    /// From the end to the beginning.
    int playReverse(const char* path, Callback end);

    /// Its end callback will not run.
    void stopEffect(unsigned id);
    void pauseEffect(int id);
    void resumeEffect(int id);
    void stopAllEffects();
    void pauseAllEffects();
    void resumeAllEffects();
    float getEffectVolume(int id);
    void setEffectVolume(int id, float volume);
    void setPitch(int id, float pitch);
    /// In milliseconds with the full engine, in seconds with the standard one.
    void setCurrentTime(int id, float time);
    void setSoundFilter(int id, SoundEngine::SoundFilter filter);
    void removeAllFilters(int id);
    /// In milliseconds.
    float getLength(const char* path);
    void unloadEffect(const char* path);

    // --- Music, one at a time. Muted music stands still, whoever plays or resumes it, until it is switched on; so does
    // all music during a `SoundPause`.

    void playBackgroundMusic(const char* path, bool loop);
    void playBackgroundMusic(const char* path) { playBackgroundMusic(path, true); }
    void playBackgroundMusicWithCallback(const char* path, Callback end, bool loop, float volume);
    void stopBackgroundMusic();
    void pauseBackgroundMusic();
    void resumeBackgroundMusic();
    bool isBackgroundMusicPlaying();
    int getMusicId() const;
    void uncacheAllExcept(int id);
    void preloadBackgroundMusic(const char* path);

    // --- Volumes, from 0 to 1. What is heard without being saved is not what the getters answer. A volume that is
    // saved for muted music is the one at which it comes back.

    float getEffectsVolume();
    float getBackgroundMusicVolume();
    void setEffectsVolume(float volume, bool saved);
    void setBackgroundMusicVolume(float volume, bool saved);

    // --- Banks, with the full engine only

    void loadBank(const std::string& path);
    void clearBanks();
    SoundEngine::BankEvent playBankEffect(const std::string& path);

private:
    SoundsController();

    /// Plays until another is chosen.
    const std::unique_ptr<SoundEngine::Abstract_SoundEngine> _firstEngine;
    SoundEngine::Abstract_SoundEngine* _engine;
};

} // namespace zu
