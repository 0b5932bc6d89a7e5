/*
 * Puts the shared mixer under load in two ways: one test steps it by hand and counts the
 * allocations made inside the steps, the other lets the device clock drive it while channels,
 * filters and positions change from the test's thread. Both start the mixer with a recording file
 * and stop it at the end. The second counts the channels that it starts and their end callbacks,
 * and the two numbers have to meet.
 */
#include "audio/Allocations.h"
#include "audio/Sounds.h"
#include "platform/audio/Channel.h"
#include "platform/audio/Filter.h"
#include "platform/audio/Sound.h"

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

namespace {

using namespace audio;
using namespace sounds;

Mixer& mixer = Mixer::shared();
const int filterKinds[] = {3, 5, 6, 13, 19};

// Keeps calling update while it waits, for at most 20 seconds. The condition is asked once more at
// the end, so running out of time fails the test but does not leave it.
void waitUntil(const std::function<bool()>& condition)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!condition() && std::chrono::steady_clock::now() < end) {
        mixer.update();
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
    }
    EXPECT_TRUE(condition());
}

} // namespace

TEST(Mixing, takesNoMemory)
{
    mixer.start({MixerSettings::Clock::Frames, BOOK_TEST_OUTPUT "/memory heard.wav"});
    // The 16-bit file states its own rate, and each channel adds a filter and a pitch of 1.3, so
    // the steps do more than copy samples.
    const auto path = write(BOOK_TEST_OUTPUT "/memory.wav", tone(2, 440), SF_FORMAT_WAV | SF_FORMAT_PCM_16, 22050);
    for (int kind : filterKinds) {
        auto channel = mixer.play(mixer.open(path));
        channel->addFilter(Filter::create(kind));
        channel->setPitch(1.3f);
    }
    int allocations = 0;
    for (int frame = 0; frame < 120; frame++) {
        mixer.update();
        // Only the step is counted. What update allocates is left out.
        allocations += allocationsOf([] { mixer.step(1 / 60.); });
    }
    mixer.stop();
    EXPECT_EQ(allocations, 0);
}

/// Worth the most under the thread sanitizer.
TEST(Mixing, goesOnWhileEverythingAboutItChanges)
{
    const auto brief = write(BOOK_TEST_OUTPUT "/brief.wav", noise(0.05));
    const auto lasting = write(BOOK_TEST_OUTPUT "/lasting.ogg", noise(8), SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    mixer.start({MixerSettings::Clock::Device, BOOK_TEST_OUTPUT "/threads heard.wav"});
    OpenOptions music;
    music.loop = true;
    int played = 0, ended = 0;
    const auto play = [&](const std::string& path, OpenOptions options) {
        options.background = true;
        auto channel = mixer.play(mixer.open(path, options));
        // Counts an end whether the channel ran out or was stopped.
        channel->onEnd([&](Channel&) { ended++; });
        played++;
        return channel;
    };
    auto background = play(lasting, music);
    for (int round = 0; round < 60; round++) {
        // A brief sound lasts 50 milliseconds and a round sleeps for 4, so several channels
        // overlap.
        auto channel = play(brief, {});
        auto filter = Filter::create(filterKinds[round % 5]);
        channel->addFilter(filter);
        background->setVolume(float(round % 3) / 2);
        background->setPitch(1 + float(round % 4) / 4);
        if (round % 10 == 0)
            background->setPosition(round * 100);
        // From time to time the brief and the lasting channel hold the same filter, which is
        // changed further down after both have received it.
        if (round % 7 == 0)
            background->addFilter(filter);
        if (round % 15 == 14) {
            mixer.suspend();
            mixer.resume();
        }
        mixer.update();
        std::this_thread::sleep_for(std::chrono::milliseconds(4));
        filter->set(0, 700);
        if (round % 3 == 0)
            channel->stop();
    }
    background->setPaused(false);
    const double position = background->position();
    // The looping background is the one channel that has not ended. Its position only has to
    // differ, not grow, since a loop returns to its start.
    waitUntil([&] { return ended == played - 1 && background->position() != position; });
    background->stop();
    waitUntil([&] { return ended == played; });
    mixer.stop();
    EXPECT_LT(beginning(read(BOOK_TEST_OUTPUT "/threads heard.wav")), size_t(rate));
}
