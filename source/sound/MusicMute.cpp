#include "sound/MusicMute.h"

#include "core/SettingsKeys.h"
#include "platform/package/UserDefaults.h"
#include "sound/SoundsController.h"

namespace zu {

using pelio2d::UserDefaults;

bool isMusicMuted()
{
    return !UserDefaults::getBool(keys::soundEnabled, true);
}

void setMusicMuted(bool muted)
{
    constexpr float usualVolume = 0.7f;
    SoundsController& sounds = *SoundsController::shared();
    if (muted != isMusicMuted()) {
        const float volume = muted ? 0 : float(UserDefaults::getFloat(keys::musicVolumeAtMute, usualVolume));
        UserDefaults::setFloat(keys::musicVolumeAtMute, muted ? sounds.getBackgroundMusicVolume() : 0);
        sounds.setBackgroundMusicVolume(volume, true);
    }
    if (muted)
        sounds.pauseBackgroundMusic();
    else
        sounds.resumeBackgroundMusic();
    UserDefaults::setBool(keys::soundEnabled, !muted);
    UserDefaults::flush();
}

} // namespace zu
