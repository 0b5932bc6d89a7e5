/*
 * Passes recording and playback calls to a Java recorder through JNI and takes its report of the
 * end back. startRecording builds the path in the writable folder and keeps it, so that a later
 * deleteRecording knows which file to remove. The report comes in through the exported native
 * function and goes to the one shared manager, which runs the stored event with the reported
 * value.
 */
#include "sound/AudioRecManager.h"

#include "device/JavaClass.h"
#include "platform/engine/base/Callback.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <cstdio>

namespace {

constexpr zu::JavaClass recorder{"com/brightmoss/audiorecord/AudioRecordManager", "NativeBridge"};

} // namespace

bool startRecordingJNI(float seconds)
{
    return recorder.call<bool>("startRecording_", seconds);
}

bool startRecordingWithFilenameJNI(float seconds, const char* path)
{
    return recorder.call<bool>("startRecordingWithFilename_", seconds, path);
}

void stopRecordingJNI()
{
    recorder.call("stopRecording_");
}

int playRecordJNI(int number)
{
    return recorder.call<int>("playRecord_", number);
}

void stopRecordJNI(int number)
{
    recorder.call("stopRecord_", number);
}

bool deleteRecordJNI(int number)
{
    return recorder.call<bool>("deleteRecord_", number);
}

void setVolumeJNI(float volume)
{
    recorder.call("setVolume_", volume);
}

float getVolumeJNI()
{
    return recorder.call<std::optional<float>>("getVolume_").value_or(-1);
}

extern "C" JNIEXPORT void JNICALL
Java_com_tarnwell_audiorecord_AudioRecordEventHandlerBridge_callRecordingEnd(JNIEnv*, jclass, jint value)
{
    pelio2d::logTagged(pelio2d::LogPriority::Debug, "API JNI", "callRecordingEnd");
    pelio2d::guarded("callRecordingEnd", [&] { zu::AudioRecManager::shared()->callRecordingEnd(value); });
}

namespace zu {

AudioRecManager* AudioRecManager::shared()
{
    // Created at the first call and never deleted, so a late report from Java still finds it.
    static auto* pInstance = new AudioRecManager;
    return pInstance;
}

void AudioRecManager::callRecordingEnd(int value)
{
    // It may replace itself.
    const auto ended = _ended;
    if (ended)
        ended(value);
}

bool AudioRecManager::startRecording(float seconds, const std::string& fileName)
{
    // Set before the recorder is asked, so deleteRecording aims at this path even when the start
    // is refused. The two parts are joined as they are, with no separator added.
    _path = pelio2d::Files::writableFolder() + fileName;
    pelio2d::logLine("Record to %s", _path.c_str());
    return startRecordingWithFilenameJNI(seconds, _path.c_str());
}

void AudioRecManager::stopRecording()
{
    stopRecordingJNI();
}

void AudioRecManager::deleteRecording()
{
    // Empty until the first startRecording; nothing is removed then.
    if (!_path.empty())
        std::remove(_path.c_str());
}

} // namespace zu
