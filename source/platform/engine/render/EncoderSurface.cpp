// The input surface of the desktop's video encoder. Java has no GL there, so its class ScreenRecord borrows a
// framebuffer through these native methods, on the GL thread.

#include "platform/engine/base/Ref.h"
#include "platform/engine/render/RenderTexture.h"

#include <jni.h>

using namespace pelio2d;

namespace {

struct Surface {
    Ref<Texture> texture;
    /// Lives for one frame, so a lost context does not concern it.
    GLuint framebuffer = 0;
    GLint formerFramebuffer = 0;
};

Surface& surface = *new Surface;

} // namespace

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_screenrecord_ScreenRecord_bindSurface(JNIEnv*, jclass, jint width,
                                                                                            jint height)
{
    if (!surface.texture) {
        const RenderTexture* made = RenderTexture::create(width, height);
        if (!made)
            return;
        surface.texture = made->texture();
    }
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &surface.formerFramebuffer);
    glGenFramebuffers(1, &surface.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, surface.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, surface.texture->glName(), 0);
}

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_screenrecord_ScreenRecord_unbindSurface(JNIEnv* env, jclass,
                                                                                              jobject pixelsOrNull)
{
    if (!surface.framebuffer)
        return;
    const int width = surface.texture->pixelWidth(), height = surface.texture->pixelHeight();
    if (pixelsOrNull && env->GetDirectBufferCapacity(pixelsOrNull) >= jlong(width) * height * 4)
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, env->GetDirectBufferAddress(pixelsOrNull));
    glBindFramebuffer(GL_FRAMEBUFFER, surface.formerFramebuffer);
    glDeleteFramebuffers(1, &surface.framebuffer);
    surface.framebuffer = 0;
}

extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_screenrecord_ScreenRecord_releaseSurface(JNIEnv*, jclass)
{
    surface.texture = nullptr;
}
