#pragma once

#include "platform/engine/base/Object.h"

#include <functional>
#include <string>

namespace pelio2d {
class Node;
}

// The recorder of the Java side, one function for each of its methods. Thread-safe.
extern "C" {
bool startRecordingJNI(float seconds);
bool startRecordingWithFilenameJNI(float seconds, const char* path);
void stopRecordingJNI();
int playRecordJNI(int number);
void stopRecordJNI(int number);
bool deleteRecordJNI(int number);
void setVolumeJNI(float volume);
/// -1 without the recorder.
float getVolumeJNI();
}

namespace zu {

/// Records a voice into a file of the writable folder.
///
/// Offered to other books; the sample book doesn't use it.
class AudioRecManager : public pelio2d::Object {
public:
    static AudioRecManager* shared();

    /// Replaces the one before. It runs on the thread on which Java reports; the node plays no part.
    void setRecordingEndEvent(pelio2d::Node* node, std::function<void(int)> event) { _ended = std::move(event); }
    void callRecordingEnd(int value);

    bool startRecording(float seconds, const std::string& fileName);
    void stopRecording();
    /// The file of the last recording.
    void deleteRecording();

    // Recordings by number belong to other devices.
    int playRecord(int number) { return -1; }
    void stopRecord(int number) {}
    bool deleteRecord(int number) { return false; }
    void setVolume(float volume) {}
    float getVolume() { return 1; }
    std::string getFullPath() { return {}; }

private:
    AudioRecManager() = default;

    std::function<void(int)> _ended;
    std::string _path;
};

} // namespace zu
