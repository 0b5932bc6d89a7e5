#include "platform/audio/PitchUnit.h"

#include "platform/audio/Mixer.h"

#include <SoundTouch.h>
#include <algorithm>

namespace audio {

PitchUnit::PitchUnit(float factor, int planes)
    : _planes(planes), _shifter(std::make_unique<soundtouch::SoundTouch>()), _frames(size_t(Block::mostFrames) * planes)
{
    _shifter->setSampleRate(Mixer::rate);
    _shifter->setChannels(planes);
    _shifter->setPitch(factor);
    // Short pieces suit voices, and are heard sooner.
    _shifter->setSetting(SETTING_SEQUENCE_MS, 40);
    _shifter->setSetting(SETTING_SEEKWINDOW_MS, 15);
    _shifter->setSetting(SETTING_OVERLAP_MS, 8);
    // A third of the work, and no ear tells the difference in a voice.
    _shifter->setSetting(SETTING_USE_QUICKSEEK, 1);
    _shifter->setSetting(SETTING_AA_FILTER_LENGTH, 16);

    // Its buffers grow with what they are given, so they get more now than they will ever get at once.
    constexpr int plenty = 8192;
    _shifter->putSamples(std::vector<float>(size_t(plenty) * planes).data(), plenty);
    _shifter->clear();

    // It answers in large pieces. With one of them in hand, every block finds enough.
    const int piece = _shifter->getSetting(SETTING_NOMINAL_OUTPUT_SEQUENCE);
    const int lead = _shifter->getSetting(SETTING_INITIAL_LATENCY) + piece;
    for (int given = 0; given < lead; given += Block::mostFrames)
        _shifter->putSamples(_frames.data(), Block::mostFrames);
    _shifter->receiveSamples(uint(std::max(0, int(_shifter->numSamples()) - piece)));
}

PitchUnit::~PitchUnit() = default;

int PitchUnit::memory() const
{
    return Mixer::rate / 5;
}

void PitchUnit::process(const Block& block)
{
    for (int i = 0; i < block.frames; i++)
        for (int side = 0; side < _planes; side++)
            _frames[size_t(i) * _planes + side] = block.planes[side][i];
    _shifter->putSamples(_frames.data(), block.frames);
    const int ready = int(_shifter->receiveSamples(_frames.data(), block.frames));
    std::fill(_frames.begin() + ready * _planes, _frames.end(), 0.f);
    for (int i = 0; i < block.frames; i++)
        for (int side = 0; side < _planes; side++)
            block.planes[side][i] = _frames[size_t(i) * _planes + side];
}

} // namespace audio
