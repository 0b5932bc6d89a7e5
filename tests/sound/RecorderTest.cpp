/*
 * Checks the recorder's calls into Java and its event coming back, first without the Java fixture
 * and then with it, where the test reads the calls that arrived as text.
 */
#include "device/DeviceFixture.h"
#include "sound/AudioRecManager.h"

namespace zu {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(Recorder, answersItsDefaultsWhenItIsMissing)
{
    AudioRecManager& recorder = *AudioRecManager::shared();
    recorder.deleteRecording();
    EXPECT_FALSE(recorder.startRecording(5, "rec.wav"));
    EXPECT_EQ(getVolumeJNI(), -1);
    EXPECT_EQ(playRecordJNI(1), 0);
}

struct JavaRecorder : JavaFixture {};

TEST_F(JavaRecorder, recordsIntoTheWritableFolderAndReportsItsEnd)
{
    AudioRecManager& recorder = *AudioRecManager::shared();
    recorder.startRecording(5, "rec.wav");
    EXPECT_THAT(takeCalls(), HasSubstr(folder + "/writable/rec.wav"));
    recorder.stopRecording();
    // The test writes the file itself, so that deleteRecording has something whose removal can be
    // seen.
    std::ofstream(folder + "/writable/rec.wav") << "voice";
    recorder.deleteRecording();
    EXPECT_FALSE(std::filesystem::exists(folder + "/writable/rec.wav"));
    setVolumeJNI(0.5f);
    EXPECT_EQ(getVolumeJNI(), 0.5f);

    const JavaClass java{"com/tarnwell/audiorecord/AudioRecordEventHandlerBridge"};
    std::vector<int> ends;
    // The second handler has to replace this one: if both were kept, ends would also hold -1.
    recorder.setRecordingEndEvent(nullptr, [&](int) { ends.push_back(-1); });
    recorder.setRecordingEndEvent(nullptr, [&](int value) { ends.push_back(value); });
    java.call("callRecordingEnd", 7);
    // An empty handler takes the place of the last, so the 8 goes nowhere and ends stays at the
    // single 7.
    recorder.setRecordingEndEvent(nullptr, {});
    java.call("callRecordingEnd", 8);
    EXPECT_THAT(ends, ElementsAre(7));

    // What a handler throws must not travel on into Java. It ends as one line in the log.
    recorder.setRecordingEndEvent(nullptr, [](int) { throw std::runtime_error("the recording is silent"); });
    java.call("callRecordingEnd", 9);
    recorder.setRecordingEndEvent(nullptr, {});
    EXPECT_THAT(log.failures(), ElementsAre(HasSubstr("the recording is silent")));
}

} // namespace
} // namespace zu
