/*
 * Plays effects and music alike through `AudioById`, which knows each sound by an id. An effect is
 * just its id, handed to the caller. The engine itself remembers one thing, the id of the music in
 * `_musicId`, with -1 for none; the music methods work on that id, and a new piece stops the old
 * one first.
 */
#include "sound/StandardEngine.h"

#include "platform/audio/AudioById.h"
#include "platform/package/Log.h"
#include "sound/VolumeKeys.h"

namespace zu::SoundEngine {

using audio::AudioById;

namespace {

// Drops the id and the text that `AudioById` reports, as the callback takes neither. An empty
// callback is not registered, so there is none to call at the end.
void callAtEnd(int id, Callback end)
{
    if (end)
        AudioById::shared().onFinish(id, [end = std::move(end)](int, const std::string&) { end(); });
}

} // namespace

StandardEngine* StandardEngine::getInstance()
{
    // Never deleted, since the controller keeps a bare pointer to it.
    static auto* engine = new StandardEngine;
    return engine;
}

int StandardEngine::playEffect(const char* path, bool loop, float volume)
{
    // The stored volume for all effects is multiplied in once, at the start: 0.5 stored and 0.8
    // asked give 0.4.
    return AudioById::shared().play(getPlatformCorrectPath(path), loop, storedVolume(keys::effectsVolume) * volume);
}

int StandardEngine::playEffect(const char* path, Callback end, int number, bool loop, float volume)
{
    const int id = playEffect(path, loop, volume);
    callAtEnd(id, std::move(end));
    return id;
}

int StandardEngine::playEffect(const std::string& path, bool loop, float pitch, float pan, float volume)
{
    return AudioById::shared().play(path, loop, volume);
}

void StandardEngine::stopEffect(unsigned id)
{
    AudioById::shared().stop(int(id));
}

void StandardEngine::pauseEffect(int id)
{
    AudioById::shared().pause(id);
}

void StandardEngine::resumeEffect(int id)
{
    AudioById::shared().resume(id);
}

float StandardEngine::getEffectVolume(int id)
{
    return AudioById::shared().volume(id);
}

void StandardEngine::setEffectVolume(int id, float volume)
{
    AudioById::shared().setVolume(id, volume);
}

void StandardEngine::stopAllEffects()
{
    AudioById::shared().stopAll();
}

void StandardEngine::pauseAllEffects()
{
    AudioById::shared().pauseAll();
}

void StandardEngine::resumeAllEffects()
{
    AudioById::shared().resumeAll();
}

void StandardEngine::playBackgroundMusic(const char* path, bool loop)
{
    if (_musicId >= 0)
        stopBackgroundMusic();
    _musicId = AudioById::shared().play(getPlatformCorrectPath(path), true, 1);
    pelio2d::logLine("BG MUSIC %i", _musicId);
}

void StandardEngine::playBackgroundMusicWithCallback(const char* path, Callback end, bool loop, float volume)
{
    stopBackgroundMusic();
    _musicId = AudioById::shared().play(getPlatformCorrectPath(path), loop, volume);
    callAtEnd(_musicId, std::move(end));
}

void StandardEngine::stopBackgroundMusic()
{
    if (_musicId >= 0)
        stopEffect(unsigned(_musicId));
    // A second stop, or a pause or resume without music, then does nothing.
    _musicId = -1;
}

void StandardEngine::pauseBackgroundMusic()
{
    if (_musicId >= 0)
        AudioById::shared().pause(_musicId);
}

void StandardEngine::resumeBackgroundMusic()
{
    if (_musicId < 0)
        return;
    AudioById::shared().resume(_musicId);
    // The music may have started at a volume other than the stored one, which takes over here.
    doSetBackgroundMusicVolume(getBackgroundMusicVolume());
}

bool StandardEngine::isBackgroundMusicPlaying()
{
    return AudioById::shared().isPlaying(_musicId);
}

void StandardEngine::setCurrentTime(int id, float time)
{
    AudioById::shared().seek(id, time);
}

void StandardEngine::doSetBackgroundMusicVolume(float volume)
{
    if (_musicId >= 0)
        AudioById::shared().setVolume(_musicId, volume);
}

} // namespace zu::SoundEngine
