#pragma once

#include "platform/audio/FilterUnit.h"

#include <vector>

namespace audio {

/// Repeats the sound after a delay, weaker each time.
class EchoUnit : public FilterUnit {
public:
    /// Seconds; how much of each echo comes back in the next, from 0 to 1.
    EchoUnit(float delay, float feedback, int planes);

    void process(const Block& block) override;
    int memory() const override { return _delay; }

private:
    const int _delay;
    const float _feedback;
    std::vector<float> _lines[2];
    int _at = 0;
};

} // namespace audio
