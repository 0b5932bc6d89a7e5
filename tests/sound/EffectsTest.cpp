/*
 * Checks the book's own sound engine through SoundsController, mostly by comparing the samples
 * that came out with the source waves. Calls only set things going; pass() then moves time on by
 * frames, and heard() gives the output, so positions in it are counted as frames passed times the
 * frame size. Callbacks made by note() write their names into ends, which shows who ended and in
 * what order. The controller is shared between tests, so set-up fixes the volumes and tear-down
 * stops all sound.
 */
#include "audio/SoundTest.h"
#include "core/AppLifeController.h"
#include "core/Shared.h"
#include "platform/package/Log.h"
#include "sound/FMODAudioManager.h"
#include "sound/SoundModule.h"
#include "sound/SoundsController.h"
#include "support/CapturedLog.h"

#include <algorithm>
#include <gmock/gmock.h>

namespace {

using namespace sounds;
using namespace zu;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr auto onePath = "sounds/one.wav", otherPath = "sounds/other.wav";

/// The book's own engine behind the front of all sound.
class EffectsTest : public SoundTest {
protected:
    void SetUp() override
    {
        SoundTest::SetUp();
        installSound();
        Shared::setAudioType(3);
        // Full volume, without saving it, lets the output be compared directly with the source
        // waves.
        sounds.setEffectsVolume(1, false);
        sounds.setBackgroundMusicVolume(1, false);
        // This file exists but cannot be decoded, which is a different failure from a path that is
        // missing.
        writeBytes(folder + "/package/sounds/damaged.mp3", "no sound at all");
        // Whatever the set-up logged must not count in tests that look at the log.
        log.clear();
    }
    void TearDown() override
    {
        // The controller outlives the test, while the callbacks point into this fixture, so
        // everything is stopped before it goes.
        sounds.stopAllEffects();
        sounds.stopBackgroundMusic();
        SoundTest::TearDown();
        // Undoes the search folder that one of the tests sets, so that later tests find files as
        // before.
        pelio2d::Files::setSearchPaths({});
    }

    Callback note(const std::string& name)
    {
        return [this, name] { ends.push_back(name); };
    }

