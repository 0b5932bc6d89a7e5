/*
 * Plays sounds through the shared mixer and compares what it wrote to a file with the expected
 * samples. The mixer runs by the clock of the frames, so a test decides with pass how much time
 * goes by, and every sound lands at a sample that can be calculated. Most tests play their cases
 * one after the other in slots of fixed length, then call heard once and cut the recording into
 * the same slots. Since heard stops the mixer, it has to come after all the playing.
 */
#include "audio/Sounds.h"
#include "platform/audio/Channel.h"
#include "platform/audio/Filter.h"
#include "platform/audio/Sound.h"

#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <numeric>

namespace {

using namespace audio;
using namespace sounds;
using testing::ElementsAre;

// The samples in one picture frame, a sixtieth of a second. The frames of a file counted below are
// single samples and far shorter.
constexpr int frame = rate / 60;
/// So many frames of a file are fetched before they are heard.
constexpr int ahead = 2;

/// Mixes by the clock of the frames, and hears what came of it.
class MixerTest : public testing::Test {
protected:
    // The mixer is shared by all tests of the process, so each one starts it anew with a recording
    // of its own.
    void SetUp() override { mixer.start({MixerSettings::Clock::Frames, file("heard.wav")}); }
    void TearDown() override { mixer.stop(); }

    /// Tests run side by side.
    static std::string file(const std::string& name)
    {
        return BOOK_TEST_OUTPUT "/" + std::string(testing::UnitTest::GetInstance()->current_test_info()->name()) + " " +
               name;
    }
    void pass(int frames)
    {
        // The update comes first, so whatever ended during a step is reported at the beginning of
        // the next round.
        while (frames--) {
            mixer.update();
            mixer.step(1 / 60.);
        }
    }
    Wave heard(int side = 0)
    {
        // The recording is complete only once the mixer has stopped. Stopping again is harmless,
        // so both sides can be read in turn.
        mixer.stop();
        return read(file("heard.wav"), side);
    }
    std::shared_ptr<Channel> play(const std::string& path, OpenOptions options = {})
    {
        return mixer.play(mixer.open(path, options));
    }

