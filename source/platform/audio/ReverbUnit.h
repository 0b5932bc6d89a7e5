#pragma once

#include "platform/audio/FilterUnit.h"

#include <vector>

namespace audio {

/// The sound of a room: many echoes that lie so close together that they blend.
///
/// Four echo lines of lengths without a common measure give the long fading; two short ones, which change no
/// frequency's strength, scatter it.
class ReverbUnit : public FilterUnit {
public:
    /// Seconds: until it has faded by 60 dB, and from the sound to the room's first answer.
    ReverbUnit(float decay, float earlyDelay, int planes);

    void process(const Block& block) override;
    int memory() const override { return _memory; }

private:
    struct Line {
        std::vector<float> samples;
        int at = 0;
        float feedback = 0;
        /// Walls swallow high tones first.
        float dull = 0;

        float& next();
    };
    struct Room {
        Line early, echoes[4], scatter[2];
    };

    Room _rooms[2];
    int _memory;
};

} // namespace audio
