#pragma once

#include <cstdint>
#include <functional>
#include <jni.h>
#include <memory>
#include <string>

/// Receives whether a photo was stored.
using PhotoAnswer = std::function<void(bool)>;

/// The camera as an object of the Java side, which keeps a texture of the book's GL context filled with what it sees.
/// What fails there raises `std::runtime_error`.
class CameraCaptureImpl {
public:
    CameraCaptureImpl();
    ~CameraCaptureImpl();
    CameraCaptureImpl(const CameraCaptureImpl&) = delete;
    CameraCaptureImpl& operator=(const CameraCaptureImpl&) = delete;

    void switchCamera();
    int getTextureName() { return longMethod("getTextureName"); }
    int getTextureTarget() { return longMethod("getTextureTarget"); }
    int getWidth() { return longMethod("getWidth"); }
    int getHeight() { return longMethod("getHeight"); }
    bool getFocus() { return boolMethod("getFocus"); }
    bool getReady() { return boolMethod("getReady"); }
    bool isBackCamera() { return boolMethod("isBackCamera"); }
    bool isFrontCamera() { return boolMethod("isFrontCamera"); }
    bool isOnRight() { return boolMethod("isOnRight"); }
    bool previewUpsideDown() { return boolMethod("previewUpsideDown"); }
    /// The Java side stores the photo and answers later. A new request takes the place of one that waits.
    void takePhoto(uint32_t width, uint32_t height, float x, float y, float cropWidth, float cropHeight,
                   PhotoAnswer answer);
    /// From Java.
    static void doCallback(bool saved);

private:
    int longMethod(const char* name);
    bool boolMethod(const char* name);

    jobject camera = nullptr;
    static PhotoAnswer callback;
};

/// The one live camera, shared by all who show it. It runs while somebody uses it; an instance is such a use.
/// Without it numbers are 0, names -1 and questions false. GL thread.
class CameraCapture {
public:
    CameraCapture() { retain(); }
    ~CameraCapture() { release(); }
    CameraCapture(const CameraCapture&) = delete;
    CameraCapture& operator=(const CameraCapture&) = delete;

    /// The first use starts the camera. When that fails it raises, and nothing is in use.
    static void retain();
    static void release();

    static int getTextureName() { return impl ? impl->getTextureName() : -1; }
    static int getTextureTarget() { return impl ? impl->getTextureTarget() : -1; }
    static int getWidth() { return impl ? impl->getWidth() : 0; }
    static int getHeight() { return impl ? impl->getHeight() : 0; }
    static bool getFocus() { return impl && impl->getFocus(); }
    static bool getReady() { return impl && impl->getReady(); }
    static bool isBackCamera() { return impl && impl->isBackCamera(); }
    static bool isFrontCamera() { return impl && impl->isFrontCamera(); }
    static bool isOnRight() { return impl && impl->isOnRight(); }
    static bool previewUpsideDown() { return impl && impl->previewUpsideDown(); }
    static void switchCamera();
    /// Without a camera the answer comes at once.
    static void takePhoto(uint32_t width, uint32_t height, float x, float y, float cropWidth, float cropHeight,
                          const PhotoAnswer& answer);

private:
    inline static int refcount = 0;
    inline static std::unique_ptr<CameraCaptureImpl> impl;
};

/// Cuts a part out of a picture, whose edges are fractions of the picture's size, brings it to the wanted size and
/// stores it without alpha. `turned` gives it half a turn. True, or it raises `std::runtime_error`.
bool cropImage(const std::string& source, const std::string& destination, uint32_t width, uint32_t height, float left,
               float top, float right, float bottom, bool turned);
