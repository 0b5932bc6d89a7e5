#pragma once

#include "core/Services.h"

#include <memory>
#include <vector>

namespace audio {
class Channel;
class Filter;
class Sound;
} // namespace audio

namespace zu {

/// What the manager knows about one effect, or about the music.
struct SoundInfo {
    std::shared_ptr<audio::Sound> sound;
    /// Null until it starts. What is wished before is kept here and counts from the first sample on.
    std::shared_ptr<audio::Channel> channel;
    std::vector<std::shared_ptr<audio::Filter>> filters;
    /// Empty once the sound was stopped on request: nobody wants to hear of its end, and what the callback holds may
    /// be a whole page.
    Callback callback;
    int id = -1;
    /// Of the effect itself; that of all effects comes on top.
    float volume = 1;
    float pitch = 1;
    float pan = 0;
    bool paused = false;
    /// In milliseconds.
    float position = 0;
};

} // namespace zu
