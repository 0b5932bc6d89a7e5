#pragma once

namespace zu {

/// Silences music and effects for as long as it lives, also over a trip to the background. For pages that bring their
/// own sound; one at a time.
class SoundPause {
public:
    SoundPause();
    SoundPause(const SoundPause&) = delete;
    SoundPause& operator=(const SoundPause&) = delete;
    ~SoundPause();
};

} // namespace zu
