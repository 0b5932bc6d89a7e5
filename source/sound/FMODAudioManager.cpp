/*
 * Takes sounds from a request through opening and playing to the report of their end. A request
 * stores its settings in an entry of _sounds, and effects also put their id on a waiting list;
 * update looks at the lists in each frame and starts what has been opened. When a channel ends,
 * its entry is removed and the end callback is queued for a later update. Music goes through the
 * same entries under one fixed id, but is opened and started within the call. A setting made
 * before the start is kept in the entry, and playSound hands it to the new channel.
 */
#include "sound/FMODAudioManager.h"

#include "platform/audio/Bank.h"
#include "platform/audio/Channel.h"
#include "platform/audio/Filter.h"
#include "platform/audio/Sound.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/package/Files.h"
#include "sound/VolumeKeys.h"

#include <algorithm>
#include <utility>

namespace zu {

using audio::Mixer;
using audio::OpenOptions;
using audio::Sound;
using pelio2d::logError;
using pelio2d::logLine;

namespace {

// Both are negative, so neither can be taken for an effect id, which counts up from 1.
constexpr int nothing = -1, musicId = -2;

const std::string packageFolder = "assets/";

} // namespace

FMODAudioManager* FMODAudioManager::getInstance()
{
    static auto* manager = new FMODAudioManager;
    return manager;
}

FMODAudioManager::FMODAudioManager()
    : _effectsVolume(storedVolume(keys::effectsVolume)), _musicVolume(storedVolume(keys::musicVolume))
{
    // A click in a dialog is heard although the page behind it stands still.
    pelio2d::Director::shared().services().addUpdate(static_cast<const void*>(this),
                                                     [this](float seconds) { update(seconds); });
}

void FMODAudioManager::update(float seconds)
{
    Mixer::shared().update();
    // The queue is emptied before the first callback runs. A callback may itself play or stop
    // sounds and so queue another end; that one lands in the new list and waits for the next
    // frame, and the loop is not disturbed.
    for (const Callback& callback : std::exchange(_endCallbacks, {}))
        pelio2d::guarded("The end callback of a sound", callback);
    startWaiting();
    checkSyncLoad();
    // What has just started is heard from now on, and not a frame later.
    Mixer::shared().update();
}

void FMODAudioManager::applicationDidEnterBackground()
{
    Mixer::shared().suspend();
}

void FMODAudioManager::applicationWillEnterForeground()
{
    Mixer::shared().resume();
}

// --- From the request to the end

std::shared_ptr<Sound> FMODAudioManager::open(const char* path, int errorNumber, OpenOptions options)
{
    std::string file = pelio2d::Files::fullPath(path);
    if (file.compare(0, packageFolder.size(), packageFolder) == 0)
        file = getPath(file.substr(packageFolder.size()));
    auto sound = Mixer::shared().open(file, options);
    // The number tells the callers apart in the log: 1 for effects and reversed sounds, 2 for a
    // group, 3 for music, 4 for a length.
    if (!sound)
        logError("FMOD ERROR %d: file not found for sound: %s, fullpath: %s", errorNumber, path, file.c_str());
    return sound;
}

SoundInfo& FMODAudioManager::add(std::shared_ptr<Sound> sound, Callback end)
{
    const int id = ++_lastSoundId;
    // References into a std::map stay valid while other entries come and go, so the callers may go
    // on filling in this one.
    SoundInfo& info = _sounds[id];
    info.id = id;
    info.sound = std::move(sound);
    info.callback = std::move(end);
    return info;
}

int FMODAudioManager::request(std::list<int>& waiting, int errorNumber, const char* path, Callback end, bool loop,
                              float volume, float pitch, float pan)
{
    OpenOptions options;
    options.loop = loop;
    options.background = true;
    auto sound = open(path, errorNumber, options);
    // Only a failure known at once ends here. One that shows up during the opening is found by
    // dropFailed, after the caller has already been given an id.
    if (!sound) {
        reportEnd(std::move(end));
        return nothing;
    }
    SoundInfo& info = add(std::move(sound), std::move(end));
    info.volume = volume;
    info.pitch = pitch;
    info.pan = pan;
    waiting.push_back(info.id);
    return info.id;
}

int FMODAudioManager::playEffect(const char* path, bool loop, float volume, float pitch, float pan)
{
    return playEffect(path, nullptr, 0, loop, volume, pitch, pan);
}

int FMODAudioManager::playEffect(const char* path, Callback end, int number, bool loop, float volume, float pitch,
                                 float pan)
{
    return request(_waitingIds, 1, path, std::move(end), loop, volume, pitch, pan);
}

int FMODAudioManager::playEffectSync(const char* path, bool loop, float volume, float pitch, float pan)
{
    return playEffectSync(path, nullptr, 0, loop, volume, pitch, pan);
}

int FMODAudioManager::playEffectSync(const char* path, Callback end, int number, bool loop, float volume, float pitch,
                                     float pan)
{
    return request(_syncGroup, 2, path, std::move(end), loop, volume, pitch, pan);
}

void FMODAudioManager::syncFlush()
{
    // The request stays until checkSyncLoad finds the whole group ready, so an effect added in the
    // meantime joins the group and is waited for too. It has to follow the requests: with an empty
    // group the next update uses it up.
    _syncFlushRequested = true;
}

int FMODAudioManager::playReverse(const char* path, Callback end)
{
    auto sound = open(path, 1, {});
    if (!sound) {
        reportEnd(std::move(end));
        return nothing;
    }
    SoundInfo& info = add(std::move(sound), std::move(end));
    playSound(info);
    // The channel exists only after playSound, which also sets pitch and position from the entry,
    // so both changes must come after it. A negative frequency plays backwards, hence the start at
    // the far end: a sound of 2000 ms begins at 1999.
    info.channel->setFrequency(-info.channel->frequency());
    info.channel->setPosition(info.sound->length() - 1);
    return info.id;
}

void FMODAudioManager::startWaiting()
{
    // The failed ones have to go first, since the test below holds back only those that are still
    // opening.
    dropFailed(_waitingIds);
    _waitingIds.remove_if([this](int id) {
        SoundInfo& info = _sounds.at(id);
        if (info.sound->state() == Sound::State::Opening)
            return false;
        playSound(info);
        return true;
    });
}

void FMODAudioManager::checkSyncLoad()
{
    // A file that cannot be opened leaves the group here, so it doesn't hold up the others for
    // ever.
    dropFailed(_syncGroup);
    const auto isOpening = [this](int id) { return _sounds.at(id).sound->state() == Sound::State::Opening; };
    if (!_syncFlushRequested || std::any_of(_syncGroup.begin(), _syncGroup.end(), isOpening))
        return;
    // The list is emptied first, and all members are started in one go between two mixer updates,
    // which is what lets them begin together.
    for (int id : std::exchange(_syncGroup, {}))
        playSound(_sounds.at(id));
    _syncFlushRequested = false;
}

void FMODAudioManager::dropFailed(std::list<int>& waiting)
{
    // The id must leave the list together with its entry: the list walks look ids up with at(),
    // which throws for one that is gone.
    waiting.remove_if([this](int id) {
        const bool failed = _sounds.at(id).sound->state() == Sound::State::Failed;
        if (failed)
            finish(id);
        return failed;
    });
}

// Needs an opened sound. All that was set while the sound was waiting is applied here, so a new
// setting in SoundInfo needs a line here as well as one in its setter.
void FMODAudioManager::playSound(SoundInfo& info)
{
    info.channel = Mixer::shared().play(info.sound);
    info.channel->onEnd([this](const audio::Channel& channel) { soundCallbackEnd(channel); });
    // soundCallbackEnd finds the entry by this tag.
    info.channel->setTag(info.id);
    for (auto& filter : std::exchange(info.filters, {}))
        info.channel->addFilter(std::move(filter));
    info.channel->setPitch(info.pitch);
    info.channel->setPan(info.pan);
    // The sound's own volume is scaled by that of its kind: an effect at 0.8 with the effects at
    // 0.5 is played at 0.4.
    info.channel->setVolume(info.volume * (info.id == musicId ? _musicVolume : _effectsVolume));
    info.channel->setPosition(info.position);
    // An effect that was paused while its file was being opened gets its channel paused here and
    // waits for resumeEffect.
    info.channel->setPaused(info.paused);
}

void FMODAudioManager::soundCallbackEnd(const audio::Channel& channel)
{
    // The id alone would do, if all music had not the same.
    const auto found = _sounds.find(channel.tag());
    // When music follows music, a late report of the old channel finds the entry of the new one
    // under the same id. The comparison of the channels keeps it from ending the new music.
    if (found != _sounds.end() && found->second.channel.get() == &channel)
        finish(found->first);
}

void FMODAudioManager::finish(int id)
{
    // The id must be in _sounds, as an unknown one gives an empty node without a callback to take.
    // The entry itself is dropped at the end of the method, with its hold on sound and channel.
    auto entry = _sounds.extract(id);
    reportEnd(std::move(entry.mapped().callback));
}

void FMODAudioManager::reportEnd(Callback end)
{
    // Queued and not called, so no foreign code runs in the middle of a walk through the sounds or
    // before a request has returned its id.
    if (end)
        _endCallbacks.push_back(std::move(end));
}

// --- Effects

SoundInfo* FMODAudioManager::find(int id, int operation)
{
    const auto found = _sounds.find(id);
    // Music is refused although it has an entry, so the calls for effects cannot touch it.
    if (found != _sounds.end() && id != musicId)
        return &found->second;
    logLine("INVALID SOUND ID %d: %i", operation, id);
    return nullptr;
}

std::vector<SoundInfo*> FMODAudioManager::effects()
{
    // The pointers hold only until their entry is removed. A caller that stops sounds on the way
    // must go by ids, as stopAllEffects does.
    std::vector<SoundInfo*> effects;
    for (auto& [id, info] : _sounds)
        if (id != musicId)
            effects.push_back(&info);
    return effects;
}

void FMODAudioManager::stopEffect(unsigned id)
{
    SoundInfo* info = find(int(id), 1);
    if (!info)
        return;
    // Taken out so that a stopped effect reports no end. It is held until the method returns,
    // because destroying it may release objects that stop other sounds, and info is still in use
    // here.
    const Callback unheard = std::exchange(info->callback, nullptr);
    // A started effect keeps its entry until its channel reports the end, and soundCallbackEnd
    // then removes it.
    if (info->channel)
        return info->channel->stop();
    // Without a channel no report would come. The id is taken off both lists before the entry
    // goes, or the next update would look up a missing one.
    _waitingIds.remove(info->id);
    _syncGroup.remove(info->id);
    finish(info->id);
}

namespace {

void setPaused(SoundInfo& info, bool paused)
{
    // Kept in the entry too, for a channel that playSound creates later.
    info.paused = paused;
    if (info.channel)
        info.channel->setPaused(paused);
}

} // namespace

void FMODAudioManager::pauseEffect(int id)
{
    if (SoundInfo* info = find(id, 2))
        setPaused(*info, true);
}

void FMODAudioManager::resumeEffect(int id)
{
    if (SoundInfo* info = find(id, 3))
        setPaused(*info, false);
}

float FMODAudioManager::getEffectVolume(int id)
{
    const SoundInfo* info = find(id, 4);
    return info && info->channel ? info->channel->volume() : 0;
}

void FMODAudioManager::setEffectVolume(int id, float volume)
{
    SoundInfo* info = find(id, 5);
    if (!info)
        return;
    // The bare volume is stored, without the factor of all effects, so that setEffectsVolume can
    // multiply afresh each time.
    info->volume = volume;
    if (info->channel)
        info->channel->setVolume(_effectsVolume * volume);
}

void FMODAudioManager::stopAllEffects()
{
    std::vector<int> ids;
    for (const SoundInfo* info : effects())
        ids.push_back(info->id);
    // With its end callback a sound may take a whole page along, which then stops others.
    for (int id : ids)
        if (_sounds.count(id))
            stopEffect(unsigned(id));
}

void FMODAudioManager::pauseAllEffects()
{
    for (SoundInfo* info : effects())
        setPaused(*info, true);
}

void FMODAudioManager::resumeAllEffects()
{
    for (SoundInfo* info : effects())
        setPaused(*info, false);
}

void FMODAudioManager::setEffectsVolume(float volume)
{
    _effectsVolume = volume;
    for (const SoundInfo* info : effects())
        if (info->channel)
            info->channel->setVolume(volume * info->volume);
}

void FMODAudioManager::setPitch(int id, float pitch)
{
    SoundInfo* info = find(id, 6);
    if (!info)
        return;
    info->pitch = pitch;
    if (info->channel)
        info->channel->setPitch(pitch);
}

void FMODAudioManager::setCurrentTime(int id, float milliseconds)
{
    SoundInfo* info = find(id, 7);
    if (!info)
        return;
    // An effect that hasn't started yet will begin at this position.
    info->position = milliseconds;
    if (info->channel)
        info->channel->setPosition(milliseconds);
}

void FMODAudioManager::addSoundEffect(int id, int type, float param1, float param2)
{
    auto filter = audio::Filter::create(type);
    SoundInfo* info = find(id, 8);
    if (!filter || !info)
        return;
    filter->set(0, param1);
    constexpr int echo = 6, reverb = 19;
    // Only these two types take a second parameter; for the others param2 is ignored.
    if (type == echo || type == reverb)
        filter->set(1, param2);
    if (info->channel)
        info->channel->addFilter(std::move(filter));
    else
        info->filters.push_back(std::move(filter));
}

void FMODAudioManager::removeAllEffects(int id)
{
    SoundInfo* info = find(id, 9);
    if (!info)
        return;
    info->filters.clear();
    if (info->channel)
        for (const auto& filter : info->channel->filters())
            info->channel->removeFilter(filter);
}

float FMODAudioManager::getLength(const char* path)
{
    OpenOptions options;
    options.exactLength = true;
    const auto sound = open(path, 4, options);
    return sound ? float(sound->length()) : 0;
}

// --- Music

SoundInfo* FMODAudioManager::music()
{
    const auto found = _sounds.find(musicId);
    return found == _sounds.end() ? nullptr : &found->second;
}

void FMODAudioManager::playBackgroundMusic(const char* path, bool loop, Callback end)
{
    // The old music is ended before the new file is opened, so a missing file leaves silence. Its
    // callback is not withdrawn, unlike in stopBackgroundMusic, and runs in a later update.
    if (SoundInfo* old = music()) {
        old->channel->stop();
        // Removes the entry, so that a pause, position or filter of the old music doesn't carry
        // over to the new one.
        finish(musicId);
    }
    OpenOptions options;
    options.loop = loop;
    auto sound = open(path, 3, options);
    if (!sound)
        return reportEnd(std::move(end));
    SoundInfo& info = _sounds[musicId];
    info.id = musicId;
    info.sound = std::move(sound);
    info.callback = std::move(end);
    // Follows at once in the same call, so an entry for music has a channel whenever other methods
    // see it. They rely on this and use the channel without a test.
    playSound(info);
}

void FMODAudioManager::stopBackgroundMusic()
{
    if (SoundInfo* info = music()) {
        const Callback unheard = std::exchange(info->callback, nullptr);
        info->channel->stop();
        finish(musicId);
    }
}

void FMODAudioManager::pauseBackgroundMusic()
{
    if (SoundInfo* info = music())
        setPaused(*info, true);
}

void FMODAudioManager::resumeBackgroundMusic()
{
    if (SoundInfo* info = music())
        setPaused(*info, false);
}

void FMODAudioManager::setBackgroundMusicVolume(float volume)
{
    // Kept even when nothing plays; playSound applies it to the next music.
    _musicVolume = volume;
    if (SoundInfo* info = music())
        info->channel->setVolume(volume);
}

bool FMODAudioManager::isBackgroundMusicPlaying()
{
    const SoundInfo* info = music();
    return info && info->channel->isPlaying();
}

// --- Banks

void FMODAudioManager::loadBank(const std::string& path)
{
    Mixer::shared().loadBank(getPath(path));
}

void FMODAudioManager::clearBanks()
{
    Mixer::shared().unloadBanks();
}

SoundEngine::BankEvent FMODAudioManager::playBankEffect(const std::string& path)
{
    auto event = getEvent(path);
    if (event)
        event->start();
    return event;
}

SoundEngine::BankEvent FMODAudioManager::getEvent(const std::string& path)
{
    return Mixer::shared().event(path);
}

std::string FMODAudioManager::getPath(const std::string& path)
{
    return "file:///android_asset/" + path;
}

} // namespace zu
