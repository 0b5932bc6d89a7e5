#pragma once

#include <jni.h>
#include <string>

// The two video encoders of the Java side. Every call throws `std::runtime_error` when the method cannot be found, as
// without Java, or when it has thrown; Java's own message is then in the log.

/// Takes its frames from GL: what is drawn between `beforeFrame` and `afterFrame` goes to the encoder's surface.
struct ScreenRecordJNI {
    static void init(int width, int height);
    static void start(const std::string& path);
    /// Milliseconds.
    static void setPresentationTime(int time);
    static void beforeFrame() { call("beforeFrame"); }
    static void afterFrame() { call("afterFrame"); }
    static void pause() { call("pause"); }
    static void resume() { call("resume"); }
    /// Returns when the file is complete.
    static void stop() { call("stop"); }

private:
    static void call(const std::string& method);
};

/// Takes its frames as YUV bytes; see Yuv.h.
///
/// Offered to other books; the sample book doesn't use it.
class EncoderJNI {
public:
    EncoderJNI(int width, int height);
    ~EncoderJNI();
    EncoderJNI(const EncoderJNI&) = delete;
    EncoderJNI& operator=(const EncoderJNI&) = delete;

    void startRecording(const std::string& path);
    void stopRecording();
    void writeFrame(int milliseconds, const unsigned char* bytes, int length);
    /// The device's number for the layout that `writeFrame` takes: 19 is planar, 21 semi-planar.
    int getColorFormat();

private:
    /// A global reference.
    jobject encoder = nullptr;
};
