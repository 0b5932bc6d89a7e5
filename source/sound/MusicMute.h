#pragma once

#include "core/Services.h"

/// Muting of the background music, for every control that offers it: buttons, sliders and scripts.
///
/// Muted music is paused, its stored volume is 0, and the volume of before waits under a key of its own. A volume that
/// somebody sets meanwhile waits there too, since `SoundsController` lets no muted music be heard. Effects are not
/// concerned.
namespace zu {

namespace keys {
constexpr auto musicVolumeAtMute = "BackgroundMusicVolumeAtMute";
}

/// Whether no music could be heard: it is switched off, or its volume is 0.
bool isMusicMuted();
/// A second call in the same direction changes nothing. Music that comes back is always heard.
void setMusicMuted(bool muted);
/// The stored volume, or the one that would come back.
float unmutedMusicVolume();

/// Runs whenever the answer of `isMusicMuted` may have changed. The button bars keep their toggles in step with it.
inline Callback onMusicMuteChange;

} // namespace zu
