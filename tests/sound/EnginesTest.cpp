/*
 * Compares the engines that can stand behind SoundsController, chosen by audio type or handed over
 * directly. The same calls go through the one shared controller, and the tests record where the
 * engines differ: in volumes, callbacks, looping and what they support. Where sound matters, the
 * recorded output is compared with the source waves. Volumes and the sound switch are kept in
 * UserDefaults, so some results depend on what was saved before a sound started.
 */
#include "audio/SoundTest.h"
#include "core/Shared.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "sound/SoundModule.h"
#include "sound/SoundsController.h"
#include "sound/WinEngine.h"
#include "support/CapturedLog.h"

#include <gmock/gmock.h>

namespace {

using namespace sounds;
using namespace zu;
using pelio2d::UserDefaults;
using testing::ElementsAre;

constexpr auto onePath = "sounds/one.wav", otherPath = "sounds/other.wav";

class EnginesTest : public SoundTest {
protected:
    void SetUp() override
    {
        SoundTest::SetUp();
        installSound();
    }

    SoundsController& sounds = *SoundsController::shared();
};

TEST_F(EnginesTest, theSimpleOneHasOneVolumeAndTellsTheEndByTheClock)
{
    Shared::setAudioType(0);
    int ends = 0;
    // This callback would add 100, so the later value of 1 shows that it was dropped when the
    // second effect started.
    sounds.playWithCallback(
        onePath, [&] { ends += 100; }, false, 0.25f);
    sounds.playWithCallback(
        otherPath, [&] { ends++; }, false, 1);
    pass(10);
    EXPECT_EQ(ends, 0);
    pass(10);
    EXPECT_EQ(ends, 1) << "only the newest callback is kept";

    const int id = sounds.playWithCallback(
        onePath, [&] { ends++; }, true, 1);
    pass(20);
    EXPECT_EQ(ends, 1) << "a loop has no end";
    // The number is not that of the effect, yet the effect's volume changes, since this engine
    // keeps one volume for all.
    sounds.setEffectVolume(id + 7, 0.5f);
    EXPECT_EQ(sounds.getEffectVolume(id), 0.5f);
    sounds.stopAllEffects();
    UserDefaults::setBool("soundEnabled", false);
    // With sound switched off the music does not play but is remembered, so the resume below can
    // start it.
    sounds.playBackgroundMusic(otherPath);
    EXPECT_FALSE(sounds.isBackgroundMusicPlaying());
    UserDefaults::setBool("soundEnabled", true);
    sounds.resumeBackgroundMusic();
    EXPECT_TRUE(sounds.isBackgroundMusicPlaying());
    sounds.stopBackgroundMusic();
    sounds.setEffectVolume(id, 1);
    // Sample 0 holds the first two effects at full strength, although one was started with 0.25.
    EXPECT_EQ(heard()[0], one[0] + other[0]) << "the volume of one effect counts for nothing";
}

// Nine calls give seven lines: loadBank and playBankEffect write nothing. ElementsAre compares the
// texts letter by letter and in order. The answers differ too, -1 from playEffect but 0 from
// playReverse.
TEST_F(EnginesTest, whatAnEngineCannotDoStandsInTheLog)
{
    Shared::setAudioType(0);
    const support::CapturedLog log;
    EXPECT_EQ(sounds.playEffect(std::string(onePath), false, 1, 0, 1), -1);
    sounds.setPitch(1, 1);
    sounds.setCurrentTime(1, 1);
    sounds.setSoundFilter(1, {});
    sounds.removeAllFilters(1);
    EXPECT_EQ(sounds.getLength(onePath), 0);
    EXPECT_EQ(sounds.playReverse(onePath, {}), 0);
    sounds.loadBank("sounds/all.bank");
    EXPECT_EQ(sounds.playBankEffect("bell"), nullptr);
    EXPECT_THAT(
        log.lines(),
        ElementsAre("Function playEffect(const std::string &filePath, bool loop, float pitch, float pan, float "
                    "volume) not supporeted. Change audio engine",
                    "Function setPitch(int effectId, float pitch) not supporeted. Change audio engine",
                    "Function setCurrentTime(int effectId, float time) not supporeted. Change audio engine",
                    "Function setSoundFilter(int effectId, SoundFilter filter) not supporeted. Change audio engine",
                    "Function removeAllFilters(int effectId) not supporeted. Change audio engine",
                    "Function getLength not supporeted. Change audio engine",
                    "Function playReverse not supporeted. Change audio engine"));
}

TEST_F(EnginesTest, theStandardOneTakesTheStoredVolumeWhenASoundStarts)
{
    Shared::setAudioType(1);
    EXPECT_EQ(sounds.getMusicId(), -1);
    sounds.setEffectsVolume(0.5f, true);
    int ends = 0;
    const int id = sounds.playWithCallback(
        onePath, [&] { ends++; }, false, 0.5f);
    // The saved 0.5 times the effect's own 0.5.
    EXPECT_FLOAT_EQ(sounds.getEffectVolume(id), 0.25f);
    pass(15);
    EXPECT_EQ(ends, 1);

    sounds.setBackgroundMusicVolume(0.25f, true);
    sounds.playBackgroundMusic(otherPath, false);
    pass(20);
    EXPECT_TRUE(sounds.isBackgroundMusicPlaying()) << "music always loops";
    // The music starts at full strength although 0.25 is saved, as the last check hears; after
    // this call the engine answers 0.25.
    sounds.resumeBackgroundMusic();
    EXPECT_EQ(sounds.getEffectVolume(sounds.getMusicId()), 0.25f);
    sounds.stopBackgroundMusic();
    EXPECT_EQ(sounds.getMusicId(), -1);
    const Wave all = heard();
    EXPECT_FLOAT_EQ(all[100], one[100] / 4);
    EXPECT_FLOAT_EQ(all[15 * frame + 100], other[100]);
}

TEST_F(EnginesTest, theSilentOneIsSilent)
{
    SoundEngine::WinEngine silence;
    // The controller gets the address of a local object, so another engine must be chosen before
    // the test returns.
    sounds.setAudioEngine(&silence);
    EXPECT_EQ(sounds.playEffect(onePath, false), -1);
    EXPECT_EQ(sounds.getEffectVolume(1), 0);
    sounds.playBackgroundMusic(onePath);
    EXPECT_FALSE(sounds.isBackgroundMusicPlaying());
    pass(5);
    Shared::setAudioType(2);
    // With no sound at all, the first audible sample is put at the very end, after all five
    // frames.
    EXPECT_EQ(beginning(heard()), size_t(5 * frame));
}

TEST_F(EnginesTest, volumesAreAnsweredAsTheyWereSaved)
{
    Shared::setAudioType(3);
    EXPECT_EQ(sounds.getEffectsVolume(), 1);
    sounds.setEffectsVolume(0.5f, true);
    // This volume is not saved, so the answer below stays 0.5, also after the settings are read
    // again.
    sounds.setEffectsVolume(0.25f, false);
    sounds.setBackgroundMusicVolume(0.75f, true);
    UserDefaults::reload();
    EXPECT_EQ(sounds.getEffectsVolume(), 0.5f);
    EXPECT_EQ(sounds.getBackgroundMusicVolume(), 0.75f);
}

} // namespace
