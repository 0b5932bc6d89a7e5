#pragma once

#include "platform/audio/FilterUnit.h"

#include <memory>
#include <vector>

namespace soundtouch {
class SoundTouch;
}

namespace audio {

/// Makes a voice higher or lower without making it faster or slower.
class PitchUnit : public FilterUnit {
public:
    PitchUnit(float factor, int planes);
    ~PitchUnit() override;

    void process(const Block& block) override;
    int memory() const override;

private:
    const int _planes;
    std::unique_ptr<soundtouch::SoundTouch> _shifter;
    std::vector<float> _frames;
};

} // namespace audio
