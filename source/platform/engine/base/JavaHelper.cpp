#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/Texture.h"
#include "platform/java/Java.h"

#include <map>
#include <vector>

using namespace pelio2d;

/// The native half of the platform's Java helper. The linker is told to keep it, since only Java calls it.

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_pelio2d_Pelio2dHelper_onGlThread(JNIEnv* env, jclass,
                                                                                       jobject task)
{
    jobject kept = env->NewGlobalRef(task);
    Director::shared().runOnGlThread([kept] {
        if (const auto run = Java::findMethod("java/lang/Runnable", "run", "()V")) {
            run->env->CallVoidMethod(kept, run->methodId);
            Java::clearException("a task of the Java side");
        }
        if (JNIEnv* here = Java::env())
            here->DeleteGlobalRef(kept);
    });
}

/// The textures of the Java side, by the names that it knows them by. They outlive a lost context, in which names may
/// pass to others.
static std::map<jlong, Ref<Texture>>& javaTextures()
{
    static auto& textures = *new std::map<jlong, Ref<Texture>>;
    return textures;
}

extern "C" JNIEXPORT jlong JNICALL Java_com_brightmoss_pelio2d_Pelio2dHelper_putTexture(JNIEnv* env, jclass, jlong name,
                                                                                        jbyteArray pixels, jint width,
                                                                                        jint height)
{
    Ref<Texture> texture = std::exchange(javaTextures()[name], nullptr);
    javaTextures().erase(name);
    if (width <= 0 || height <= 0 || env->GetArrayLength(pixels) < jlong(width) * height * 4)
        return 0;
    std::vector<jbyte> bytes(size_t(width) * size_t(height) * 4);
    env->GetByteArrayRegion(pixels, 0, jsize(bytes.size()), bytes.data());

    if (!texture)
        texture = Ref<Texture>::adopt(new Texture);
    if (!texture->initWithData(bytes.data(), PixelFormat::Rgba8888, width, height, Size(width, height)))
        return 0;
    javaTextures()[texture->glName()] = texture;
    return texture->glName();
}
