/*
 * Passes camera requests on to a Java object and brings its answers back. The counted static class
 * creates and drops the one instance; its calls go through the instance to a common helper, which
 * looks the method up, calls it and turns a Java exception into a C++ one. A photo's answer takes
 * another way: it waits in a static slot until Java calls the exported function at the end.
 * Cropping is independent of all this and works on stored pictures.
 */
#include "device/CameraCapture.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/render/Image.h"
#include "platform/java/Java.h"

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

using namespace pelio2d;

// Static, because the call from Java hands on no instance. So one answer at most is waiting in the
// whole program.
PhotoAnswer CameraCaptureImpl::callback;

namespace {

/// How errors name a method.
struct Names {
    // `missing` ends the message about a failed lookup, `thrown` begins the one about an
    // exception.
    std::string missing, thrown;

    static Names lifeCycle(const std::string& name) { return {of(name), "Method " + of(name)}; }
    static Names command(const std::string& name) { return {"void " + of(name), "Method " + of(name)}; }
    static Names getter(const std::string& name) { return {"void " + of(name), "Method info for void " + of(name)}; }

private:
    static std::string of(const std::string& name) { return "CameraCaptureImpl." + name + "()"; }
};

/// Looks a method up and answers what the call of it answers.
template <class Call>
auto callJava(const Names& names, const char* name, const char* signature, Call call)
{
    const auto method = Java::findMethod("com/brightmoss/camera/CameraCaptureImpl", name, signature);
    if (!method)
        throw std::runtime_error("Can't get method info for " + names.missing);
    const auto answer = call(*method->env, *method);
    // Must come right after the call: with an exception pending, most JNI functions must not be
    // called, and the answer means nothing.
    if (Java::clearException(name))
        throw std::runtime_error(names.thrown + " thrown an exception");
    return answer;
}

void callVoid(jobject object, const Names& names, const char* name, const char* signature = "()V",
              const jvalue* values = nullptr)
{
    callJava(names, name, signature, [&](JNIEnv& env, const JavaMethod& method) {
        env.CallVoidMethodA(object, method.methodId, values);
        // `callJava` keeps the answer in a variable, which cannot be void.
        return true;
    });
}

/// The pixel at a fraction of the picture's length, which may lie outside.
uint32_t pixelAt(float fraction, int length, bool turned)
{
    // Limited before the conversion to int, so places outside repeat the edge. At length 100, 0.5
    // gives 50, or 49 when turned; 1 gives 99, or 0 when turned.
    const float place = fraction * float(length);
    const int pixel = place > 0 ? int(std::min(place, float(length - 1))) : 0;
    return uint32_t(turned ? length - 1 - pixel : pixel);
}

} // namespace

CameraCaptureImpl::CameraCaptureImpl()
{
    camera = callJava(Names::lifeCycle("<init>"), "<init>", "()V", [](JNIEnv& env, const JavaMethod& method) {
        jobject made = env.NewObject(method.classId, method.methodId);
        // The local reference is valid only for this call from Java, the global one until the
        // destructor deletes it. If the constructor raises, `made` is null.
        jobject kept = made ? env.NewGlobalRef(made) : nullptr;
        env.DeleteLocalRef(made);
        return kept;
    });
}

CameraCaptureImpl::~CameraCaptureImpl()
{
    // The reference is still needed here, so it is deleted afterwards. The call may raise, and an
    // exception that leaves a destructor ends the program.
    guarded("The end of the camera", [this] { callVoid(camera, Names::lifeCycle("cleanup"), "cleanup"); });
    if (JNIEnv* env = Java::env())
        env->DeleteGlobalRef(camera);
}

void CameraCaptureImpl::switchCamera()
{
    callVoid(camera, Names::command("switchCamera"), "switchCamera");
}

void CameraCaptureImpl::takePhoto(uint32_t width, uint32_t height, float x, float y, float cropWidth, float cropHeight,
                                  PhotoAnswer answer)
{
    // Stored before Java is called, so that an answer that comes during the call finds it.
    callback = std::move(answer);
    logLine("takePhoto(%ld, %ld, %f, %f, %f, %f, callback)", long(width), long(height), double(x), double(y),
            double(cropWidth), double(cropHeight));
    // The order and the members must match the signature, two longs and four floats: `jvalue` is a
    // union, and Java reads the bits as the signature says.
    jvalue values[6];
    values[0].j = width;
    values[1].j = height;
    values[2].f = x;
    values[3].f = y;
    values[4].f = cropWidth;
    values[5].f = cropHeight;
    callVoid(camera, Names::command("takePhoto"), "takePhoto", "(JJFFFF)V", values);
}

