/*
 * Plays short files through banks, SimpleAudio and AudioById, and then compares the recording that
 * the mixer leaves behind with the source samples. The tests step the mixer themselves, so a start
 * at a known frame has a known place in the recording. heard() stops the mixer before it reads,
 * which is why it comes after the last step of a test.
 */
#include "audio/SoundTest.h"
#include "platform/audio/AudioById.h"
#include "platform/audio/Bank.h"
#include "platform/audio/SimpleAudio.h"

#include <gmock/gmock.h>

namespace {

using namespace audio;
using namespace sounds;

using ServicesTest = SoundTest;

TEST_F(ServicesTest, aBankChoosesItsSounds)
{
    const std::string bank = writeBytes(folder + "/package/sounds/all.bank", R"({"events": {
        "turn": {"sounds": ["sounds/one.wav", "sounds/other.wav"], "pick": "next", "volume": 0.5},
        "both": {"sounds": ["sounds/one.wav", "sounds/other.wav"], "pick": "all", "pitch": [2, 2]},
        "endless": {"sounds": ["sounds/one.wav"], "loop": true}}})");
    ASSERT_TRUE(mixer.loadBank("file:///android_asset/sounds/all.bank"));
    EXPECT_EQ(mixer.event("unknown"), nullptr);
    // Every start gets 20 frames, and a sound of 0.2 seconds takes 12 of them at its own pitch, so
    // what does not loop is over before the next start. Start number times 20 frames is then the
    // place in the recording.
    const auto start = [&](const char* event) {
        mixer.event(event)->start();
        for (int i = 0; i < 20; i++) {
            mixer.update();
            mixer.step(1 / 60.);
        }
    };
    start("turn");
    start("turn");
    start("both");
    start("endless");
    mixer.unloadBanks();
    EXPECT_EQ(mixer.event("turn"), nullptr);
    pass(1);
    mixer.update();
    // One third of a second is 20 more frames, 81 to 101, which covers the 15 frames examined from
    // frame 82.
    mixer.step(1 / 3.);

    const Wave all = heard();
    const auto sample = [&](int turn, size_t at) { return all[size_t(turn) * 20 * frame + at]; };
    for (size_t at : {10u, 3000u}) {
        // "next" goes through the list: the first start plays one, the second plays other, both
        // halved by the volume.
        EXPECT_FLOAT_EQ(sample(0, at), one[at] / 2);
        EXPECT_FLOAT_EQ(sample(1, at), other[at] / 2);
        // Pitch 2 takes every second sample of both files, so place 3000 holds one[6000] +
        // other[6000].
        EXPECT_FLOAT_EQ(sample(2, at), one[2 * at] + other[2 * at]);
        EXPECT_FLOAT_EQ(sample(3, at + one.size()), one[at]);
    }
    EXPECT_EQ(beginning(part(all, 82 * frame, 15 * frame)), size_t(15 * frame)) << "what loops outlives its bank";

    for (const char* damaged : {"", "{", "[]", "{\"events\": 3}", "{\"events\": {\"a\": {}}}",
                                "{\"events\": {\"a\": {\"sounds\": [\"x\"], \"pick\": \"best\"}}}"}) {
        writeBytes(bank, damaged);
        EXPECT_FALSE(mixer.loadBank("assets/sounds/all.bank")) << damaged;
    }
    EXPECT_FALSE(mixer.loadBank("assets/sounds/missing.bank"));
}

TEST_F(ServicesTest, simpleSoundsShareOneVolume)
{
    SimpleAudio simple;
    EXPECT_EQ(simple.play("sounds/missing.wav", false, 1, 0, 1), -1);
    const int first = simple.play("sounds/one.wav", true, 1, 0, 1);
    // Set after play, the volume still halves the effect that is already running. The music
    // started later is compared at full strength.
    simple.setEffectsVolume(0.5f);
    pass(3);
    simple.unload("sounds/one.wav");
    simple.stop(first);
    pass(27);
    simple.playMusic("sounds/other.wav", false);
    EXPECT_TRUE(simple.isMusicPlaying());
    pass(30);
    EXPECT_FALSE(simple.isMusicPlaying());

    const Wave all = heard();
    EXPECT_FLOAT_EQ(all[1000], one[1000] / 2);
    EXPECT_EQ(beginning(part(all, 4 * frame, 20 * frame)), size_t(20 * frame));
    EXPECT_EQ(difference(part(all, 30 * frame, other.size()), other), 0);
}

TEST_F(ServicesTest, soundsByNumberHaveAnEndOfTheirOwn)
{
    AudioById sounds;
    EXPECT_EQ(sounds.play("sounds/missing.wav", false, 1), -1);
    const int ends = sounds.play("sounds/one.wav", false, 1), stopped = sounds.play("sounds/other.wav", false, 0.5f);
    std::vector<std::pair<int, std::string>> finished;
    for (int id : {ends, stopped})
        sounds.onFinish(id, [&](int id, const std::string& path) { finished.emplace_back(id, path); });
    // The seek comes before the first step, so the recording begins with one[rate / 10]. The 0.1
    // seconds that remain are 6 frames, fewer than the 22 that follow.
    sounds.seek(ends, 0.1f);
    EXPECT_EQ(sounds.volume(stopped), 0.5f);
    pass(2);
    EXPECT_TRUE(sounds.isPlaying(ends));
    sounds.pauseAll();
    EXPECT_FALSE(sounds.isPlaying(ends));
    sounds.resumeAll();
    sounds.stop(stopped);
    pass(20);
    // Only the sound that ran out reports its end, not the stopped one, and its path arrives with
    // "assets/" in front.
    EXPECT_THAT(finished, testing::ElementsAre(std::make_pair(ends, std::string("assets/sounds/one.wav"))));
    EXPECT_FALSE(sounds.isPlaying(ends));
    EXPECT_FLOAT_EQ(heard()[0], one[rate / 10] + other[0] / 2);
}

} // namespace
