/*
 * Works out the coefficients of a two-pole filter once, in the constructor, then runs each block
 * through it in place. What the last samples of a side leave behind stays in _states, so that one
 * block goes on where the one before ended.
 */
#include "platform/audio/CutUnit.h"

#include "platform/audio/Mixer.h"

#include <cmath>

namespace audio {

CutUnit::CutUnit(Side taken, float frequency)
{
    // A second-order filter without a bump at its edge.
    const double angle = 2 * M_PI * frequency / Mixer::rate;
    const double cosine = std::cos(angle), alpha = std::sin(angle) * M_SQRT1_2;
    const double scale = 1 / (1 + alpha);
    // With Above, the gain at 0 Hz is exactly 1, because b0 + b1 + b2 and 1 + a1 + a2 both come to
    // 2 * (1 - cosine) * scale. With Below, the three b add up to 0, so a constant level vanishes.
    const double edge = taken == Side::Above ? 1 - cosine : 1 + cosine;
    _b0 = _b2 = float(edge / 2 * scale);
    _b1 = float((taken == Side::Above ? edge : -edge) * scale);
    _a1 = float(-2 * cosine * scale);
    _a2 = float((1 - alpha) * scale);
}

void CutUnit::process(const Block& block)
{
    for (int side = 0; side < 2 && block.planes[side]; side++) {
        float* samples = block.planes[side];
        State state = _states[side];
        for (int i = 0; i < block.frames; i++) {
            const float in = samples[i] + antiDenormal;
            const float out = _b0 * in + state.first;
            state.first = _b1 * in - _a1 * out + state.second;
            state.second = _b2 * in - _a2 * out;
            samples[i] = out;
        }
        _states[side] = state;
    }
}

} // namespace audio
