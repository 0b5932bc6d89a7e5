/*
 * Passes requests for the camera and library screens to Java and brings the photo or the
 * cancellation back to registered receivers. A show call ends in a static method of the Java
 * bridge class. Java answers later through the exported functions at the end, which call the
 * shared manager. Pixel memory comes from `malloc` and changes owner on the way: from the exported
 * function to the manager, then to the receiver, or to `free` when no complete receiver is
 * registered.
 */
#include "device/CameraManager.h"

#include "device/JavaClass.h"
#include "device/NativeBridge.h"
#include "platform/engine/base/Callback.h"

#include <cstdio>
#include <cstdlib>

namespace zu {

using pelio2d::logError;
using pelio2d::logLine;

namespace {

const JavaClass camera{kJNIPackageName, "CameraBridge"};

/// A receiver may register the next one, which must not take away what is running.
template <class Function, class... Values>
void callCopy(const Function function, Values... values)
{
    // An empty function is skipped, so a control without a callback does nothing.
    if (function)
        function(values...);
}

} // namespace

CameraManager* CameraManager::shared()
{
    // Created on first use and never deleted, so the pointer stays valid until the process ends.
    static auto* pInstance = new CameraManager;
    return pInstance;
}

bool CameraManager::hasCamera()
{
    logLine("hasCameraJNI");
    return hasCameraJNI();
}

void CameraManager::showCameraView(int, int, int, int height, int, const std::string& path)
{
    logLine("showCameraView");
    showCameraViewJNI(path, height);
}

// The height is the second number here and the path comes last. Nothing else reaches Java, which
// gets the same call as from `showCameraView`.
void CameraManager::showCameraViewWithAnimation(int, int height, const std::string&, int, const std::string& path)
{
    logLine("showCameraView");
    showCameraViewJNI(path, height);
}

void CameraManager::showLibraryView(int, int, int, int, int)
{
    logLine("showLibraryView");
    showLibraryViewJNI();
}

void CameraManager::setSuccessEvent(pelio2d::Object* target, PhotoReceiver receiver)
{
    // Target and receiver are replaced together. A null target or an empty receiver leaves the
    // pair incomplete, and the next photo is released instead of delivered.
    success = {target, std::move(receiver)};
}

void CameraManager::setCancelEvent(pelio2d::Object* target, Callback receiver)
{
    cancel = {target, std::move(receiver)};
}

void CameraManager::setSuccessEvent2(pelio2d::Object* target, PlacedPhotoReceiver receiver)
{
    placedSuccess = {target, std::move(receiver)};
}

void CameraManager::callSuccess(unsigned char* pixels, uint32_t width, uint32_t height)
{
    if (!success.isComplete())
        return std::free(pixels);
    callCopy(success.function, Photo{pixels, width, height});
    // The receiver may have freed the pixels by now, so nothing but the sizes is used after the
    // call.
    logLine("successListernerW: %i, H: %i", int(width), int(height));
}

void CameraManager::callSuccess2(unsigned char* pixels, uint32_t width, uint32_t height, bool frontCamera, float scale,
                                 float rotation, const pelio2d::Vec2& position)
{
    if (!placedSuccess.isComplete())
        return std::free(pixels);
    callCopy(placedSuccess.function, Photo{pixels, width, height},
             AnimationInfo{frontCamera, scale, rotation, position});
    logLine("successListerner2W: %i, H: %i frontCamera:%i scale:%f rotation:%f posX:%f, posY:%f", int(width),
            int(height), int(frontCamera), double(scale), double(rotation), double(position.x), double(position.y));
}

void CameraManager::callCancel()
{
    if (!cancel.isComplete())
        return;
    logLine("camera cancel button clicked");
    callCopy(cancel.function);
}

// Unlike the photo and cancel events, these controls need no target; a callback alone is enough.
void CameraManager::callCameraDrawFunction()
{
    callCopy(drawn);
}

void CameraManager::callCameraZoomFunction(float zoom)
{
    callCopy(zoomed, zoom);
}

void CameraManager::callCameraPositionFunction(float x, float y)
{
    callCopy(moved, x, y);
}

void CameraManager::callCameraRotationFunction(float rotation)
{
    callCopy(turned, rotation);
}

void CameraManager::callCameraPhotoTookFunction()
{
    callCopy(taken);
}

} // namespace zu

void showCameraViewJNI(const std::string& path, int height)
{
    zu::camera.call("showCameraView", path, height);
}

void showLibraryViewJNI()
{
    zu::camera.call("showLibraryView");
}

bool hasCameraJNI()
{
    return zu::camera.call<bool>("hasCamera");
}

MBitmap::MBitmap()
{
    pelio2d::logTagged(pelio2d::LogPriority::Debug, "pelio", "JNI MBitmap created");
}

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_camera_CameraEventHandlerBridge_callSuccess(JNIEnv* env, jclass,
                                                                                                  jbyteArray array,
                                                                                                  jint width,
                                                                                                  jint height)
{
    using namespace pelio2d;
    const auto reached = [](const char* place) {
        logTagged(LogPriority::Debug, "pelio", "callSuccess-Camera%s", place);
    };
    reached("");
    const jsize size = array ? env->GetArrayLength(array) : 0;
    // Four bytes a pixel must match exactly, since the copy below takes the whole array: 2 x 3
    // pixels need 24 bytes. A null array counts as 0 bytes and is dropped, as positive sides need
    // at least 4. The product is made in 64 bits because 30000 x 30000 x 4 is 3600000000, more
    // than an `int` holds.
    if (width <= 0 || height <= 0 || int64_t(width) * height * 4 != size)
        return logError("A photo of %d x %d pixels came with %d bytes and is dropped", width, height, size);

    // `MBitmap` has no destructor that frees, so the pixels outlive this function and belong to
    // whoever the manager hands them to.
    MBitmap photo;
    photo.width = width;
    photo.height = height;
    photo.pixels = static_cast<unsigned char*>(std::malloc(size_t(size)));
    if (!photo.pixels)
        return logError("There is no memory for a photo of %d x %d pixels", width, height);
    reached("2");
    env->GetByteArrayRegion(array, 0, size, reinterpret_cast<jbyte*>(photo.pixels));
    reached("3");
    guarded("callSuccess", [&] {
        zu::CameraManager::shared()->callSuccess(photo.pixels, uint32_t(photo.width), uint32_t(photo.height));
    });
    reached("4");
}

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_camera_CameraEventHandlerBridge_callCancel(JNIEnv*, jclass)
{
    pelio2d::logTagged(pelio2d::LogPriority::Debug, "API JNI", "callCancel-Camera");
    pelio2d::guarded("callCancel", [] { zu::CameraManager::shared()->callCancel(); });
}
