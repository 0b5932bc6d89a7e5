/*
 * Brings a photo from the device into a private file below the writable folder and tells a script
 * its name. takePhoto receives raw pixels, which are converted, saved and protected here;
 * takePhotoAsync learns that a file has been written and then narrows its rights. Both use the
 * same file name, and both answer None when there is no picture to show.
 */
#include "screens/book/scripts/Camera.h"

#include "device/CameraCapture.h"
#include "device/CameraManager.h"
#include "pages/RML.h"
#include "platform/engine/render/Image.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "screens/book/scripts/ScriptCallback.h"

#include <cerrno>
#include <cstdlib>
#include <memory>
#include <stdexcept>
#include <string>
#include <sys/stat.h>

using pelio2d::logError;
using pelio2d::logWarning;
using zu::CameraManager;

namespace pykavo {

namespace {

/// Among the first folders that are searched. The picture is a child's, so nobody else may read there.
std::string photoFolder()
{
    std::string folder = pelio2d::Files::writableFolder();
    // The names below bring their own slash, so the last one of the folder goes. "/data/book/"
    // leads to "/data/book", "/data/book/assets" and "/data/book/assets/all".
    folder.pop_back();
    for (const char* name : {"", "/assets", "/all"}) {
        folder += name;
        // A folder that exists already is accepted, but the two subfolders then have their rights
        // reset to the owner's alone. The writable folder itself keeps the rights it has.
        if (mkdir(folder.c_str(), S_IRWXU) != 0 && (errno != EEXIST || (*name && chmod(folder.c_str(), S_IRWXU) != 0)))
            throw std::runtime_error("Can't mkdir " + folder);
    }
    return folder;
}

void keepPrivate()
{
    chmod((photoFolder() + Camera::filename).c_str(), S_IRUSR | S_IWUSR);
}

void store(const CameraManager::Photo& photo)
{
    // Takes over the pixels, so that they are freed on the throwing paths too.
    const std::unique_ptr<unsigned char, decltype(&std::free)> pixels(photo.pixels, std::free);
    pelio2d::Image image;
    if (!image.setPixels(pixels.get(), int(photo.width), int(photo.height), true))
        throw std::runtime_error("Can't decode data from camera");
    const std::string path = photoFolder() + Camera::filename;
    constexpr bool toRgb = true;
    if (!image.save(path, toRgb))
        throw std::runtime_error("Can't save image to " + path);
    keepPrivate();
    // The cache is asked for the name without its leading slash. Each photo has the same name, so
    // a texture loaded earlier would go on showing the previous one.
    if (!pelio2d::TextureCache::reload(Camera::filename + 1))
        logWarning("Warning: can't reload texture from camera");
}

} // namespace

void Camera::takePhoto(int width, int height, const boost::python::object& callback)
{
    RML* node = RML::getCurrentNode();
    if (!node)
        throw std::runtime_error("Can't call takePhoto without currentNode");

    const ScriptCallback answer(callback, "Camera callback raised an exception:\n");
    CameraManager& camera = *CameraManager::shared();
    camera.setSuccessEvent(node, [answer](CameraManager::Photo photo) {
        // A failed conversion or save ends here as None for the script and does not reach the
        // camera code that calls this.
        try {
            store(photo);
        } catch (const std::runtime_error& error) {
            logError("%s", error.what());
            return answer(boost::python::object());
        }
        answer(filename);
    });
    camera.setCancelEvent(node, [answer] { answer(boost::python::object()); });
    camera.showCameraView(0, 0, width, height, 0, "");
}

void Camera::takePhotoAsync(int width, int height, float x, float y, float cropWidth, float cropHeight,
                            const boost::python::object& callback)
{
    const ScriptCallback answer(callback, "Camera async callback raised an exception:\n");
    // The Java side writes the file, so the folder is closed to others before it does.
    try {
        photoFolder();
    } catch (const std::runtime_error& error) {
        logError("%s", error.what());
        return answer(boost::python::object());
    }
    CameraCapture::takePhoto(width, height, x, y, cropWidth, cropHeight, [answer](bool stored) {
        if (!stored)
            return answer(boost::python::object());
        keepPrivate();
        answer(filename);
    });
}

} // namespace pykavo
