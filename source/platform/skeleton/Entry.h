#pragma once

#include "platform/engine/base/Object.h"
#include "platform/skeleton/SkeletonData.h"

#include <functional>
#include <optional>

namespace skeleton {

/// One run of an animation on a track. Once it is replaced or cleared it reports nothing any more.
class Entry : public pelio2d::Object {
public:
    using Listener = std::function<void(Entry&)>;

    void setPaused(bool paused) { _paused = paused; }
    bool isPaused() const { return _paused; }
    /// Whether it still blends from an earlier entry.
    bool isMixing() const { return _blend.has_value(); }
    /// Called at the end, and after each round of a loop. Replaces the listener before; an empty one removes it.
    void onComplete(Listener listener) { _listener = std::move(listener); }

private:
    friend class Skeleton;

    /// The position in an animation.
    struct Playhead {
        const Animation* animation;
        bool loop, reverse;
        float time = 0;
        bool ended = false;

        /// Answers how often the end was reached.
        int advance(float seconds);
        float shownTime() const { return reverse ? animation->length - time : time; }
    };

    struct Blend {
        Pose from;
        /// Keeps `from` moving.
        std::optional<Playhead> earlier;
        float duration, elapsed = 0;
    };

    Entry(const Animation& animation, bool loop, bool reverse) : _playhead{&animation, loop, reverse} {}

    void blendFrom(const Entry& earlier, const Pose& pose, float seconds);
    /// Writes the properties that the animation names, and answers how often it completed.
    int advance(float seconds, Pose& pose);

    Playhead _playhead;
    std::optional<Blend> _blend;
    bool _paused = false;
    Listener _listener;
};

} // namespace skeleton