    SoundsController& sounds = *SoundsController::shared();
    support::CapturedLog log;
    std::vector<std::string> ends;
};

// Adds other, scaled, onto a copy of one. The wave one must be at least as long as other, since
// only the length of other is checked.
Wave sum(Wave one, const Wave& other, float volume = 1)
{
    for (size_t i = 0; i < other.size(); i++)
        one[i] += other[i] * volume;
    return one;
}

TEST_F(EffectsTest, anEventPlaysWhileItsBankIsLoaded)
{
    writeBytes(folder + "/package/sounds/all.bank", R"({"events": {"event:/bell": {"sounds": ["sounds/one.wav"]}}})");
    sounds.loadBank("sounds/all.bank");
    EXPECT_TRUE(sounds.playBankEffect("event:/bell"));
    pass(20);
    const Wave all = heard();
    EXPECT_TRUE(std::any_of(all.begin(), all.end(), [](float sample) { return sample != 0; }));

    sounds.clearBanks();
    EXPECT_FALSE(sounds.playBankEffect("event:/bell"));
}

// Nothing of the group sounds before syncFlush. The missing file is reported before the damaged
// one, although it was asked for later, and the stopped effect never calls back.
TEST_F(EffectsTest, aGroupStartsOnOneSampleWithoutWhoCannotPlay)
{
    sounds.playEffectSync(onePath, note("one"), 0, false, 1);
    sounds.playEffectSync("sounds/damaged.mp3", note("damaged"), 0, false, 1);
    EXPECT_EQ(sounds.playEffectSync("sounds/missing.mp3", note("missing"), 0, false, 1), -1);
    const int stopped = sounds.playEffectSync(otherPath, note("stopped"), 0, false, 1);
    pass(5);
    EXPECT_THAT(ends, ElementsAre("missing", "damaged"));
    sounds.syncFlush();
    sounds.stopEffect(unsigned(stopped));
    // It joins, although the flush came before.
    sounds.playEffectSync(otherPath, false, 0.5f);
    pass(20);
    EXPECT_THAT(ends, ElementsAre("missing", "damaged", "one"));
    // Both waves begin on the same sample, five frames in, the late one at half volume.
    EXPECT_EQ(difference(part(heard(), 5 * frame, one.size()), sum(one, other, 0.5f)), 0);
}

// Pause, volume, place and pitch are all set before the first pass, and each must still hold when
// the sound starts.
TEST_F(EffectsTest, whatIsWishedBeforeTheStartIsNotLost)
{
    const int id = sounds.playWithCallback(onePath, note("one"), false, 1);
    sounds.pauseEffect(id);
    sounds.setEffectVolume(id, 0.5f);
    sounds.setCurrentTime(id, 100);
    sounds.setPitch(id, 2);
    pass(5);
    EXPECT_FLOAT_EQ(sounds.getEffectVolume(id), 0.5f);
    sounds.resumeEffect(id);
    const int filtered = sounds.playEffect(otherPath, true);
    sounds.setSoundFilter(filtered, {SoundEngine::FilterType::HighPass, 2000, 0});
    sounds.setSoundFilter(filtered, {SoundEngine::FilterType::LowPass, 100, 0});
    pass(20);
    EXPECT_THAT(ends, ElementsAre("one"));
    const Wave all = heard();
    // The paused effect must leave exactly five silent frames.
    EXPECT_EQ(beginning(part(all, 0, 5 * frame)), size_t(5 * frame));
    // A start at 100 ms is sample rate / 10 of the source, and pitch 2 takes every second sample.
    // So output sample 100 comes from rate / 10 + 200, halved by the volume.
    for (size_t at : {0u, 100u})
        EXPECT_NEAR(all[5 * frame + at], one[rate / 10 + 2 * at] / 2, 1e-3);
    EXPECT_LT(strength(part(all, 15 * frame, 10 * frame), 500), 0.001);
}

// The slider multiplies each effect's own volume: 0.5 * 0.5 = 0.25 and 0.25 * 0.5 = 0.125.
TEST_F(EffectsTest, theSliderKeepsWhatEachEffectHasOfItsOwn)
{
    const int quiet = sounds.playWithCallback(onePath, {}, true, 0.5f), changed = sounds.playEffect(otherPath, true);
    pass(2);
    sounds.setEffectVolume(changed, 0.25f);
    sounds.setEffectsVolume(0.5f, false);
    EXPECT_FLOAT_EQ(sounds.getEffectVolume(quiet), 0.25f);
    EXPECT_FLOAT_EQ(sounds.getEffectVolume(changed), 0.125f);
}

TEST_F(EffectsTest, aPageThatEndsWithItsSoundMayStopTheOthers)
{
    int other = 0;
    // A shared_ptr with a deleter runs it even for a null pointer. Here that happens when the
    // callback is destroyed, so stopEffect is called from within stopAllEffects; other is captured
    // by reference because its number is known only afterwards.
    sounds.playWithCallback(
        onePath, [page = std::shared_ptr<void>(nullptr, [&](void*) { sounds.stopEffect(unsigned(other)); })] {}, false,
        1);
    other = sounds.playEffect(otherPath, true);
    sounds.stopAllEffects();
    EXPECT_THAT(log.text(), Not(HasSubstr("INVALID SOUND ID")));
}

TEST_F(EffectsTest, removingFiltersRemovesAllOfThem)
{
    const int id = sounds.playEffect(otherPath, true);
    pass(10);
    sounds.setSoundFilter(id, {SoundEngine::FilterType::HighPass, 5000, 0});
    sounds.setSoundFilter(id, {SoundEngine::FilterType::LowPass, 100, 0});
    sounds.setSoundFilter(id, {SoundEngine::FilterType(4), 1, 0});
    pass(20);
    sounds.removeAllFilters(id);
    pass(20);
    // The filters go at frame 30. The first measurement covers frames 20 to 30, the second starts
    // at 38 and so leaves eight frames for the change to settle.
    const Wave all = heard();
    EXPECT_LT(strength(part(all, 20 * frame, 10 * frame), 500), 0.001);
    EXPECT_NEAR(strength(part(all, 38 * frame, 6 * frame), 500), 0.25, 0.01);
}

TEST_F(EffectsTest, musicEndsOnlyForWhoeverStillWants)
{
    sounds.playBackgroundMusicWithCallback(onePath, note("replaced"), true, 1);
    pass(2);
    sounds.playBackgroundMusicWithCallback(otherPath, note("by itself"), false, 0.5f);
    // The replaced music's callback does not run inside the call that replaces it, but in the next
    // pass.
    EXPECT_THAT(ends, IsEmpty());
    pass(1);
    EXPECT_THAT(ends, ElementsAre("replaced"));
    // Stopping and pausing all effects must leave the music alone.
    sounds.stopAllEffects();
    sounds.pauseAllEffects();
    EXPECT_TRUE(sounds.isBackgroundMusicPlaying());
    pass(20);
    EXPECT_THAT(ends, ElementsAre("replaced", "by itself"));
    EXPECT_FALSE(sounds.isBackgroundMusicPlaying());

    sounds.playBackgroundMusicWithCallback(onePath, note("stopped"), true, 1);
    pass(2);
    sounds.stopBackgroundMusic();
    sounds.playBackgroundMusic("sounds/missing.mp3");
    pass(5);
    // Neither the music that was stopped nor the missing one adds a name.
    EXPECT_EQ(ends.size(), 2u);
    EXPECT_THAT(log.lines(),
                testing::Contains("FMOD ERROR 3: file not found for sound: sounds/missing.mp3, fullpath: "));
    // The second music began after two frames at half volume, so output frame 3 holds its frame 1,
    // halved.
    EXPECT_FLOAT_EQ(heard()[3 * frame], other[frame] / 2);
}

TEST_F(EffectsTest, aReversedSoundIsTheMirrorOfThePlainOne)
{
    const int id = sounds.playReverse(onePath, note("one"));
    EXPECT_GT(id, 0);
    EXPECT_EQ(sounds.playReverse("sounds/missing.mp3", note("missing")), -1);
    EXPECT_NEAR(sounds.getLength(onePath), 200, 0.01);
    pass(20);
    EXPECT_THAT(ends, ElementsAre("missing", "one"));
    // It begins in the last millisecond.
    Wave mirror(one.begin(), one.end() - rate / 1000 + 1);
    // The cut above leaves off the last rate / 1000 - 1 samples, so the mirror starts where the
    // reversed sound does.
    std::reverse(mirror.begin(), mirror.end());
    EXPECT_EQ(difference(part(heard(), 0, mirror.size()), mirror), 0);
}

// The ten frames in the background add nothing to the output: three frames before and three after
// join into six unbroken ones. The effect paused by hand must stay silent after the return.
TEST_F(EffectsTest, theBackgroundStopsEverythingAtItsPlace)
{
    sounds.playBackgroundMusic(onePath);
    const int paused = sounds.playEffect(otherPath, true);
    sounds.pauseEffect(paused);
    pass(3);
    AppLifeController::applicationDidEnterBackground();
    pass(10);
    AppLifeController::applicationWillEnterForeground();
    pass(3);
    EXPECT_EQ(difference(part(heard(), 0, 6 * frame), part(one, 0, 6 * frame)), 0);
}

TEST_F(EffectsTest, soundsAreFoundInTheSearchFolders)
{
    std::filesystem::create_directories(folder + "/package/SD/sounds");
    std::filesystem::rename(folder + "/package/sounds/one.wav", folder + "/package/SD/sounds/owl.wav");
    // The file now lies under SD only, so its old path works through the search folder alone.
    pelio2d::Files::setSearchPaths({"SD"});
    EXPECT_GT(sounds.playEffect("sounds/owl.wav", false), 0);
    pass(5);
    EXPECT_EQ(heard()[0], one[0]);
}

TEST_F(EffectsTest, everyEffectHasANumberOfItsOwn)
{
    const int first = sounds.playEffect(onePath, false);
    // A failed start uses up no number, which is why the next effect gets first + 1.
    EXPECT_EQ(sounds.playEffect("sounds/missing.mp3", false), -1);
    const int second = sounds.playEffect(onePath, note("second"), 128, false);
    EXPECT_EQ(second, first + 1);
    sounds.stopEffect(unsigned(second));
    // Long enough for the first effect to end, so that its number is no longer valid below.
    pass(20);
    EXPECT_THAT(ends, IsEmpty());
    log.clear();

    const auto unknown = SoundEngine::SoundFilter{SoundEngine::FilterType::LowPass, 1250, 0};
    sounds.stopEffect(unsigned(-1));
    sounds.pauseEffect(first);
    sounds.resumeEffect(first);
    EXPECT_EQ(sounds.getEffectVolume(first), 0);
    sounds.setEffectVolume(first, 1);
    sounds.setPitch(first, 1);
    sounds.setCurrentTime(first, 1);
    sounds.setSoundFilter(first, unknown);
    sounds.removeAllFilters(first);
    ASSERT_EQ(log.lines().size(), 9u);
    EXPECT_EQ(log.lines()[0], "INVALID SOUND ID 1: -1");
    for (int i = 1; i < 9; i++)
        EXPECT_EQ(log.lines()[size_t(i)], "INVALID SOUND ID " + std::to_string(i + 1) + ": " + std::to_string(first));
}

} // namespace
