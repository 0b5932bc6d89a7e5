#pragma once

#include "platform/audio/MixPlanPlayer.h"

#include <functional>

namespace audio {

class Filter;
class Reader;
class Sound;

/// A sound that plays. After its end the operations do nothing. GL thread.
class Channel {
public:
    explicit Channel(std::shared_ptr<Sound> sound);
    ~Channel();

    /// Called exactly once, also after `stop`, and always from `Mixer::update`.
    void onEnd(std::function<void(Channel&)> function) { _ended = std::move(function); }

    /// From `play` on, paused or not.
    bool isPlaying() const;
    void stop();
    void setPaused(bool paused);
    bool isPaused() const { return _paused; }

    /// Above 1 is allowed.
    void setVolume(float volume);
    float volume() const { return _volume; }
    /// -1 left, 1 right.
    void setPan(float pan);
    void setPitch(float factor);
    /// Frames of the file in a second; negative: backwards.
    void setFrequency(float frequency);
    float frequency() const;
    /// In milliseconds.
    void setPosition(double position);
    double position() const;

    const std::shared_ptr<Sound>& sound() const { return _sound; }
    void setTag(int tag) { _tag = tag; }
    int tag() const { return _tag; }

    /// A null filter is left out.
    void addFilter(std::shared_ptr<Filter> filter);
    void removeFilter(const std::shared_ptr<Filter>& filter);
    /// Newest first.
    std::vector<std::shared_ptr<Filter>> filters() const;

private:
    friend class Mixer;

    struct Slot {
        std::shared_ptr<Filter> filter;
        int version;
        std::shared_ptr<FilterUnit> unit;
    };

    /// Makes what the mixing thread needs next. Whether the plan must be written anew.
    bool prepare(Reader& reader);
    void updateSpeed();
    MixPlan::Part part() const;
    /// Whether the mixing thread has something to do for it.
    bool isInUse() const;
    /// True once.
    bool hasJustEnded();
    void reportEnd();
    /// When no thread mixes any more.
    void drop();

    const std::shared_ptr<Sound> _sound;
    const std::shared_ptr<Voice> _voice;
    /// What sounds, and what takes its place as soon as it is ready.
    std::shared_ptr<Source> _source, _nextSource;
    std::vector<Slot> _slots;
    std::function<void(Channel&)> _ended;

    float _volume = 1, _pitch = 1;
    /// 0: that of the file.
    float _frequency = 0;
    /// In milliseconds: where the next source begins.
    double _start = 0;
    int _tag = 0;
    bool _paused = false, _over = false, _moved = true, _filtersChanged = false;
};

} // namespace audio
