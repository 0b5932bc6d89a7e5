/*
 * Spreads ranges into one list of frame numbers and moves a position along it, telling the player
 * when reading straight on is not enough.
 */
#include "animation/AnimSet.h"

#include "animation/Exception.h"

namespace DUD {

void AnimSet::addPart(const AnimRange& range)
{
    bool forwards = range.end >= range.start;
    uint32_t steps = forwards ? range.end - range.start : range.start - range.end;
    // `steps` is one less than the frames added: 0 to 1,048,575 just fits an empty timeline.
    if (steps >= longest - _timeline.size())
        throw Exception(Exception::Damaged);

    _ranges.push_back(range);
    for (uint32_t step = 0; step <= steps; ++step)
        _timeline.push_back(forwards ? range.start + step : range.start - step);
}

uint32_t AnimSet::seekTo(uint32_t index)
{
    if (index >= _timeline.size())
        return noFrame;
    _position = index;
    return _timeline[index];
}

bool AnimSet::needToSeek() const
{
    // In the timeline 5, 6, 9, position 1 needs no seek but position 2 does.
    return _position == 0 || _position >= _timeline.size() || _timeline[_position] != _timeline[_position - 1] + 1;
}

void AnimSet::clear()
{
    _ranges.clear();
    _timeline.clear();
    _position = 0;
}

} // namespace DUD
