/*
 * Checks muting of the music for several audio types. The saved volume, the unsaved one a page may
 * set, and the mute all meet in SoundsController, and both the answered volume and the recorded
 * output are checked.
 */
#include "audio/SoundTest.h"
#include "core/Shared.h"
#include "sound/MusicMute.h"
#include "sound/SoundModule.h"
#include "sound/SoundsController.h"

namespace {

using namespace sounds;
using namespace zu;

/// By audio type.
class Music : public SoundTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override
    {
        SoundTest::SetUp();
        installSound();
        Shared::setAudioType(GetParam());
    }
    void TearDown() override
    {
        front.stopBackgroundMusic();
        SoundTest::TearDown();
    }

    SoundsController& front = *SoundsController::shared();
};

// While muted, the volume is answered as 0 and nothing sounds. Afterwards the saved 0.5 counts,
// not the unsaved 0.75, and the music begins at its first sample, five frames in.
TEST_P(Music, StaysSilentWhileMutedAndComesBackAtTheVolumeThatWasWished)
{
    setMusicMuted(true);
    front.playBackgroundMusic("sounds/one.wav");
    front.setBackgroundMusicVolume(0.5f, true);
    front.setBackgroundMusicVolume(0.75f, false);
    front.resumeBackgroundMusic();
    pass(5);
    EXPECT_TRUE(isMusicMuted());
    EXPECT_EQ(front.getBackgroundMusicVolume(), 0);

    setMusicMuted(false);
    EXPECT_EQ(front.getBackgroundMusicVolume(), 0.5f);
    pass(5);
    const Wave all = heard();
    EXPECT_EQ(beginning(all), size_t(5 * frame));
    EXPECT_FLOAT_EQ(all[5 * frame + 100], one[100] / 2);
}

TEST_P(Music, ComesBackAudiblyAfterItsVolumeWasZero)
{
    front.playBackgroundMusic("sounds/one.wav");
    // Saving a volume of 0 counts as muting, and the unsaved 0.5 that follows does not lift it.
    front.setBackgroundMusicVolume(0, true);
    front.setBackgroundMusicVolume(0.5f, false);
    pass(5);
    EXPECT_TRUE(isMusicMuted());
    setMusicMuted(false);
    EXPECT_FALSE(isMusicMuted());
    EXPECT_GT(front.getBackgroundMusicVolume(), 0);
    pass(5);
    EXPECT_GE(beginning(heard()), size_t(5 * frame)) << "a page's own volume must not be heard";
}

INSTANTIATE_TEST_SUITE_P(OfEngine, Music, testing::Values(0, 1, 3));

} // namespace
