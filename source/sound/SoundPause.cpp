/*
 * Holds the book's sound down between construction and destruction, with a stored flag and an
 * effects volume of 0.
 */
#include "sound/SoundPause.h"

#include "core/SettingsKeys.h"
#include "platform/package/UserDefaults.h"
#include "sound/SoundsController.h"

namespace zu {

using pelio2d::UserDefaults;

SoundPause::SoundPause()
{
    SoundsController& sounds = *SoundsController::shared();
    UserDefaults::setBool(keys::inHtml, true);
    sounds.pauseBackgroundMusic();
    sounds.setEffectsVolume(0, false);
}

SoundPause::~SoundPause()
{
    SoundsController& sounds = *SoundsController::shared();
    // Must come before the resume, which does nothing while the flag is set.
    UserDefaults::setBool(keys::inHtml, false);
    sounds.resumeBackgroundMusic();
    // The 0 was not saved, so the stored volume is the one to return to.
    sounds.setEffectsVolume(sounds.getEffectsVolume(), false);
}

} // namespace zu
