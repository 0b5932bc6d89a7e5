#pragma once

#include <cstdint>
#include <vector>

namespace DUD {

/// Frames from one to another, both included. An end before the start plays backwards.
struct AnimRange {
    AnimRange(uint32_t start, uint32_t end) : start(start), end(end) {}
    uint32_t start, end;
};

/// What an animation plays: ranges of frames, spread out once into a timeline with a play position.
///
/// The position is the index of the frame that comes next, so the one on show lies before it.
class AnimSet {
public:
    /// What `seekTo` answers past the end.
    static constexpr uint32_t noFrame = 0xFFFFFFFF;
    /// A timeline lies in memory, frame by frame. A longer one is refused with an exception.
    static constexpr uint32_t longest = 1 << 20;

    AnimSet() = default;
    explicit AnimSet(const AnimRange& range) { addPart(range); }

    void addPart(const AnimRange& range);

    void setPosition(uint32_t position) { _position = position; }
    uint32_t getPosition() const { return _position; }
    void incrementPosition() { ++_position; }
    /// The frame at this place of the timeline, which becomes the position. Past the end nothing moves.
    uint32_t seekTo(uint32_t index);
    /// Whether the next frame is another one than that behind the last.
    bool needToSeek() const;

    uint32_t getFramesCount() const { return uint32_t(_timeline.size()); }
    uint32_t getCurrentFrame() const { return _timeline.at(_position - 1); }
    const std::vector<uint32_t>& getTimeline() const { return _timeline; }
    const std::vector<AnimRange>& getAllRanges() const { return _ranges; }
    void clear();

private:
    std::vector<uint32_t> _timeline;
    uint32_t _position = 0;
    std::vector<AnimRange> _ranges;
};

} // namespace DUD
