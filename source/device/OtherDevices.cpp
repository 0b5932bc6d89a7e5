/*
 * Keeps the callbacks that the book registers and runs them when a result is reported, with a
 * fixed answer where a device would be asked. Each manager is one shared object that is never
 * deleted. A target is held weakly and a callback strongly, so whatever a callback captures lives
 * until the callback is replaced.
 */
#include "device/OtherDevices.h"

#include "platform/package/Log.h"

namespace zu {

using namespace pelio2d;

VideoManager* VideoManager::shared()
{
    static auto* instance = new VideoManager;
    return instance;
}

bool VideoManager::hasCamera()
{
    logLine("hasCameraJNI");
    return false;
}

void VideoManager::setSuccessEvent(Object* target, std::function<void(bool)> callback)
{
    successTarget = target;
    successCallback = std::move(callback);
}

void VideoManager::setCancelEvent(Object* target, std::function<void()> callback)
{
    cancelTarget = target;
    cancelCallback = std::move(callback);
}

// showCameraView comes here at once with false, so the event must be set before that call.
void VideoManager::callSuccess(bool saved)
{
    // The lock keeps the target alive until the callback returns, and the copy below lets the
    // callback register another one while it runs.
    const Ref<Object> target = successTarget.lock();
    if (const auto callback = successCallback; target && callback) {
        callback(saved);
        logLine("video saved succesfully");
    }
}

void VideoManager::callCancel()
{
    const Ref<Object> target = cancelTarget.lock();
    if (const auto callback = cancelCallback; target && callback) {
        logLine("camera cancel button clicked");
        callback();
    }
}

ZipManager* ZipManager::shared()
{
    static auto* instance = new ZipManager;
    return instance;
}

void ZipManager::setZipEndedEvent(Node* target, std::function<void(int)> callback)
{
    endTarget = target;
    endCallback = std::move(callback);
}

void ZipManager::callZipEnded(int result)
{
    const Ref<Node> target = endTarget.lock();
    if (const auto callback = endCallback; target && callback)
        callback(result);
}

AppStorePopUpManager* AppStorePopUpManager::shared()
{
    static auto* instance = new AppStorePopUpManager;
    return instance;
}

} // namespace zu
