#pragma once

#include "platform/audio/Playlist.h"

#include <string>

namespace audio {

/// Effects by number and one piece of music, with one volume for all effects.
///
/// What was played stays ready until it is unloaded. File names are looked up along the search paths.
class SimpleAudio {
public:
    static SimpleAudio& shared();

    /// The number of the effect, -1 for a missing file.
    int play(const std::string& path, bool loop, float pitch, float pan, float gain);
    void stop(int id);
    void pause(int id);
    void resume(int id);
    void stopAll();
    void pauseAll();
    void resumeAll();
    void setEffectsVolume(float volume);
    float effectsVolume() const { return _effectsVolume; }
    /// What plays goes on.
    void unload(const std::string& path);

    void playMusic(const std::string& path, bool loop);
    /// Keeps the data.
    void stopMusic();
    void pauseMusic();
    void resumeMusic();
    bool isMusicPlaying();
    void setMusicVolume(float volume);
    float musicVolume() const { return _musicVolume; }
    void preloadMusic(const std::string& path);

private:
    /// By full path, and whether it loops.
    using Sounds = std::map<std::pair<std::string, bool>, std::shared_ptr<Sound>>;

    std::shared_ptr<Sound> load(Sounds& sounds, const std::string& path, bool loop);
    Channel* music();

    Sounds _effects, _tracks;
    Playlist _playing, _music;
    int _musicId = 0;
    float _effectsVolume = 1, _musicVolume = 1;
};

} // namespace audio
