#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/WeakRef.h"
#include "platform/engine/scene/Node.h"

#include <functional>
#include <string>
#include <vector>

/// Managers for what other kinds of device offer. Here they do nothing, give fixed answers or only hold callbacks, so
/// that a book written for those devices runs unchanged. A callback is skipped when its target is null or gone, and
/// stays until it is replaced. GL thread.
///
/// Offered to other books; the sample book doesn't use them.
namespace zu {

class VideoManager : public pelio2d::Object {
public:
    static VideoManager* shared();

    /// Fails at once.
    void showCameraView(int type, const std::string& path) { callSuccess(false); }
    bool hasCamera();
    void setSuccessEvent(pelio2d::Object* target, std::function<void(bool)> callback);
    void setCancelEvent(pelio2d::Object* target, std::function<void()> callback);
    void callSuccess(bool saved);
    void callCancel();

private:
    pelio2d::WeakRef<pelio2d::Object> successTarget, cancelTarget;
    std::function<void(bool)> successCallback;
    std::function<void()> cancelCallback;
};

class ZipManager : public pelio2d::Object {
public:
    using Path = const std::string&;
    static ZipManager* shared();

    void setZipEndedEvent(pelio2d::Node* target, std::function<void(int)> callback);
    void callZipEnded(int result);

    bool createZipFileAtPathWithFilesAtPaths(Path archive, const std::vector<std::string>& files) { return false; }
    bool createZipFileAtPathWithContentsOfDirectory(Path archive, Path folder) { return false; }
    bool unzipFileAtPathToDestination(Path archive, Path destination) { return false; }
    bool unzipFileAtPathToDestinationOverwritePassword(Path archive, Path destination, bool overwrite,
                                                       const std::string& password)
    {
        return false;
    }
    bool unzipFiles(const char* path) { return false; }

private:
    pelio2d::WeakRef<pelio2d::Node> endTarget;
    std::function<void(int)> endCallback;
};

struct CompassManager {
    static void create(std::function<void(double heading)> callback) {}
    static void start() {}
    static void stop() {}
};

struct CoreMotionManager {
    static void create(std::function<void(pelio2d::Vec2)> callback, double* interval) {}
    static void start() {}
    static void stop() {}
    static void startLocation() {}
    static void stopLocation() {}
    static double getAccuracy() { return 0; }
};

class AppStorePopUpManager {
public:
    static AppStorePopUpManager* shared();
    virtual ~AppStorePopUpManager() = default;

    void openAppStoreInPopUp(int applicationId) {}
};

} // namespace zu
