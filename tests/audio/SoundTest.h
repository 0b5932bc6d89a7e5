#pragma once

#include "audio/Sounds.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"
#include "platform/package/Package.h"
#include "platform/package/UserDefaults.h"
#include "support/TempPackage.h"

#include <filesystem>
#include <gtest/gtest.h>

namespace sounds {

constexpr int frame = rate / 60;

/// A package with two sounds, and frames that run without a picture while the mixer keeps step with them.
class SoundTest : public testing::Test {
protected:
    void SetUp() override
    {
        std::filesystem::create_directories(folder + "/package/sounds");
        write(folder + "/package/sounds/one.wav", one);
        write(folder + "/package/sounds/other.wav", other);
        mixer.start({audio::MixerSettings::Clock::Frames, folder + "/heard.wav"});
        pelio2d::Director::shared().setFixedStep(1 / 60.);
    }
    void TearDown() override { mixer.stop(); }

    void pass(int frames)
    {
        while (frames--) {
            pelio2d::Director::shared().runFrame();
            mixer.step(1 / 60.);
        }
    }
    Wave heard()
    {
        mixer.stop();
        return read(folder + "/heard.wav");
    }

    /// Tests run side by side.
    const support::TempPackage files{BOOK_TEST_OUTPUT};
    const std::string folder = files.folder;
    const Wave one = noise(0.2), other = tone(0.2, 500, 0.25);
    audio::Mixer& mixer = audio::Mixer::shared();
};

} // namespace sounds
