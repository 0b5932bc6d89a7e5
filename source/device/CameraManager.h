#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Object.h"

#include <cstdint>
#include <functional>
#include <string>

namespace zu {

/// Photos from the device's camera screen and from its library.
///
/// Register who receives the photo and who is told that the user cancelled, then show one of the two screens. The
/// receivers stay for the next photo. A receiver needs a target, which only says that it was registered: nobody keeps
/// it alive. GL thread.
class CameraManager : public pelio2d::Object {
public:
    /// Rows from top to bottom, 4 bytes a pixel: red, green, blue, alpha. Copies share the pixels. Whoever receives a
    /// photo releases them with `free`.
    struct Photo {
        unsigned char* pixels;
        uint32_t width, height;
    };
    /// How the photo lay on the screen.
    struct AnimationInfo {
        bool frontCamera;
        float scale, rotation;
        pelio2d::Vec2 position;
    };
    using Callback = std::function<void()>;
    using PhotoReceiver = std::function<void(Photo)>;
    using PlacedPhotoReceiver = std::function<void(Photo, AnimationInfo)>;

    static CameraManager* shared();

    bool hasCamera();
    /// The fourth number is the wanted height; the others mean nothing.
    void showCameraView(int, int, int, int height, int, const std::string& path);
    void showCameraViewWithAnimation(int, int height, const std::string&, int, const std::string& path);
    void showLibraryView(int, int, int, int, int);

    void setSuccessEvent(pelio2d::Object* target, PhotoReceiver receiver);
    void setCancelEvent(pelio2d::Object* target, Callback receiver);
    void setSuccessEvent2(pelio2d::Object* target, PlacedPhotoReceiver receiver);
    /// The pixels pass to the receiver; without one they are released.
    void callSuccess(unsigned char* pixels, uint32_t width, uint32_t height);
    void callSuccess2(unsigned char* pixels, uint32_t width, uint32_t height, bool frontCamera, float scale,
                      float rotation, const pelio2d::Vec2& position);
    void callCancel();

    // Controls of a camera that the book draws itself. Java calls none of them.
    void setCameraDrawFunction(Callback callback) { drawn = std::move(callback); }
    void setCameraZoomFunction(std::function<void(float)> callback) { zoomed = std::move(callback); }
    void setCameraPositionFunction(std::function<void(float, float)> callback) { moved = std::move(callback); }
    void setCameraRotationFunction(std::function<void(float)> callback) { turned = std::move(callback); }
    void setCameraPhotoTookFunction(Callback callback) { taken = std::move(callback); }
    void callCameraDrawFunction();
    void callCameraZoomFunction(float zoom);
    void callCameraPositionFunction(float x, float y);
    void callCameraRotationFunction(float rotation);
    void callCameraPhotoTookFunction();

private:
    template <class Function>
    struct Registered {
        pelio2d::Object* target = nullptr;
        Function function;

        bool isComplete() const { return target && function; }
    };
    Registered<PhotoReceiver> success;
    Registered<Callback> cancel;
    Registered<PlacedPhotoReceiver> placedSuccess;

    Callback drawn, taken;
    std::function<void(float)> zoomed, turned;
    std::function<void(float, float)> moved;
};

} // namespace zu

/// A picture on its way from Java to the manager.
struct MBitmap {
    MBitmap();
    int width = 0, height = 0;
    unsigned char* pixels = nullptr;
};

extern "C" {
void showCameraViewJNI(const std::string& path, int height);
void showLibraryViewJNI();
bool hasCameraJNI();
}
