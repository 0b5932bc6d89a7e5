#pragma once

/// Muting of the background music, for every control that offers it: buttons, sliders and scripts.
///
/// Muted music is paused, its stored volume is 0, and the volume of before waits under a key of its own. Effects are
/// not concerned.
namespace zu {

namespace keys {
constexpr auto musicVolumeAtMute = "BackgroundMusicVolumeAtMute";
}

bool isMusicMuted();
/// A second call in the same direction leaves both volumes as they are.
void setMusicMuted(bool muted);

} // namespace zu
