/*
 * Fits the common sound interface to FMODAudioManager, method by method, and keeps no state of its
 * own. Where the interface has no pitch or pan, neutral values are filled in, and where it has a
 * filter type, the type is translated into the mixer's number. Ids come from the manager and go
 * back to it unchanged, so its rules for unknown ids and for effects that haven't started hold
 * here too.
 */
#include "sound/FMODEngine.h"

#include "sound/FMODAudioManager.h"

namespace zu::SoundEngine {

namespace {

constexpr float ownPitch = 1, centre = 0;

FMODAudioManager& manager()
{
    // The manager is created by the first call that gets here, not with the engine. Its
    // constructor reads the stored volumes and registers its update with the director.
    return *FMODAudioManager::getInstance();
}

} // namespace

// The numbers for Echo and Reverb, 6 and 19, must agree with the constants in
// FMODAudioManager::addSoundEffect, which passes on a second parameter for these two alone.
const std::map<FilterType, int> FMODEngine::_typeMap{
    {FilterType::LowPass, 3}, {FilterType::HighPass, 5}, {FilterType(2), 0}, {FilterType(3), 0},
    {FilterType(4), 0},       {FilterType(5), 0},        {FilterType(6), 0}, {FilterType::PitchShift, 13},
    {FilterType::Echo, 6},    {FilterType::Reverb, 19},
};

FMODEngine* FMODEngine::getInstance()
{
    static auto* engine = new FMODEngine;
    return engine;
}

int FMODEngine::playEffect(const char* path, bool loop, float volume)
{
    return manager().playEffect(path, loop, volume, ownPitch, centre);
}

int FMODEngine::playEffect(const char* path, Callback end, int number, bool loop, float volume)
{
    return manager().playEffect(path, std::move(end), number, loop, volume, ownPitch, centre);
}

int FMODEngine::playEffect(const std::string& path, bool loop, float pitch, float pan, float volume)
{
    // The order changes here: this overload takes pitch, pan and volume, the manager volume, pitch
    // and pan. All are floats, so the compiler wouldn't notice a mix-up.
    return manager().playEffect(path.c_str(), loop, volume, pitch, pan);
}

int FMODEngine::playEffectSync(const char* path, bool loop, float volume)
{
    return manager().playEffectSync(path, loop, volume, ownPitch, centre);
}

int FMODEngine::playEffectSync(const char* path, Callback end, int number, bool loop, float volume)
{
    return manager().playEffectSync(path, std::move(end), number, loop, volume, ownPitch, centre);
}

void FMODEngine::syncFlush()
{
    manager().syncFlush();
}

int FMODEngine::playReverse(const char* path, Callback end)
{
    return manager().playReverse(path, std::move(end));
}

void FMODEngine::stopEffect(unsigned id)
{
    manager().stopEffect(id);
}

void FMODEngine::pauseEffect(int id)
{
    manager().pauseEffect(id);
}

void FMODEngine::resumeEffect(int id)
{
    manager().resumeEffect(id);
}

float FMODEngine::getEffectVolume(int id)
{
    return manager().getEffectVolume(id);
}

void FMODEngine::setEffectVolume(int id, float volume)
{
    manager().setEffectVolume(id, volume);
}

void FMODEngine::stopAllEffects()
{
    manager().stopAllEffects();
}

void FMODEngine::pauseAllEffects()
{
    manager().pauseAllEffects();
}

void FMODEngine::resumeAllEffects()
{
    manager().resumeAllEffects();
}

void FMODEngine::playBackgroundMusic(const char* path, bool loop)
{
    manager().playBackgroundMusic(path, loop, {});
}

void FMODEngine::playBackgroundMusicWithCallback(const char* path, Callback end, bool loop, float volume)
{
    manager().playBackgroundMusic(path, loop, std::move(end));
    // Comes after the start, so it reaches the channel of the new music. When the file is missing
    // there is no channel, and the volume is only kept for later music.
    manager().setBackgroundMusicVolume(volume);
}

void FMODEngine::stopBackgroundMusic()
{
    manager().stopBackgroundMusic();
}

void FMODEngine::pauseBackgroundMusic()
{
    manager().pauseBackgroundMusic();
}

void FMODEngine::resumeBackgroundMusic()
{
    manager().resumeBackgroundMusic();
}

bool FMODEngine::isBackgroundMusicPlaying()
{
    return manager().isBackgroundMusicPlaying();
}

void FMODEngine::setPitch(int id, float pitch)
{
    manager().setPitch(id, pitch);
}

void FMODEngine::setCurrentTime(int id, float time)
{
    manager().setCurrentTime(id, time);
}

void FMODEngine::setSoundFilter(int id, SoundFilter filter)
{
    const auto type = _typeMap.find(filter.type);
    // A type that isn't in the map is dropped without a log line. One that maps to 0 is still
    // passed on, and the manager adds nothing if no filter comes of the number.
    if (type != _typeMap.end())
        manager().addSoundEffect(id, type->second, float(filter.param1), float(filter.param2));
}

void FMODEngine::removeAllFilters(int id)
{
    manager().removeAllEffects(id);
}

void FMODEngine::doSetEffectsVolume(float volume)
{
    manager().setEffectsVolume(volume);
}

void FMODEngine::doSetBackgroundMusicVolume(float volume)
{
    manager().setBackgroundMusicVolume(volume);
}

float FMODEngine::getLength(const char* path)
{
    return manager().getLength(path);
}

void FMODEngine::loadBank(const std::string& path)
{
    manager().loadBank(path);
}

void FMODEngine::clearBanks()
{
    manager().clearBanks();
}

BankEvent FMODEngine::playBankEffect(const std::string& path)
{
    return manager().playBankEffect(path);
}

} // namespace zu::SoundEngine
