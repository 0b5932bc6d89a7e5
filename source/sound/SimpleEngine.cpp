/*
 * Plays effects and music through SimpleAudio and adds a report of the end by timing. For an
 * effect with a callback, the length of its file is measured and a delay of that length is run on
 * a node of the engine's own. There is one callback, one path and one timer, so only the newest
 * effect with a callback can report its end.
 */
#include "sound/SimpleEngine.h"

#include "platform/audio/SimpleAudio.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/Node.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <utility>

namespace zu::SoundEngine {

using audio::SimpleAudio;

SimpleEngine* SimpleEngine::getInstance()
{
    static auto* engine = new SimpleEngine;
    return engine;
}

SimpleEngine::SimpleEngine() : _timer(pelio2d::Node::create()) {}

SimpleEngine::~SimpleEngine() = default;

int SimpleEngine::playEffect(const char* path, bool loop, float volume)
{
    return SimpleAudio::shared().play(getPlatformCorrectPath(path), loop, 1, 0, 1);
}

int SimpleEngine::playEffect(const char* path, Callback end, int number, bool loop, float volume)
{
    const int id = playEffect(path, loop, volume);
    // Must be set before setCallback, which starts the timer and measures this file.
    _lastPath = getPlatformCorrectPath(path);
    // Who hears of an end lets go of the effect, and a loop would go on for ever.
    setCallback(loop ? nullptr : std::move(end));
    return id;
}

void SimpleEngine::setCallback(Callback end)
{
    // Replaces the callback of an earlier effect, which then won't run. With an empty one the old
    // timer may still fire, but callCallback finds nothing to do.
    _end = std::move(end);
    if (_end)
        setTimer();
}

void SimpleEngine::setTimer()
{
    using namespace pelio2d;
    const float seconds = getLengthOfMP3();
    logLine("MP3 LENGTH %f", seconds);
    // Those of earlier effects would end the newest one.
    _timer->stopActions();
    _timer->runAction(Sequence::create({Delay::create(seconds), Call::create([this] { callCallback(); })}));
    // The engine puts this node into no scene, so it sets the node going itself.
    _timer->resume();
}

float SimpleEngine::getLengthOfMP3()
{
    audio::OpenOptions options;
    options.exactLength = true;
    const auto sound = audio::Mixer::shared().open(pelio2d::Files::fullPath(_lastPath), options);
    // From milliseconds to the seconds of the delay: 3000 become 3. A file that cannot be opened
    // gives 0, so its callback is due without a wait.
    return sound ? float(sound->length() / 1000) : 0;
}

void SimpleEngine::callCallback()
{
    // Emptied before the call, so the callback can start another effect with a callback of its
    // own, which then stays in place.
    if (const Callback end = std::exchange(_end, nullptr))
        end();
}

void SimpleEngine::stopEffect(unsigned id)
{
    SimpleAudio::shared().stop(int(id));
}

void SimpleEngine::pauseEffect(int id)
{
    SimpleAudio::shared().pause(id);
}

void SimpleEngine::resumeEffect(int id)
{
    SimpleAudio::shared().resume(id);
}

float SimpleEngine::getEffectVolume(int id)
{
    return SimpleAudio::shared().effectsVolume();
}

void SimpleEngine::setEffectVolume(int id, float volume)
{
    SimpleAudio::shared().setEffectsVolume(volume);
}

void SimpleEngine::stopAllEffects()
{
    SimpleAudio::shared().stopAll();
}

void SimpleEngine::pauseAllEffects()
{
    SimpleAudio::shared().pauseAll();
}

void SimpleEngine::resumeAllEffects()
{
    SimpleAudio::shared().resumeAll();
}

void SimpleEngine::playBackgroundMusic(const char* path, bool loop)
{
    SimpleAudio::shared().playMusic(getPlatformCorrectPath(path), loop);
}

void SimpleEngine::stopBackgroundMusic()
{
    SimpleAudio::shared().stopMusic();
}

void SimpleEngine::pauseBackgroundMusic()
{
    SimpleAudio::shared().pauseMusic();
}

void SimpleEngine::resumeBackgroundMusic()
{
    SimpleAudio::shared().resumeMusic();
}

bool SimpleEngine::isBackgroundMusicPlaying()
{
    return SimpleAudio::shared().isMusicPlaying();
}

void SimpleEngine::doSetEffectsVolume(float volume)
{
    SimpleAudio::shared().setEffectsVolume(volume);
}

void SimpleEngine::doSetBackgroundMusicVolume(float volume)
{
    SimpleAudio::shared().setMusicVolume(volume);
}

} // namespace zu::SoundEngine
