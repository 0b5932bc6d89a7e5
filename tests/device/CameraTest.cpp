#include "DeviceFixture.h"
#include "device/CameraCapture.h"
#include "device/CameraManager.h"

#include <cstdlib>

extern "C" void Java_com_brightmoss_camera_CameraEventHandlerBridge_callSuccess(JNIEnv*, jclass, jbyteArray, jint,
                                                                                jint);

namespace zu {
namespace {

using testing::ElementsAre;

struct Photos : JavaFixture {
    void receive()
    {
        CameraManager::shared()->setSuccessEvent(&target, [this](CameraManager::Photo photo) {
            received.push_back({photo.pixels, photo.pixels + photo.width * photo.height * 4});
            std::free(photo.pixels);
        });
    }

    pelio2d::Object target;
    std::vector<std::vector<unsigned char>> received;
};

TEST_F(Photos, reachTheReceiverPixelByPixel)
{
    receive();
    for (const size_t count : {1, 2}) {
        CameraManager::shared()->showCameraView(0, 0, 2, 1, 0, "");
        EXPECT_TRUE(framesUntil([&] { return received.size() == count; }));
    }
    EXPECT_THAT(received.back(), ElementsAre(255, 0, 0, 255, 0, 0, 255, 255));
}

TEST_F(Photos, areDroppedWhenTheirSizeIsWrongOrNobodyWantsThem)
{
    receive();
    JNIEnv* env = pelio2d::Java::env();
    jbyteArray array = env->NewByteArray(16);
    const auto deliver = [&](jint width, jint height) {
        Java_com_brightmoss_camera_CameraEventHandlerBridge_callSuccess(env, nullptr, array, width, height);
        return received.size();
    };
    EXPECT_EQ(deliver(3, 2), 0u);
    EXPECT_EQ(deliver(-2, -2), 0u);
    EXPECT_EQ(deliver(1 << 16, 1 << 16), 0u);
    EXPECT_EQ(deliver(2, 2), 1u);
    CameraManager::shared()->setSuccessEvent(nullptr, [](auto) { FAIL() << "nobody registered"; });
    deliver(2, 2);
    env->DeleteLocalRef(array);
}

TEST_F(JavaFixture, theLiveCameraRunsWhileSomebodyUsesIt)
{
    const desktop::HeadlessHost host{desktop::HostOptions()};
    pelio2d::Director::shared().setView(pelio2d::View::create("test"));

    JavaVM* const machine = pelio2d::Java::vm();
    pelio2d::Java::setVm(nullptr);
    EXPECT_THROW(CameraCapture(), std::runtime_error);
    pelio2d::Java::setVm(machine);
    CameraCapture::release();

    std::vector<bool> answers;
    const auto answer = [&](bool saved) { answers.push_back(saved); };
    CameraCapture::takePhoto(4, 4, 0, 0, 1, 1, answer);
    EXPECT_THAT(answers, ElementsAre(false));
    EXPECT_EQ(CameraCapture::getTextureName(), -1);
    {
        const CameraCapture first;
        CameraCapture::retain();
        CameraCapture::release();
        EXPECT_GT(CameraCapture::getTextureName(), 0);
        EXPECT_EQ(CameraCapture::getWidth(), 320);
        EXPECT_TRUE(CameraCapture::isBackCamera());
        CameraCapture::switchCamera();
        EXPECT_TRUE(CameraCapture::isFrontCamera());
        takeCalls();
        CameraCapture::takePhoto(4, 3, 0, 0.5f, 1, 0.5f, answer);
        EXPECT_EQ(takeCalls(), "CameraCaptureImpl.takePhoto(4, 3, 0.0, 0.5, 1.0, 0.5)\n");
        EXPECT_TRUE(framesUntil([&] { return answers.size() == 2; }));
        EXPECT_TRUE(answers.back());
    }
    EXPECT_EQ(takeCalls(), "CameraCaptureImpl.cleanup()\n");
    EXPECT_EQ(CameraCapture::getWidth(), 0);
}

TEST_F(DeviceFixture, aPictureIsCutWithinItsEdges)
{
    // Each pixel's red is its number.
    std::vector<unsigned char> pixels;
    for (unsigned char i = 0; i < 16; i++)
        pixels.insert(pixels.end(), {i, 0, 0, 255});
    pelio2d::Image picture;
    picture.setPixels(pixels.data(), 4, 4, false);
    const std::string source = folder + "/writable/source.png", cut = folder + "/writable/cut.png";
    ASSERT_TRUE(picture.save(source));

    const std::tuple<float, float, float, float, bool, std::vector<int>> cases[] = {
        {0, 0, 1, 1, false, {0, 2, 8, 10}},          {0, 0, 1, 1, true, {15, 13, 7, 5}},
        {0.5f, 0.5f, 1, 1, false, {10, 11, 14, 15}}, {-3, -3, 5, 5, false, {0, 3, 12, 15}},
        {1, 0, 0, 1, false, {3, 2, 11, 10}},
    };
    for (const auto& [left, top, right, bottom, turned, expected] : cases) {
        EXPECT_TRUE(cropImage(source, cut, 2, 2, left, top, right, bottom, turned));
        pelio2d::Image result;
        ASSERT_TRUE(result.load(cut));
        std::vector<int> reds;
        for (int i = 0; i < 4; i++)
            reds.push_back(result.pixels()[i * pelio2d::bytesPerPixel(result.format())]);
        EXPECT_EQ(reds, expected) << "from " << left << " to " << right;
    }
    EXPECT_THROW(cropImage(folder + "/none.png", cut, 2, 2, 0, 0, 1, 1, false), std::runtime_error);
    EXPECT_THROW(cropImage(source, cut, 0, 2, 0, 0, 1, 1, false), std::runtime_error);
}

} // namespace
} // namespace zu
