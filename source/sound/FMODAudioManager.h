#pragma once

#include "core/AppLifeListener.h"
#include "platform/audio/Mixer.h"
#include "sound/Abstract_SoundEngine.h"
#include "sound/SoundInfo.h"

#include <list>
#include <map>

namespace zu {

/// Plays all sound of audio type 3 through `audio::Mixer`. FMOD is only in the name.
///
/// Effects never keep a frame waiting: the file is opened on another thread, and the effect starts in the first frame
/// that finds it open. Those of a group wait for each other and begin on the same sample. Music, lengths and reversed
/// sounds are opened in the call.
///
/// End callbacks run in `update`, in the frame after the end. GL thread.
class FMODAudioManager : public AppLifeListener {
public:
    static FMODAudioManager* getInstance();

    virtual void update(float seconds);
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

    /// The id of the effect, from 1 up and never used again; -1 for a missing file.
    int playEffect(const char* path, bool loop, float volume, float pitch, float pan);
    int playEffect(const char* path, Callback end, int number, bool loop, float volume, float pitch, float pan);
    int playEffectSync(const char* path, bool loop, float volume, float pitch, float pan);
    int playEffectSync(const char* path, Callback end, int number, bool loop, float volume, float pitch, float pan);
    /// Lets the group start as soon as all of it is ready.
    void syncFlush();
    int playReverse(const char* path, Callback end);

    void stopEffect(unsigned id);
    void pauseEffect(int id);
    void resumeEffect(int id);
    /// As it is heard, the volume of all effects counted in; 0 before the start.
    float getEffectVolume(int id);
    void setEffectVolume(int id, float volume);
    void stopAllEffects();
    void pauseAllEffects();
    void resumeAllEffects();
    void setEffectsVolume(float volume);
    void setPitch(int id, float pitch);
    void setCurrentTime(int id, float milliseconds);
    /// A filter by the mixer's number.
    void addSoundEffect(int id, int type, float param1, float param2);
    void removeAllEffects(int id);
    /// In milliseconds.
    float getLength(const char* path);

    void playBackgroundMusic(const char* path, bool loop, Callback end);
    void stopBackgroundMusic();
    void pauseBackgroundMusic();
    void resumeBackgroundMusic();
    void setBackgroundMusicVolume(float volume);
    bool isBackgroundMusicPlaying();

    /// From the package alone.
    void loadBank(const std::string& path);
    void clearBanks();
    SoundEngine::BankEvent playBankEffect(const std::string& path);
    /// Null for an unknown one.
    SoundEngine::BankEvent getEvent(const std::string& path);
    std::string getPath(const std::string& path);

private:
    FMODAudioManager();

    /// Null for a missing file, after a log line with this number.
    std::shared_ptr<audio::Sound> open(const char* path, int errorNumber, audio::OpenOptions options);
    int request(std::list<int>& waiting, int errorNumber, const char* path, Callback end, bool loop, float volume,
                float pitch, float pan);
    SoundInfo& add(std::shared_ptr<audio::Sound> sound, Callback end);

    void startWaiting();
    void checkSyncLoad();
    /// Who cannot be opened leaves, and its end callback runs.
    void dropFailed(std::list<int>& waiting);
    void playSound(SoundInfo& info);
    void soundCallbackEnd(const audio::Channel& channel);
    /// Forgets it. Its end callback runs, unless it was withdrawn.
    void finish(int id);
    /// In the next update. What cannot be opened has an end too: a story that waits for a voice goes on without it.
    void reportEnd(Callback end);

    /// Null, after a log line with the number of the operation, when there is no such effect.
    SoundInfo* find(int id, int operation);
    std::vector<SoundInfo*> effects();
    SoundInfo* music();

    int _lastSoundId = 0;
    /// Effects by their id, and the music.
    std::map<int, SoundInfo> _sounds;
    /// Effects that are being opened, in the order in which they were asked for.
    std::list<int> _waitingIds, _syncGroup;
    bool _syncFlushRequested = false;
    std::vector<Callback> _endCallbacks;
    float _effectsVolume, _musicVolume;
};

} // namespace zu
