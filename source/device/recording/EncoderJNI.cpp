/*
 * Calls the Java encoders through JNI. Each call looks its method up by name and signature, runs
 * it through invoke and ends in a C++ exception if the lookup or the Java code failed.
 * ScreenRecordJNI uses static methods, while EncoderJNI holds one Java object from its constructor
 * to its destructor.
 */
#include "device/recording/EncoderJNI.h"

#include "device/JavaClass.h"
#include "platform/java/Java.h"

#include <stdexcept>

using pelio2d::Java;
using pelio2d::JavaMethod;

namespace {

/// Lets `call` call the method. The description is the method as the error messages name it.
template <class Call>
void invoke(const std::optional<JavaMethod>& method, const std::string& description, Call call)
{
    if (!method)
        throw std::runtime_error("Can't get method info for " + description);
    call(*method);
    // JNI allows hardly any call while an exception is pending, so it is cleared before the C++
    // one is thrown.
    if (Java::clearException(description.c_str()))
        throw std::runtime_error("Method " + description + " thrown an exception");
}

// The arguments pass through C varargs unchecked, so their types must match the signature: int for
// I, jlong for J. The parameters text only serves the error messages.
template <class... Arguments>
void callScreenRecord(const std::string& name, const char* signature, const char* parameters, Arguments... arguments)
{
    invoke(Java::findStatic("com/brightmoss/screenrecord/ScreenRecord", name.c_str(), signature),
           "static void ScreenRecord." + name + parameters, [&](const JavaMethod& method) {
               method.env->CallStaticVoidMethod(method.classId, method.methodId, arguments...);
           });
}

std::optional<JavaMethod> encoderMethod(const char* name, const char* signature)
{
    return Java::findMethod("com/brightmoss/encoder/Encoder", name, signature);
}

} // namespace

void ScreenRecordJNI::init(int width, int height)
{
    callScreenRecord("init", "(II)V", "(int, int)", width, height);
}

void ScreenRecordJNI::start(const std::string& path)
{
    // The temporary JavaArgument lives until the end of the statement, and so through the Java
    // call.
    callScreenRecord("start", "(Ljava/lang/String;)V", "(String)", zu::JavaArgument(path).value.l);
}

void ScreenRecordJNI::setPresentationTime(int time)
{
    callScreenRecord("setPresentationTime", "(J)V", "(long)", jlong(time));
}

void ScreenRecordJNI::call(const std::string& method)
{
    callScreenRecord(method, "()V", "()");
}

EncoderJNI::EncoderJNI(int width, int height)
{
    invoke(encoderMethod("<init>", "(II)V"), "Encoder.<init>(int, int)", [&](const JavaMethod& method) {
        // A null object means that a Java exception is pending; invoke then throws, and the
        // destructor doesn't run.
        if (jobject made = method.env->NewObject(method.classId, method.methodId, width, height)) {
            // A local reference is only good for the current native call, so a global one keeps
            // the object for later calls.
            encoder = method.env->NewGlobalRef(made);
            method.env->DeleteLocalRef(made);
        }
    });
}

EncoderJNI::~EncoderJNI()
{
    if (JNIEnv* env = Java::env())
        env->DeleteGlobalRef(encoder);
}

void EncoderJNI::startRecording(const std::string& path)
{
    const zu::JavaArgument text(path);
    invoke(encoderMethod("startRecording", "(Ljava/lang/String;)V"), "void Encoder.startRecording(String)",
           [&](const JavaMethod& method) { method.env->CallVoidMethod(encoder, method.methodId, text.value.l); });
}

void EncoderJNI::stopRecording()
{
    invoke(encoderMethod("stopRecording", "()V"), "void Encoder.stopRecording()",
           [&](const JavaMethod& method) { method.env->CallVoidMethod(encoder, method.methodId); });
}

void EncoderJNI::writeFrame(int milliseconds, const unsigned char* bytes, int length)
{
    invoke(encoderMethod("writeFrame", "(J[B)V"), "void Encoder.captureFrame(int, byte[])",
           [&](const JavaMethod& method) {
               jbyteArray array = method.env->NewByteArray(length);
               // A failed allocation leaves a Java exception pending, which invoke turns into a
               // C++ one.
               if (!array)
                   return;
               // The bytes are copied, so the buffer must hold length of them but is free again on
               // return.
               method.env->SetByteArrayRegion(array, 0, length, reinterpret_cast<const jbyte*>(bytes));
               method.env->CallVoidMethod(encoder, method.methodId, jlong(milliseconds), array);
               // Without this, the arrays of many frames could pile up until control returns to
               // Java.
               method.env->DeleteLocalRef(array);
           });
}

int EncoderJNI::getColorFormat()
{
    int format = 0;
    invoke(encoderMethod("getColorFormat", "()I"), "int Encoder.getColorFormat()",
           [&](const JavaMethod& method) { format = method.env->CallIntMethod(encoder, method.methodId); });
    return format;
}