// The slot is emptied before the answer runs, so a request is answered at most once, and a call
// with nothing waiting does nothing.
void CameraCaptureImpl::doCallback(bool saved)
{
    // The answer may ask for the next photo. Whoever asked is not kept longer than that.
    if (const PhotoAnswer answer = std::exchange(callback, nullptr))
        answer(saved);
}

int CameraCaptureImpl::longMethod(const char* name)
{
    // The signature must name the Java method's return type, long, or the lookup fails. The value
    // is narrowed to int.
    return callJava(Names::getter(name), name, "()J", [this](JNIEnv& env, const JavaMethod& method) {
        return int(env.CallLongMethod(camera, method.methodId));
    });
}

bool CameraCaptureImpl::boolMethod(const char* name)
{
    return callJava(Names::getter(name), name, "()Z", [this](JNIEnv& env, const JavaMethod& method) {
        return env.CallBooleanMethod(camera, method.methodId) != 0;
    });
}

void CameraCapture::retain()
{
    // The count rises only after the constructor has succeeded, so a failed start leaves it at 0
    // and the next use tries again.
    if (refcount == 0)
        impl = std::make_unique<CameraCaptureImpl>();
    refcount++;
}

void CameraCapture::release()
{
    // A release too many changes nothing. The last one destroys the instance, which cleans up the
    // Java side.
    if (refcount > 0 && --refcount == 0)
        impl = nullptr;
}

void CameraCapture::switchCamera()
{
    if (impl)
        impl->switchCamera();
}

void CameraCapture::takePhoto(uint32_t width, uint32_t height, float x, float y, float cropWidth, float cropHeight,
                              const PhotoAnswer& answer)
{
    if (impl)
        impl->takePhoto(width, height, x, y, cropWidth, cropHeight, answer);
    else if (answer)
        answer(false);
}

bool cropImage(const std::string& source, const std::string& destination, uint32_t width, uint32_t height, float left,
               float top, float right, float bottom, bool turned)
{
    Image picture;
    if (!picture.load(source))
        throw std::runtime_error("Can't read image " + source);
    if (picture.format() != PixelFormat::Rgb888 && picture.format() != PixelFormat::Rgba8888)
        throw std::runtime_error("Unsupported image format for image " + source +
                                 " (we only support RGBA8888 or RGB888)");

    constexpr unsigned char opaque = 255;
    const size_t channels = size_t(bytesPerPixel(picture.format()));
    // Filled with 255 because an RGB picture supplies three bytes of each four, and the alpha then
    // stays opaque. The size is computed as `size_t` so that large pictures do not overflow 32
    // bits.
    std::vector<unsigned char> cut(size_t(width) * height * 4, opaque);
    auto* to = cut.data();
    for (uint32_t row = 0; row < height; row++) {
        // Takes one source pixel without blending. From 0.25 to 0.75 of 100 rows, two rows of the
        // result read 25 and 50, or 74 and 49 when turned. Turning both axes makes the half turn.
        const uint32_t y = pixelAt((bottom - top) * (float(row) / float(height)) + top, picture.height(), turned);
        for (uint32_t column = 0; column < width; column++, to += 4) {
            const uint32_t x = pixelAt((right - left) * (float(column) / float(width)) + left, picture.width(), turned);
            std::copy_n(picture.pixels() + (size_t(y) * size_t(picture.width()) + x) * channels, channels, to);
        }
    }

    Image result;
    if (!result.setPixels(cut.data(), int(width), int(height), false))
        throw std::runtime_error("Can't create image from raw data");
    if (!result.save(destination, true))
        throw std::runtime_error("Can't write image to " + destination);
    return true;
}

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_camera_CameraCaptureImpl_callback(JNIEnv*, jobject,
                                                                                        jboolean saved)
{
    // The answer is the caller's code and may raise, but a C++ exception must not pass into Java.
    // It runs on the thread that Java calls from.
    guarded("The answer to a photo", [&] { CameraCaptureImpl::doCallback(saved == 1); });
}
