/*
 * Passes calls on effects and music to the current engine and adds the rules that hold for all
 * engines. Whether music may sound depends on two settings, the user's switch and the flag of
 * `SoundPause`. Volumes are read back from the settings, not from the engine. Preloading and banks
 * depend on the audio type and are skipped for the others. `setAudioEngine` redirects later calls
 * only, so an id means something only to the engine that gave it.
 */
#include "sound/SoundsController.h"

#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "platform/audio/SimpleAudio.h"
#include "sound/MusicMute.h"
#include "sound/SimpleEngine.h"
#include "sound/VolumeKeys.h"

namespace zu {

using pelio2d::UserDefaults;

namespace {

constexpr int simpleSound = 0, fullSound = 3;

bool isMusicOn()
{
    return UserDefaults::getBool(keys::soundEnabled, true);
}

/// A page in the browser may have silenced the book.
bool mayMusicPlay()
{
    return isMusicOn() && !UserDefaults::getBool(keys::inHtml);
}

// Cleared by the destructor, so that `shared` then builds a new controller instead of returning a
// dead pointer.
SoundsController* instance = nullptr;

} // namespace

SoundsController* SoundsController::shared()
{
    if (!instance)
        instance = new SoundsController;
    return instance;
}

// `_firstEngine` is declared before `_engine` and so is ready when its pointer is taken. It stays
// owned until the controller dies, also after another engine was chosen.
SoundsController::SoundsController() : _firstEngine(new SoundEngine::SimpleEngine), _engine(_firstEngine.get()) {}

SoundsController::~SoundsController()
{
    instance = nullptr;
}

// --- Effects

int SoundsController::playEffect(const char* path, Callback end, int number, bool loop)
{
    return _engine->playEffect(path, std::move(end), number, loop, 1.f);
}

int SoundsController::playWithCallback(const char* path, Callback end, bool loop, float volume)
{
    return _engine->playEffect(path, std::move(end), 0, loop, volume);
}

int SoundsController::playEffect(const char* path, bool loop)
{
    return _engine->playEffect(path, loop, 1.f);
}

int SoundsController::playEffect(const char* path, bool loop, float volume)
{
    return shared()->_engine->playEffect(path, loop, volume);
}

int SoundsController::playEffect(const std::string& path, bool loop, float pitch, float pan, float volume)
{
    return _engine->playEffect(path, loop, pitch, pan, volume);
}

int SoundsController::playEffectSync(const char* path, bool loop, float volume)
{
    return _engine->playEffectSync(path, loop, volume);
}

int SoundsController::playEffectSync(const char* path, Callback end, int number, bool loop, float volume)
{
    return _engine->playEffectSync(path, std::move(end), number, loop, volume);
}

void SoundsController::syncFlush()
{
    _engine->syncFlush();
}

int SoundsController::playReverse(const char* path, Callback end)
{
    return _engine->playReverse(path, std::move(end));
}

void SoundsController::stopEffect(unsigned id)
{
    _engine->stopEffect(id);
}

void SoundsController::pauseEffect(int id)
{
    _engine->pauseEffect(id);
}

void SoundsController::resumeEffect(int id)
{
    _engine->resumeEffect(id);
}

void SoundsController::stopAllEffects()
{
    _engine->stopAllEffects();
}

void SoundsController::pauseAllEffects()
{
    _engine->pauseAllEffects();
}

void SoundsController::resumeAllEffects()
{
    _engine->resumeAllEffects();
}

float SoundsController::getEffectVolume(int id)
{
    return _engine->getEffectVolume(id);
}

void SoundsController::setEffectVolume(int id, float volume)
{
    _engine->setEffectVolume(id, volume);
}

void SoundsController::setPitch(int id, float pitch)
{
    _engine->setPitch(id, pitch);
}

void SoundsController::setCurrentTime(int id, float time)
{
    _engine->setCurrentTime(id, time);
}

void SoundsController::setSoundFilter(int id, SoundEngine::SoundFilter filter)
{
    _engine->setSoundFilter(id, filter);
}

void SoundsController::removeAllFilters(int id)
{
    _engine->removeAllFilters(id);
}

float SoundsController::getLength(const char* path)
{
    return _engine->getLength(path);
}

void SoundsController::unloadEffect(const char* path)
{
    // Goes to `SimpleAudio` whichever engine is current; the engine is asked only for the path.
    audio::SimpleAudio::shared().unload(_engine->getPlatformCorrectPath(path));
}

// --- Music

void SoundsController::playBackgroundMusic(const char* path, bool loop)
{
    _engine->playBackgroundMusic(path, loop);
    // Started first and then paused, not skipped: the engine then has a piece that
    // `resumeBackgroundMusic` can bring in once music is allowed.
    if (!mayMusicPlay())
        _engine->pauseBackgroundMusic();
}

void SoundsController::playBackgroundMusicWithCallback(const char* path, Callback end, bool loop, float volume)
{
    _engine->playBackgroundMusicWithCallback(path, std::move(end), loop, volume);
    if (!mayMusicPlay())
        _engine->pauseBackgroundMusic();
}

void SoundsController::stopBackgroundMusic()
{
    _engine->stopBackgroundMusic();
}

void SoundsController::pauseBackgroundMusic()
{
    _engine->pauseBackgroundMusic();
}

void SoundsController::resumeBackgroundMusic()
{
    // A resume that is refused here is not remembered; somebody must call again once the settings
    // allow music.
    if (mayMusicPlay())
        _engine->resumeBackgroundMusic();
}

bool SoundsController::isBackgroundMusicPlaying()
{
    return _engine->isBackgroundMusicPlaying();
}

int SoundsController::getMusicId() const
{
    return _engine->getMusicId();
}

void SoundsController::uncacheAllExcept(int id)
{
    _engine->uncacheAllExcept(id);
}

void SoundsController::preloadBackgroundMusic(const char* path)
{
    if (Shared::getAudioType() == simpleSound)
        audio::SimpleAudio::shared().preloadMusic(_engine->getPlatformCorrectPath(path));
}

// --- Volumes

float SoundsController::getEffectsVolume()
{
    return storedVolume(keys::effectsVolume);
}

float SoundsController::getBackgroundMusicVolume()
{
    return storedVolume(keys::musicVolume);
}

void SoundsController::setEffectsVolume(float volume, bool saved)
{
    _engine->setEffectsVolume(volume, saved);
}

void SoundsController::setBackgroundMusicVolume(float volume, bool saved)
{
    // A saved volume reaches the engine only while music is switched on, an unsaved one only while
    // it is not muted. With the music off, a saved 0.4 goes to `musicVolumeAtMute` and the engine
    // hears nothing of it; a saved 0 is not kept there, so that the volume remembered for the
    // return stays above zero.
    if (saved ? isMusicOn() : !isMusicMuted())
        _engine->setBackgroundMusicVolume(volume, saved);
    else if (saved && volume > 0)
        UserDefaults::setFloat(keys::musicVolumeAtMute, volume);
    // Told of a saved change even if only the remembered volume was touched, but never of an
    // unsaved one.
    if (saved && onMusicMuteChange)
        onMusicMuteChange();
}

// --- Banks

void SoundsController::loadBank(const std::string& path)
{
    if (Shared::getAudioType() == fullSound)
        _engine->loadBank(path);
}

void SoundsController::clearBanks()
{
    if (Shared::getAudioType() == fullSound)
        _engine->clearBanks();
}

SoundEngine::BankEvent SoundsController::playBankEffect(const std::string& path)
{
    // Null for the other audio types, so a caller must check the event before using it.
    return Shared::getAudioType() == fullSound ? _engine->playBankEffect(path) : nullptr;
}

} // namespace zu
