#pragma once

#include "platform/audio/Mixer.h"
#include "platform/audio/Source.h"

#include <atomic>

namespace audio {

/// A sound file that was opened.
///
/// Short sounds are decoded once and stay in memory, where they can begin at any place, run backwards, and play many
/// times at once. Long ones are streamed, so that music costs no more memory than a click.
class Sound {
public:
    enum class State { Opening, Ready, Playing, Failed };

    Sound(std::string path, OpenOptions options);

    State state() const;
    /// In milliseconds; 0 until it is open.
    double length() const;
    /// Frames in a second; 0 until it is open.
    int rate() const { return _opened == State::Ready ? _rate : 0; }
    const std::string& path() const { return _path; }

private:
    friend class Channel;
    friend class Mixer;

    /// On whichever thread has the time for it.
    void open();
    /// Its frames from this one on. They may come later: see `Source::isReady`.
    std::shared_ptr<Source> source(int64_t frame, bool backwards);

    const std::string _path;
    const OpenOptions _options;
    std::atomic<State> _opened{State::Opening};
    // Written before `_opened` tells that they are there.
    int _rate = 0, _channels = 0;
    int64_t _frames = 0;
    std::shared_ptr<const Samples> _samples;
    /// Of a long sound: the beginning, decoded before anybody asks.
    std::shared_ptr<Source> _beginning;

    int _playing = 0;
};

} // namespace audio
