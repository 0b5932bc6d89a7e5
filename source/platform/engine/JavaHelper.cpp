/*
 * Lets Java run tasks on the GL thread and put pixels into GL textures. A task is queued with the
 * director and run later; a texture is filled at once, so that call needs the GL context current
 * on its thread.
 */
#include "platform/engine/Callback.h"
#include "platform/engine/Director.h"
#include "platform/engine/GlRecord.h"
#include "platform/java/Java.h"

#include <GLES2/gl2.h>
#include <vector>

using namespace pelio2d;

/// The native half of the platform's Java helper. The linker is told to keep it, since only Java calls it.

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHelper_onGlThread(JNIEnv* env, jclass,
                                                                                       jobject task)
{
    // The local reference ends with this call, while the task runs later.
    jobject kept = env->NewGlobalRef(task);
    Director::shared().runOnGlThread([kept] {
        if (const auto run = Java::findMethod("java/lang/Runnable", "run", "()V")) {
            run->env->CallVoidMethod(kept, run->methodId);
            // A pending exception would forbid most further JNI calls, such as those of the next
            // task.
            Java::clearException("a task of the Java side");
        }
        // An env belongs to one thread, so the outer one cannot be used here. The reference is
        // deleted even when run() was not found.
        if (JNIEnv* here = Java::env())
            here->DeleteGlobalRef(kept);
    });
}

extern "C" JNIEXPORT jlong JNICALL Java_com_brightmoss_pelio2d_Pelio2dHelper_putTexture(JNIEnv* env, jclass, jlong name,
                                                                                        jbyteArray pixels, jint width,
                                                                                        jint height)
{
    // Counted in 64 bits: 40000 by 40000 pixels need 6400000000 bytes, too many for a jint. Bad
    // input leaves the texture as it is and returns its name.
    if (width <= 0 || height <= 0 || env->GetArrayLength(pixels) < jlong(width) * height * 4)
        return name;
    std::vector<jbyte> bytes(size_t(width) * size_t(height) * 4);
    env->GetByteArrayRegion(pixels, 0, jsize(bytes.size()), bytes.data());

    GLuint texture = GLuint(name);
    const bool isNew = texture == 0;
    if (isNew)
        texture = GlRecord::shared().makeTexture();
    GlRecord::shared().bindTexture(texture);
    if (isNew) {
        // The default filter expects mipmaps, and without them the texture would be incomplete.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    }
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, bytes.data());
    return texture;
}
