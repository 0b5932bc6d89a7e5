/*
 * Runs Java helper classes in a real Java machine and checks what reaches the native side: an
 * answer that arrives by callback and a camera picture that arrives as a texture. It is built only
 * where the jar is defined, and its tests are skipped if the machine does not start.
 */
#ifdef BOOK_DEVICE_JAR

#include "GlFixture.h"
#include "platform/java/Java.h"

#include <GLES2/gl2.h>

namespace {

int answers = 0;

} // namespace

// Java finds this function by its name, which spells out package, class and method, so it needs C
// linkage and must be renamed together with the Java side.
extern "C" JNIEXPORT void JNICALL Java_com_brightmoss_util_VolumeChecker_volumeCallback(JNIEnv*, jclass, jboolean)
{
    answers++;
}

namespace pelio2d {
namespace {

struct JavaHelper : GlFixture {
    void SetUp() override
    {
        if (!Java::start(BOOK_DEVICE_JAR, {{"java.awt.headless", "true"}}))
            GTEST_SKIP() << "no Java machine";
    }
};

TEST_F(JavaHelper, AnswersComeWithTheNextFrame)
{
    const auto ask = Java::findStatic("com/brightmoss/pelio2d/Pelio2dHelperExt", "isMuteHWButton", "()V");
    ASSERT_TRUE(ask);
    ask->env->CallStaticVoidMethod(ask->classId, ask->methodId);
    EXPECT_FALSE(Java::clearException("isMuteHWButton"));
    // The call itself must not answer; the callback waits until the director runs a frame.
    EXPECT_EQ(answers, 0);
    director.runFrame();
    EXPECT_EQ(answers, 1);
}

TEST_F(JavaHelper, TheCameraShowsItsPicture)
{
    const char* const camera = "com/brightmoss/camera/CameraCaptureImpl";
    const auto make = Java::findMethod(camera, "<init>", "()V");
    const auto name = Java::findMethod(camera, "getTextureName", "()J");
    ASSERT_TRUE(make && name);
    // A constructor is looked up as a method named "<init>", but is called through NewObject.
    const jobject object = make->env->NewObject(make->classId, make->methodId);
    const auto texture = GLuint(name->env->CallLongMethod(object, name->methodId));
    ASSERT_FALSE(Java::clearException("getTextureName"));

    Ref<Texture> wrapped = Ref<Texture>::adopt(new Texture);
    // Borrowed leaves the texture to the camera object, which deletes it in cleanup below; the
    // wrapper must not delete it as well.
    wrapped->wrap(texture, 320, 240, Texture::Name::Borrowed);
    // Centred at (160, 120), the picture of 320 by 240 has its lower left corner at the origin, so
    // (5, 235) is near the top and (160, 5) near the bottom.
    add(Sprite::create(wrapped), 160, 120);
    director.runFrame();
    EXPECT_EQ(host.colourAt(5, 235), ByteColour(0xe8, 0xb4, 0x8a, 255)) << "the wall behind somebody";
    EXPECT_EQ(host.colourAt(160, 5), ByteColour(0xb0, 0x47, 0x2f, 255)) << "a coat, at the lower edge";

    EXPECT_TRUE(glIsTexture(texture));
    const auto end = Java::findMethod(camera, "cleanup", "()V");
    end->env->CallVoidMethod(object, end->methodId);
    EXPECT_FALSE(Java::clearException("cleanup"));
    EXPECT_FALSE(glIsTexture(texture));
}

} // namespace
} // namespace pelio2d

#endif
