/*
 * Keeps opened sounds in two maps and the channels that play them in two playlists, one pair for
 * effects and one for music. Playing goes through `load`, which opens a file only when the map has
 * no usable sound for it, and then through the shared mixer. Later calls look the channel up by
 * its number and do nothing when it is not found.
 */
#include "platform/audio/SimpleAudio.h"

#include "platform/package/Files.h"

namespace audio {

SimpleAudio& SimpleAudio::shared()
{
    // Never destroyed, so that it can still be used while other static objects are torn down at
    // exit.
    static SimpleAudio& audio = *new SimpleAudio;
    return audio;
}

std::shared_ptr<Sound> SimpleAudio::load(Sounds& sounds, const std::string& path, bool loop)
{
    const std::string file = pelio2d::Files::fullPath(path);
    // A reference into the map, so the assignment below also stores the sound. One that failed, or
    // is null, is opened again at the next call.
    std::shared_ptr<Sound>& sound = sounds[{file, loop}];
    if (!sound || sound->state() == Sound::State::Failed) {
        OpenOptions options;
        options.loop = loop;
        options.background = true;
        sound = Mixer::shared().open(file, options);
    }
    return sound;
}

int SimpleAudio::play(const std::string& path, bool loop, float pitch, float pan, float gain)
{
    auto sound = load(_effects, path, loop);
    if (!sound)
        return -1;
    auto channel = Mixer::shared().play(std::move(sound));
    channel->setPitch(pitch);
    channel->setPan(pan);
    // The playlist gets the plain gain, so that `setEffectsVolume` can multiply it anew: 0.5 gives
    // 0.4 at volume 0.8 and 0.5 again at volume 1.
    channel->setVolume(gain * _effectsVolume);
    return _playing.add(std::move(channel), gain);
}

void SimpleAudio::stop(int id)
{
    if (auto* effect = _playing.find(id))
        effect->channel->stop();
}

void SimpleAudio::pause(int id)
{
    if (auto* effect = _playing.find(id))
        effect->channel->setPaused(true);
}

void SimpleAudio::resume(int id)
{
    if (auto* effect = _playing.find(id))
        effect->channel->setPaused(false);
}

void SimpleAudio::stopAll()
{
    for (auto& [id, effect] : _playing.entries())
        effect.channel->stop();
}

void SimpleAudio::pauseAll()
{
    for (auto& [id, effect] : _playing.entries())
        effect.channel->setPaused(true);
}

void SimpleAudio::resumeAll()
{
    for (auto& [id, effect] : _playing.entries())
        effect.channel->setPaused(false);
}

void SimpleAudio::setEffectsVolume(float volume)
{
    _effectsVolume = volume;
    for (auto& [id, effect] : _playing.entries())
        effect.channel->setVolume(effect.gain * volume);
}

void SimpleAudio::unload(const std::string& path)
{
    const std::string file = pelio2d::Files::fullPath(path);
    _effects.erase({file, false});
    _effects.erase({file, true});
}

Channel* SimpleAudio::music()
{
    auto* entry = _music.find(_musicId);
    return entry ? entry->channel.get() : nullptr;
}

void SimpleAudio::playMusic(const std::string& path, bool loop)
{
    // The old music stops even when the new file turns out to be missing.
    stopMusic();
    auto sound = load(_tracks, path, loop);
    if (!sound)
        return;
    auto channel = Mixer::shared().play(std::move(sound));
    channel->setVolume(_musicVolume);
    _musicId = _music.add(std::move(channel));
}

void SimpleAudio::stopMusic()
{
    if (auto* channel = music())
        channel->stop();
}

void SimpleAudio::pauseMusic()
{
    if (auto* channel = music())
        channel->setPaused(true);
}

void SimpleAudio::resumeMusic()
{
    if (auto* channel = music())
        channel->setPaused(false);
}

bool SimpleAudio::isMusicPlaying()
{
    const auto* channel = music();
    return channel && channel->isPlaying() && !channel->isPaused();
}

void SimpleAudio::setMusicVolume(float volume)
{
    _musicVolume = volume;
    if (auto* channel = music())
        channel->setVolume(volume);
}

void SimpleAudio::preloadMusic(const std::string& path)
{
    // Stored as looping, which is the entry that `playMusic` looks up when `loop` is true.
    load(_tracks, path, true);
}

} // namespace audio
