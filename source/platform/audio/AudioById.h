#pragma once

#include "platform/audio/Playlist.h"

#include <string>

namespace audio {

/// Sounds by number, each with everything of its own. File names are looked up along the search paths.
class AudioById {
public:
    static AudioById& shared();

    /// The number of the sound, or -1 for a missing file.
    int play(const std::string& path, bool loop, float volume);
    void setVolume(int id, float volume);
    /// 0 when it has ended.
    float volume(int id);
    void pause(int id);
    void resume(int id);
    void stop(int id);
    void pauseAll();
    void resumeAll();
    void stopAll();
    /// False while it is paused.
    bool isPlaying(int id);
    void seek(int id, float seconds);
    /// Called when it has come to its end by itself.
    void onFinish(int id, std::function<void(int id, const std::string& path)> function);

private:
    Channel* find(int id);

    Playlist _playing;
};

} // namespace audio
