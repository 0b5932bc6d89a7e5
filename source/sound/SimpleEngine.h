#pragma once

#include "platform/engine/base/Ref.h"
#include "sound/Abstract_SoundEngine.h"

namespace pelio2d {
class Node;
}

namespace zu::SoundEngine {

/// Audio type 0: effects that know one volume for all, and music.
///
/// The service below does not tell when an effect ends, so a timer of its length does. Only the newest callback is
/// kept.
class SimpleEngine : public Abstract_SoundEngine {
public:
    static SimpleEngine* getInstance();
    SimpleEngine();
    ~SimpleEngine() override;

    using Abstract_SoundEngine::playEffect;
    int playEffect(const char* path, bool loop, float volume) override;
    int playEffect(const char* path, Callback end, int number, bool loop, float volume) override;
    void stopEffect(unsigned id) override;
    void pauseEffect(int id) override;
    void resumeEffect(int id) override;
    float getEffectVolume(int id) override;
    void setEffectVolume(int id, float volume) override;
    void stopAllEffects() override;
    void pauseAllEffects() override;
    void resumeAllEffects() override;

    void playBackgroundMusic(const char* path, bool loop) override;
    void stopBackgroundMusic() override;
    void pauseBackgroundMusic() override;
    void resumeBackgroundMusic() override;
    bool isBackgroundMusicPlaying() override;

    void doSetEffectsVolume(float volume) override;
    void doSetBackgroundMusicVolume(float volume) override;

    void setCallback(Callback end);
    void setTimer();
    /// Of the effect started last, in seconds.
    float getLengthOfMP3();
    void callCallback();

private:
    std::string _lastPath;
    Callback _end;
    /// Never in a scene; it only runs the timers.
    pelio2d::Ref<pelio2d::Node> _timer;
};

} // namespace zu::SoundEngine
