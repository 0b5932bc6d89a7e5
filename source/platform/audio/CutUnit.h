#pragma once

#include "platform/audio/FilterUnit.h"

namespace audio {

/// Takes away what lies above or below a frequency, 12 dB an octave.
class CutUnit : public FilterUnit {
public:
    enum class Side { Above, Below };
    CutUnit(Side taken, float frequency);

    void process(const Block& block) override;

private:
    struct State {
        float first = 0, second = 0;
    };

    float _a1, _a2, _b0, _b1, _b2;
    State _states[2];
};

} // namespace audio
