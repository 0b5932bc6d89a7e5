#pragma once

#include <boost/python/object_fwd.hpp>

namespace pykavo {

/// The device's camera as scripts have it: `kavo.camera`.
///
/// A photo takes the place of the last one, and the script hears under which name pages find it; None means that there
/// is no photo.
class Camera {
public:
    static constexpr auto filename = "/.camera-image-tmp.png";

    /// In the device's own camera screen, for the current node. A new request replaces an unanswered one.
    void takePhoto(int width, int height, const boost::python::object& callback);
    /// From the live camera, whose picture a document shows. Without one the answer comes before the call returns.
    void takePhotoAsync(int width, int height, float x, float y, float cropWidth, float cropHeight,
                        const boost::python::object& callback);
};

} // namespace pykavo
