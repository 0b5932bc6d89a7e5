#pragma once

#include "sound/Abstract_SoundEngine.h"

#include <map>

namespace zu::SoundEngine {

/// Audio type 3, which the book uses: every call is forwarded to `FMODAudioManager`. FMOD is only in the name.
class FMODEngine : public Abstract_SoundEngine {
public:
    static FMODEngine* getInstance();

    int playEffect(const char* path, bool loop, float volume) override;
    int playEffect(const char* path, Callback end, int number, bool loop, float volume) override;
    int playEffect(const std::string& path, bool loop, float pitch, float pan, float volume) override;
    int playEffectSync(const char* path, bool loop, float volume) override;
    int playEffectSync(const char* path, Callback end, int number, bool loop, float volume) override;
    void syncFlush() override;
    int playReverse(const char* path, Callback end) override;
    void stopEffect(unsigned id) override;
    void pauseEffect(int id) override;
    void resumeEffect(int id) override;
    float getEffectVolume(int id) override;
    void setEffectVolume(int id, float volume) override;
    void stopAllEffects() override;
    void pauseAllEffects() override;
    void resumeAllEffects() override;

    void playBackgroundMusic(const char* path, bool loop) override;
    /// The volume stays for the music that comes later.
    void playBackgroundMusicWithCallback(const char* path, Callback end, bool loop, float volume) override;
    void stopBackgroundMusic() override;
    void pauseBackgroundMusic() override;
    void resumeBackgroundMusic() override;
    bool isBackgroundMusicPlaying() override;

    void setPitch(int id, float pitch) override;
    /// In milliseconds.
    void setCurrentTime(int id, float time) override;
    void setSoundFilter(int id, SoundFilter filter) override;
    void removeAllFilters(int id) override;
    void doSetEffectsVolume(float volume) override;
    void doSetBackgroundMusicVolume(float volume) override;
    /// In milliseconds.
    float getLength(const char* path) override;

    void loadBank(const std::string& path) override;
    void clearBanks() override;
    BankEvent playBankEffect(const std::string& path) override;

private:
    FMODEngine() = default;

    /// The mixer's number of each kind of filter; 0 is none.
    static const std::map<FilterType, int> _typeMap;
};

} // namespace zu::SoundEngine
