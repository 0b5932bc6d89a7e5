#pragma once

#include <boost/python/object_fwd.hpp>

#include <string>

namespace pykavo {

/// Sound as scripts have it: `kavo.audio`. Everything goes through the one sound front.
class Audio {
public:
    int playEffect(const std::string& path);
    /// Calls back, without arguments, when the effect has ended.
    int playEffectThen(const std::string& path, const boost::python::object& callback, float volume);
    void pauseEffect(int id);
    void resumeEffect(int id);
    void stopEffect(int id);
    void setEffectVolume(int id, float volume);

    void playMusic(const std::string& path, bool loop);
    void stopMusic();
    /// Heard until the page ends, but not stored.
    void setTemporaryMusicVolume(float volume);
    void syncFlush();

    /// The child's choice, also while nothing plays.
    bool isMusicPlaying() const;
    void setMusicPlaying(bool on);
    float getMusicVolume() const;
    void setMusicVolume(float volume);
    float getEffectsVolume() const;
    void setEffectsVolume(float volume);
};

} // namespace pykavo
