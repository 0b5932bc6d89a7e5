/*
 * Adds a room's answer to each plane of a block, in place. A sample waits in the early line and
 * then enters four echo lines side by side; their sum passes the two scatter lines one after the
 * other. The lines keep their contents between calls, so the blocks of a sound must come in order.
 */
#include "platform/audio/ReverbUnit.h"

#include "platform/audio/Mixer.h"

#include <algorithm>
#include <cmath>

namespace audio {

namespace {

constexpr float echoSeconds[4] = {0.0297f, 0.0371f, 0.0411f, 0.0437f};
constexpr float scatterSeconds[2] = {0.005f, 0.0017f};
constexpr float scatterFeedback = 0.7f, brightness = 0.7f, loudness = 0.25f;
/// Both sides of a stereo sound get a room of their own.
constexpr float widthSeconds = 0.0005f;

std::vector<float> silence(float seconds)
{
    return std::vector<float>(std::max(1, int(seconds * Mixer::rate)));
}

} // namespace

float& ReverbUnit::Line::next()
{
    // The oldest sample, one whole length back. The caller reads it and then overwrites it in the
    // same place with the newest.
    float& sample = samples[at];
    at = at + 1 == int(samples.size()) ? 0 : at + 1;
    return sample;
}

ReverbUnit::ReverbUnit(float decay, float earlyDelay, int planes)
    : _memory(int((earlyDelay + echoSeconds[3] + 2 * scatterSeconds[0]) * Mixer::rate))
{
    for (int side = 0; side < planes; side++) {
        Room& room = _rooms[side];
        room.early.samples = silence(earlyDelay);
        for (int i = 0; i < 4; i++) {
            const float seconds = echoSeconds[i] + side * widthSeconds;
            room.echoes[i].samples = silence(seconds);
            // One round takes `seconds`, so after `decay` seconds the factors have multiplied to a
            // thousandth, which is 60 dB. With 0.0297 s and a decay of 1 s the factor is about
            // 0.81.
            room.echoes[i].feedback = std::pow(10.f, -3 * seconds / decay);
        }
        for (int i = 0; i < 2; i++)
            room.scatter[i].samples = silence(scatterSeconds[i] + side * widthSeconds);
    }
}

void ReverbUnit::process(const Block& block)
{
    for (int side = 0; side < 2 && block.planes[side]; side++) {
        Room& room = _rooms[side];
        for (int i = 0; i < block.frames; i++) {
            float& sample = block.planes[side][i];
            float& early = room.early.next();
            // Copied before the line takes the new sample, because `early` refers to that same
            // place.
            const float in = early + antiDenormal;
            early = sample;

            float answer = 0;
            for (Line& echo : room.echoes) {
                float& line = echo.next();
                answer += line;
                echo.dull += brightness * (line - echo.dull);
                line = in + echo.dull * echo.feedback;
            }
            for (Line& scatter : room.scatter) {
                float& line = scatter.next();
                const float before = line;
                line = answer + before * scatterFeedback;
                answer = before - line * scatterFeedback;
            }
            sample += answer * loudness;
        }
    }
}

} // namespace audio