    Mixer& mixer = Mixer::shared();
};

TEST_F(MixerTest, whatIsPlayedInOneFrameBeginsOnOneSample)
{
    const Wave one = noise(0.1), other = tone(0.1, 300, 0.25);
    OpenOptions background;
    background.background = true;
    // Two silent frames first, so that the common beginning is at 2 * frame and not at the very
    // start of the recording.
    pass(2);
    play(write(file("one.wav"), one));
    // Opening in the background must not delay the sound against the one opened directly.
    play(write(file("other.wav"), other), background)->setVolume(0.5f);
    pass(10);

    Wave sum = one;
    for (size_t i = 0; i < sum.size(); i++)
        sum[i] += other[i] / 2;
    EXPECT_EQ(difference(part(heard(), 2 * frame, sum.size()), sum), 0);
}

TEST_F(MixerTest, whatIsSetBeforeTheStartCountsFromTheFirstSampleOn)
{
    // Noise hardly resembles itself when shifted, so being off by a single sample would show.
    const Wave plain = noise(0.2);
    Wave mirror = plain, twice, late = part(plain, rate / 10, rate / 10), quiet = plain;
    std::reverse(mirror.begin(), mirror.end());
    for (size_t i = 0; i < plain.size(); i += 2)
        twice.push_back(plain[i]);
    for (float& sample : quiet)
        sample *= 0.25f;

    const struct {
        const char* what;
        std::function<void(Channel&)> set;
        Wave left, right;
    } cases[] = {
        {"plain", [](Channel&) {}, plain, plain},
        {"volume", [](Channel& channel) { channel.setVolume(0.25f); }, quiet, quiet},
        {"pan", [](Channel& channel) { channel.setPan(0.75f); }, quiet, plain},
        {"pitch", [](Channel& channel) { channel.setPitch(2); }, twice, twice},
        {"position", [](Channel& channel) { channel.setPosition(100); }, late, late},
        {"backwards",
         [](Channel& channel) {
             channel.setFrequency(-channel.frequency());
             // A position far behind the end is cut to the end, where playing backwards has to
             // begin.
             channel.setPosition(1e9);
         },
         mirror, mirror},
    };
    const std::string path = write(file("sound.wav"), plain);
    for (const auto& each : cases) {
        // The change is made before any time passes, so not even the first sample may be heard
        // without it.
        each.set(*play(path));
        pass(30);
    }
    const Wave right = heard(1), left = heard(0);
    size_t at = 0;
    for (const auto& each : cases) {
        EXPECT_EQ(difference(part(left, at, each.left.size()), each.left), 0) << each.what;
        EXPECT_EQ(difference(part(right, at, each.right.size()), each.right), 0) << each.what;
        // The beginning of a silent part is its full length, so this demands a frame of silence
        // after the last sample.
        EXPECT_EQ(beginning(part(left, at + each.left.size(), frame)), size_t(frame)) << each.what << " goes on";
        // Each case got 30 frames, half a second, which is more than the 0.2 seconds of the
        // longest sound.
        at += 30 * frame;
    }
}

TEST_F(MixerTest, aLongSoundIsStreamedAndKeepsEverySample)
{
    const struct {
        const char* name;
        int format;
    } formats[] = {{"long.wav", SF_FORMAT_WAV | SF_FORMAT_FLOAT},
                   {"long.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS},
                   {"long.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III}};
    constexpr double seconds = 6;
    // The pitch rises all the time, so a piece from the wrong place in the sound cannot pass for
    // the right one.
    const Wave source =
        make(seconds, [](double second) { return 0.5 * std::sin(2 * M_PI * (200 + 100 * second) * second); });
    std::vector<Wave> files;
    for (const auto& format : formats) {
        const std::string path = write(file(format.name), source, format.format);
        // Vorbis and MP3 change the samples, so the comparison is with the decoded file and not
        // with the source.
        files.push_back(read(path));
        OpenOptions loop;
        loop.loop = true;
        auto channel = play(path, loop);
        // One second more than the sound lasts, so the loop comes round to its beginning and can
        // be heard there.
        pass(int(seconds + 1) * 60);
        channel->setPosition(4000);
        pass(60);
        channel->setFrequency(-channel->frequency());
        channel->setPosition(2000);
        pass(60);
        channel->stop();
        // The silent second fills the slot: 7 + 1 + 1 + 1 make the 10 seconds by which the formats
        // are spaced below.
        pass(60);
    }
    const Wave all = heard();
    for (size_t i = 0; i < files.size(); i++) {
        const Wave& whole = files[i];
        const size_t begin = i * 10 * rate;
        EXPECT_LT(difference(part(all, begin, whole.size()), whole), 1e-4) << formats[i].name;
        EXPECT_LT(difference(part(all, begin + whole.size(), rate / 2), part(whole, 0, rate / 2)), 1e-4)
            << formats[i].name << " does not loop without a gap";
        // Two frames of the old place are still on their way.
        const size_t jump = begin + 7 * rate, turn = jump + rate;
        EXPECT_LT(difference(part(all, jump + ahead, rate / 2), part(whole, 4 * rate, rate / 2)), 1e-4)
            << formats[i].name;
        // Reversed, this piece begins at sample 2 * rate, the position of 2000 milliseconds, and
        // runs down half a second from there.
        Wave mirror = part(whole, 3 * rate / 2 + 1, rate / 2);
        std::reverse(mirror.begin(), mirror.end());
        EXPECT_LT(difference(part(all, turn + ahead, rate / 2), mirror), 1e-4) << formats[i].name << " backwards";
    }
}

TEST_F(MixerTest, filtersChangeWhatTheyAreMeantTo)
{
    constexpr double low = 300, high = 9000;
    Wave both = tone(1, low), second = tone(1, high);
    for (size_t i = 0; i < both.size(); i++)
        both[i] += second[i];
    const std::string path = write(file("both.wav"), both);

    const struct {
        // With the values below, kind 3 keeps what is under its frequency, kind 5 what is above,
        // and kind 13 multiplies the pitch, so 300 Hz moves to 450 Hz and leaves its old place.
        int kind;
        float first, second;
        double frequency, least, most;
    } cases[] = {
        {3, 1250, 0, low, 0.49, 0.51},  {3, 1250, 0, high, 0, 0.01},       {5, 2000, 0, low, 0, 0.02},
        {5, 2000, 0, high, 0.49, 0.51}, {13, 1.5, 0, 1.5 * low, 0.4, 0.6}, {13, 1.5, 0, low, 0, 0.05},
    };
    for (const auto& each : cases) {
        auto channel = play(path);
        auto filter = Filter::create(each.kind);
        filter->set(0, each.first);
        filter->set(1, each.second);
        channel->addFilter(filter);
        pass(90);
    }
    const Wave all = heard();
    for (size_t i = 0; i < std::size(cases); i++) {
        // Each slot lasts 1.5 seconds. Measuring from 0.25 to 0.75 seconds stays clear of the
        // filter's settling and of the sound's end.
        const double strong = strength(part(all, size_t(i) * 90 * frame + rate / 4, rate / 2), cases[i].frequency);
        EXPECT_GE(strong, cases[i].least) << "filter " << cases[i].kind << " at " << cases[i].frequency;
        EXPECT_LE(strong, cases[i].most) << "filter " << cases[i].kind << " at " << cases[i].frequency;
    }
    EXPECT_EQ(Filter::create(0), nullptr);
}

TEST_F(MixerTest, anEchoIsHeardAfterTheEndOfItsSound)
{
    // The click is shorter than the 200 milliseconds between the echoes, so they do not overlap.
    const Wave click = noise(0.05);
    auto channel = play(write(file("click.wav"), click));
    auto echo = Filter::create(6);
    echo->set(0, 200);
    echo->set(1, 50);
    channel->addFilter(echo);
    int ends = 0;
    channel->onEnd([&](Channel&) { ends++; });
    // 10 frames are about 0.17 seconds: the click is over, but its first echo has not come yet.
    pass(10);
    EXPECT_EQ(ends, 1) << "whoever waits for the sound does not wait for its echo";
    pass(60);

    auto reverb = Filter::create(19);
    reverb->set(0, 1000);
    play(file("click.wav"))->addFilter(reverb);
    pass(60);

    const Wave all = heard();
    for (int i = 0; i < 3; i++) {
        Wave repeated = click;
        // The first echo is as loud as the click, and only the second is down to 50 percent.
        for (float& sample : repeated)
            sample *= i == 2 ? 0.5f : 1;
        EXPECT_LT(difference(part(all, size_t(i) * rate / 5, click.size()), repeated), 1e-6) << "echo " << i;
    }
    const auto loudness = [&](double second) {
        const Wave moment = part(all, 70 * frame + size_t(second * rate), rate / 20);
        return std::sqrt(std::inner_product(moment.begin(), moment.end(), moment.begin(), 0.) / moment.size());
    };
    EXPECT_GT(loudness(0.1), 0.01);
    // From 0.2 to 0.7 seconds is half of the 1000 milliseconds set, so half of the 60 dB should be
    // gone.
    EXPECT_NEAR(20 * std::log10(loudness(0.7) / loudness(0.2)), -30, 6) << "60 dB in a second";
}

TEST_F(MixerTest, filtersComeAndGoWhileASoundPlays)
{
    OpenOptions loop;
    loop.loop = true;
    auto channel = play(write(file("high.wav"), tone(1, 8000)), loop);
    const auto first = Filter::create(3), second = Filter::create(5);
    first->set(0, 500);
    pass(30);
    channel->addFilter(first);
    channel->addFilter(second);
    // The filter added last stands first in the list.
    EXPECT_THAT(channel->filters(), ElementsAre(second, first));
    pass(30);
    channel->removeFilter(first);
    pass(30);
    const Wave all = heard();
    // Each piece begins 5 frames after a change at frame 30 or 60, when the filters have settled.
    const double strong[] = {strength(part(all, 0, 20 * frame), 8000),
                             strength(part(all, 35 * frame, 20 * frame), 8000),
                             strength(part(all, 65 * frame, 20 * frame), 8000)};
    EXPECT_NEAR(strong[0], 0.5, 0.01);
    EXPECT_LT(strong[1], 0.01);
    // The second filter is still at work and may alter the tone a little, hence the wider
    // tolerance.
    EXPECT_NEAR(strong[2], 0.5, 0.1);
}

TEST_F(MixerTest, everyChannelReportsItsEndOnceAndOnlyInAnUpdate)
{
    const std::string path = write(file("short.wav"), noise(0.05));
    const std::string damaged = writeBytes(file("damaged.mp3"), "no sound at all");
    OpenOptions background, loop;
    background.background = loop.loop = true;

    std::vector<std::string> ends;
    const auto listen = [&](const std::string& name, const std::shared_ptr<Channel>& channel) {
        // The name is copied because the callback runs long after listen has returned.
        channel->onEnd([&ends, name](Channel& ended) {
            EXPECT_FALSE(ended.isPlaying());
            ends.push_back(name);
        });
        return channel;
    };
    listen("ends by itself", play(path));
    listen("never begins", play(path))->stop();
    // Opened in the background, a damaged file still gives a channel, and the failure shows as its
    // end. Opened directly it gives nothing, as checked further down.
    listen("cannot be read", play(damaged, background));
    auto looping = listen("is stopped", play(path, loop));
    // A looping sound has no end to run into, so even this position must not finish it.
    looping->setPosition(1e9);
    EXPECT_TRUE(ends.empty());
    mixer.update();
    EXPECT_THAT(ends, ElementsAre("never begins", "cannot be read"));
    pass(10);
    EXPECT_EQ(ends.size(), 3u);
    looping->stop();
    // Stopping alone reports nothing; the callback waits for the next update.
    EXPECT_EQ(ends.size(), 3u);
    mixer.update();
    // A second update would reveal an end that is reported twice.
    mixer.update();
    pass(10);
    EXPECT_THAT(ends, ElementsAre("never begins", "cannot be read", "ends by itself", "is stopped"));

    // After the end nothing happens any more.
    looping->setPaused(false);
    looping->setPosition(0);
    looping->stop();
    pass(5);
    EXPECT_EQ(ends.size(), 4u);

    EXPECT_EQ(mixer.open(file("missing.wav")), nullptr);
    // A missing file is noticed at once even in the background, unlike a damaged one.
    EXPECT_EQ(mixer.open(file("missing.wav"), background), nullptr);
    EXPECT_EQ(mixer.open(damaged), nullptr);
    EXPECT_EQ(mixer.open(BOOK_TEST_OUTPUT), nullptr);
}

TEST_F(MixerTest, aFileThatWasCutShortPlaysWhatItHas)
{
    const std::string path = write(file("cut.ogg"), noise(20), SF_FORMAT_OGG | SF_FORMAT_VORBIS);
    std::filesystem::resize_file(path, std::filesystem::file_size(path) / 2);
    const auto sound = mixer.open(path);
    ASSERT_TRUE(sound);
    // Half the bytes of 20 seconds of steady noise are about 10 seconds, and the length has to
    // tell what is left.
    EXPECT_NEAR(sound->length(), 10000, 1000);
    int ends = 0;
    const auto forwards = mixer.play(sound), backwards = mixer.play(sound);
    for (const auto& channel : {forwards, backwards})
        channel->onEnd([&](Channel&) { ends++; });
    // Both channels have about 2 seconds to go, one to the cut and one back to the beginning. None
    // may end within the first second, and both must have ended after 3.5.
    forwards->setPosition(8000);
    backwards->setFrequency(-backwards->frequency());
    backwards->setPosition(2000);
    pass(60);
    EXPECT_EQ(ends, 0);
    pass(150);
    EXPECT_EQ(ends, 2);
}

TEST_F(MixerTest, anMp3ThatDoesNotTellItsLengthPlaysToItsEnd)
{
    // What is loud takes more bytes, so a guess from the beginning is far from the truth.
    const Wave loud = noise(4), quiet = tone(12, 400, 0.05);
    // Joins the two waves, encodes them and then wipes the Xing mark near the beginning of the
    // file, without which a reader finds no length there.
    const auto write = [](const std::string& path, Wave first, const Wave& second) {
        first.insert(first.end(), second.begin(), second.end());
        sounds::write(path, first, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III);
        std::fstream bytes(path, std::ios::in | std::ios::out);
        std::string head(200, '\0');
        bytes.read(head.data(), 200);
        bytes.seekp(long(head.find("Xing")));
        bytes.write("\0\0\0\0", 4);
        return path;
    };
    const std::string guessedShort = write(file("loud first.mp3"), loud, quiet);
    OpenOptions exact;
    exact.exactLength = true;
    EXPECT_NEAR(mixer.open(guessedShort, exact)->length(), 16000, 100);
    play(guessedShort);
    // The sound lasts 4 + 12 = 16 seconds. The quiet tone measured at second 15 is heard only if
    // playing does not stop at a length guessed too short.
    pass(17 * 60);
    auto backwards = play(write(file("quiet first.mp3"), quiet, loud));
    backwards->setFrequency(-backwards->frequency());
    // Starting from the end needs the true end: the 4 loud seconds come first, and the quiet tone
    // has to follow at second 17 + 4.
    backwards->setPosition(1e9);
    pass(5 * 60);

    const Wave all = heard();
    EXPECT_NEAR(strength(part(all, 15 * rate, rate / 2), 400), 0.05, 0.005);
    EXPECT_NEAR(strength(part(all, (17 + 4) * rate + rate / 4, rate / 2), 400), 0.05, 0.005) << "backwards";
}

TEST_F(MixerTest, aPauseLosesNothing)
{
    const Wave sound = tone(2, 440);
    auto channel = play(write(file("sound.wav"), sound));
    pass(10);
    mixer.suspend();
    pass(10);
    mixer.resume();
    pass(10);
    // Only the 20 frames outside the suspension count, and 20 / 60 of a second are 333
    // milliseconds.
    EXPECT_NEAR(channel->position(), 1000 / 3., 1);
    channel->setPaused(true);
    pass(10);
    // Read only after some frames, since the sound may still move on a little while the pause
    // takes hold.
    const double position = channel->position();
    pass(10);
    EXPECT_EQ(channel->position(), position);
    EXPECT_TRUE(channel->isPlaying());
    channel->setPaused(false);
    pass(10);

    const Wave all = heard();
    // In the background no time passes.
    EXPECT_EQ(difference(part(all, 0, 20 * frame), part(sound, 0, 20 * frame)), 0);
    // The pause begins at frame 20, and one frame is left for fading out, so 19 of the 20 paused
    // frames have to be silent.
    EXPECT_EQ(beginning(part(all, 21 * frame, 19 * frame)), size_t(19 * frame));
    // It fades in within a block.
    const auto place = size_t(std::lround(position * rate / 1000));
    // Playing goes on at frame 40 and is compared from 41, so one frame of the sound has passed.
    // The samples fetched before the pause are heard first, which puts the sound back by that
    // many.
    EXPECT_LT(difference(part(all, 41 * frame, 5 * frame), part(sound, place + frame - ahead, 5 * frame)), 1e-6);
}

} // namespace
