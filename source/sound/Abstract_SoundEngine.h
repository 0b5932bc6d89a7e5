#pragma once

#include "core/Services.h"

#include <memory>
#include <string>

namespace audio {
class Event;
}

namespace zu::SoundEngine {

/// `FMODEngine` says what each kind does. The other engines have no filters.
enum class FilterType : int {
    LowPass = 0,
    HighPass = 1,
    PitchShift = 7,
    Echo = 8,
    Reverb = 9,
};

struct SoundFilter {
    FilterType type = FilterType::LowPass;
    /// Of the low-pass and the high-pass: the cut-off in Hz.
    double param1 = 0;
    double param2 = 0;
};

/// A started event of a bank. It plays to its end, held or not.
using BankEvent = std::shared_ptr<audio::Event>;

/// A sound back-end. `SoundsController` holds the one that is in use.
///
/// What an engine does not support says so in the log and does nothing. GL thread.
class Abstract_SoundEngine {
public:
    virtual ~Abstract_SoundEngine() = default;

    /// Effects are known by their id; -1 is none.
    virtual int playEffect(const char* path, bool loop, float volume) = 0;
    /// The number changes nothing.
    virtual int playEffect(const char* path, Callback end, int number, bool loop, float volume) = 0;
    virtual void stopEffect(unsigned id) = 0;
    virtual void pauseEffect(int id) = 0;
    virtual void resumeEffect(int id) = 0;
    virtual float getEffectVolume(int id) = 0;
    virtual void setEffectVolume(int id, float volume) = 0;
    virtual void stopAllEffects() = 0;
    virtual void pauseAllEffects() = 0;
    virtual void resumeAllEffects() = 0;

    virtual void playBackgroundMusic(const char* path, bool loop) = 0;
    virtual void stopBackgroundMusic() = 0;
    virtual void pauseBackgroundMusic() = 0;
    virtual void resumeBackgroundMusic() = 0;
    virtual bool isBackgroundMusicPlaying() = 0;
    virtual int getMusicId() { return -1; }
    virtual void playBackgroundMusicWithCallback(const char* path, Callback end, bool loop, float volume) {}

    virtual int playEffect(const std::string& path, bool loop, float pitch, float pan, float volume);
    virtual void setPitch(int id, float pitch);
    virtual void setCurrentTime(int id, float time);
    virtual void setSoundFilter(int id, SoundFilter filter);
    virtual void removeAllFilters(int id);
    virtual void uncacheAllExcept(int id) {}

    /// Effects that begin in the same instant, at the next flush.
    virtual int playEffectSync(const char* path, bool loop, float volume);
    virtual int playEffectSync(const char* path, Callback end, int number, bool loop, float volume);
    virtual void syncFlush() {}

    virtual void doSetEffectsVolume(float volume) = 0;
    virtual void doSetBackgroundMusicVolume(float volume) = 0;
    virtual float getLength(const char* path);
    virtual int playReverse(const char* path, Callback end);

    virtual void loadBank(const std::string& path) {}
    virtual void clearBanks() {}
    virtual BankEvent playBankEffect(const std::string& path) { return nullptr; }

    void setEffectsVolume(float volume, bool saved);
    void setBackgroundMusicVolume(float volume, bool saved);
    /// The stored one.
    float getBackgroundMusicVolume();
    /// The path unchanged: no system needs another one.
    std::string getPlatformCorrectPath(const char* path) { return path; }
};

} // namespace zu::SoundEngine
