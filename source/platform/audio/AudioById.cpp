/*
 * Starts sounds through the shared mixer and gives each a number, which the other calls turn back
 * into its channel. Numbers no longer in the playlist are ignored, or answered with 0 or false.
 */
#include "platform/audio/AudioById.h"

#include "platform/package/Files.h"

namespace audio {

AudioById& AudioById::shared()
{
    // Never deleted, so it stays usable while other statics are destroyed at exit.
    static AudioById& audio = *new AudioById;
    return audio;
}

Channel* AudioById::find(int id)
{
    auto* entry = _playing.find(id);
    return entry ? entry->channel.get() : nullptr;
}

int AudioById::play(const std::string& path, bool loop, float volume)
{
    OpenOptions options;
    options.loop = loop;
    options.background = true;
    auto sound = Mixer::shared().open(pelio2d::Files::fullPath(path), options);
    if (!sound)
        return -1;
    auto channel = Mixer::shared().play(std::move(sound));
    channel->setVolume(volume);
    return _playing.add(std::move(channel));
}

void AudioById::setVolume(int id, float volume)
{
    if (auto* channel = find(id))
        channel->setVolume(volume);
}

float AudioById::volume(int id)
{
    const auto* channel = find(id);
    return channel ? channel->volume() : 0;
}

void AudioById::pause(int id)
{
    if (auto* channel = find(id))
        channel->setPaused(true);
}

void AudioById::resume(int id)
{
    if (auto* channel = find(id))
        channel->setPaused(false);
}

void AudioById::stop(int id)
{
    if (auto* entry = _playing.find(id)) {
        // A stopped channel reports its end as well, so the function is removed first; it is meant
        // for natural ends only.
        entry->finished = nullptr;
        entry->channel->stop();
    }
}

void AudioById::pauseAll()
{
    for (auto& [id, entry] : _playing.entries())
        entry.channel->setPaused(true);
}

void AudioById::resumeAll()
{
    for (auto& [id, entry] : _playing.entries())
        entry.channel->setPaused(false);
}

void AudioById::stopAll()
{
    for (auto& [id, entry] : _playing.entries())
        stop(id);
}

bool AudioById::isPlaying(int id)
{
    const auto* channel = find(id);
    // A paused channel still counts as playing for `Channel::isPlaying`, hence the extra check.
    return channel && channel->isPlaying() && !channel->isPaused();
}

void AudioById::seek(int id, float seconds)
{
    // Channels count in milliseconds: 1.5 seconds become 1500.
    if (auto* channel = find(id))
        channel->setPosition(1000. * seconds);
}

void AudioById::onFinish(int id, std::function<void(int, const std::string&)> function)
{
    auto* entry = _playing.find(id);
    // The path is copied now, so the report needs no channel. A second function replaces the
    // first; an empty one changes nothing.
    if (entry && function)
        entry->finished = [id, path = entry->channel->sound()->path(), function = std::move(function)] {
            function(id, path);
        };
}

} // namespace audio
