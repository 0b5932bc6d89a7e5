/*
 * Uses one ring buffer for each side: the value at the current position was written _delay samples
 * ago, is heard as the echo, and is then overwritten by the new sample plus a part of that echo.
 */
#include "platform/audio/EchoUnit.h"

#include "platform/audio/Mixer.h"

#include <algorithm>

namespace audio {

EchoUnit::EchoUnit(float delay, float feedback, int planes)
    : _delay(std::max(1, int(delay * Mixer::rate + 0.5f))), _feedback(feedback)
{
    for (int side = 0; side < planes; side++)
        _lines[side].resize(_delay);
}

void EchoUnit::process(const Block& block)
{
    int at = _at;
    for (int side = 0; side < 2 && block.planes[side]; side++) {
        float* samples = block.planes[side];
        float* line = _lines[side].data();
        // Both sides start from the same position; _at itself moves on only after the last of
        // them.
        at = _at;
        for (int i = 0; i < block.frames; i++) {
            const float echo = line[at];
            line[at] = samples[i] + echo * _feedback + antiDenormal;
            samples[i] += echo;
            at = at + 1 == _delay ? 0 : at + 1;
        }
    }
    _at = at;
}

} // namespace audio
