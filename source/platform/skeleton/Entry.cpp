/*
 * Moves a playhead through an animation and writes the values found there into a pose that the
 * caller passes in. A step moves the time first, then either writes the values directly or, during
 * a blend, mixes them with a starting pose that the earlier animation may keep moving. Properties
 * that no timeline involved names are left as they were.
 */
#include "platform/skeleton/Entry.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace skeleton {

namespace {

/// Bounds the reports of a very short loop in a long step.
constexpr float mostRounds = 100;

Value mixed(Value from, const Value& to, float part)
{
    for (size_t i = 0; i < from.size(); ++i)
        from[i] += (to[i] - from[i]) * part;
    return from;
}

// Needs at least one key, sorted by time. Before the first key its value holds, after the last key
// the last value. A time exactly on a key belongs to the stretch that starts there.
Value valueAt(const Timeline& timeline, float time)
{
    const auto& keys = timeline.keys;
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float wanted, const Timeline::Key& key) { return wanted < key.time; });
    if (next == keys.begin())
        return next->value;
    const Timeline::Key& key = next[-1];
    if (next == keys.end() || key.curve == Timeline::Curve::Step)
        return key.value;
    // With keys at 1 and 3 seconds, 1.5 gives 0.25, which the smooth curve turns into 0.15625.
    const float part = (time - key.time) / (next->time - key.time);
    return mixed(key.value, next->value, key.curve == Timeline::Curve::Smooth ? part * part * (3 - 2 * part) : part);
}

void apply(const Animation& animation, float time, Pose& pose)
{
    for (const Timeline& timeline : animation.timelines)
        pose[timeline.property] = valueAt(timeline, time);
}

} // namespace

int Entry::Playhead::advance(float seconds)
{
    const float length = animation->length;
    time += seconds;
    if (time < length)
        return 0;
    if (!loop || length == 0) {
        time = length;
        // A single run reports its end once, since `ended` stays set. A loop of length 0 never
        // sets it and reports once per call, which also keeps the division below from a zero
        // length.
        return std::exchange(ended, !loop) ? 0 : 1;
    }
    // With a length of 2, going from 1.5 by 4 gives 5.5: two rounds, and the time is 1.5 again.
    const float rounds = std::min(time / length, mostRounds);
    time = std::fmod(time, length);
    return int(rounds);
}

// Pose and playhead are copied, so the blend does not depend on how long the earlier entry lives.
// After a paused entry the starting pose stands still.
void Entry::blendFrom(const Entry& earlier, const Pose& pose, float seconds)
{
    _blend = Blend{pose, std::nullopt, seconds};
    // An unfinished blend is taken as it stands, so nothing jumps and no chain of entries grows.
    if (!earlier.isMixing() && !earlier.isPaused())
        _blend->earlier = earlier._playhead;
}

int Entry::advance(float seconds, Pose& pose)
{
    const int completions = _playhead.advance(seconds);
    // A blend that reaches its duration ends before anything is mixed, so the strength below stays
    // under 1 and the duration it divides by is above 0.
    if (_blend && (_blend->elapsed += seconds) >= _blend->duration)
        _blend.reset();
    if (!_blend) {
        apply(*_playhead.animation, _playhead.shownTime(), pose);
        return completions;
    }

    if (auto& earlier = _blend->earlier) {
        earlier->advance(seconds);
        // What only the earlier animation names keeps moving at full strength until the blend
        // ends; what both name is overwritten below. The earlier playhead's completions are not
        // reported.
        for (const Timeline& timeline : earlier->animation->timelines)
            pose[timeline.property] = _blend->from[timeline.property] = valueAt(timeline, earlier->shownTime());
    }
    const float strength = _blend->elapsed / _blend->duration;
    for (const Timeline& timeline : _playhead.animation->timelines) {
        // The plain time, not `shownTime`, is what lets a reversed entry run forwards here.
        // Timelines that do not blend take the new value at once.
        const Value value = valueAt(timeline, _playhead.time);
        pose[timeline.property] = timeline.blends ? mixed(_blend->from[timeline.property], value, strength) : value;
    }
    return completions;
}

} // namespace skeleton
