/*
 * Switches the background music off and on, parking its volume in the user defaults in between.
 */
#include "sound/MusicMute.h"

#include "core/SettingsKeys.h"
#include "platform/package/UserDefaults.h"
#include "sound/SoundsController.h"
#include "sound/VolumeKeys.h"

namespace zu {

using pelio2d::UserDefaults;

namespace {

constexpr float usualVolume = 0.7f;

void mute(SoundsController& sounds)
{
    // Must come before the volume is set to 0, or that 0 would be parked.
    UserDefaults::setFloat(keys::musicVolumeAtMute, sounds.getBackgroundMusicVolume());
    sounds.setBackgroundMusicVolume(0, true);
    UserDefaults::setBool(keys::soundEnabled, false);
    sounds.pauseBackgroundMusic();
}

void unmute(SoundsController& sounds)
{
    // Read while the music still counts as muted; afterwards unmutedMusicVolume would answer with
    // the stored volume, which is 0. Music muted at 0.4 comes back at 0.4, and with nothing parked
    // it comes back at 0.7.
    const float volume = unmutedMusicVolume();
    UserDefaults::setBool(keys::soundEnabled, true);
    UserDefaults::setFloat(keys::musicVolumeAtMute, 0);
    sounds.setBackgroundMusicVolume(volume > 0 ? volume : usualVolume, true);
    sounds.resumeBackgroundMusic();
}

} // namespace

bool isMusicMuted()
{
    return !UserDefaults::getBool(keys::soundEnabled, true) || storedVolume(keys::musicVolume) <= 0;
}

void setMusicMuted(bool muted)
{
    if (muted == isMusicMuted())
        return;
    (muted ? mute : unmute)(*SoundsController::shared());
    UserDefaults::flush();
}

float unmutedMusicVolume()
{
    return isMusicMuted() ? float(UserDefaults::getFloat(keys::musicVolumeAtMute)) : storedVolume(keys::musicVolume);
}

} // namespace zu
