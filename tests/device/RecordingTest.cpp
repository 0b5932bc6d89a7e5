/*
 * Records a small moving scene through the real encoder and then reads the film back with ffprobe
 * and ffmpeg, so the checks rest on decoded pixels and frame counts and not on what the recorder
 * says of itself. The scene has a bright colour in each place of interest, which lets a single
 * point tell whether the picture is upright, shifted or late. The last tests leave the scene out
 * and feed the encoder and the colour conversion directly.
 */
#include "DeviceFixture.h"
#include "core/DataStorage.h"
#include "core/SettingsKeys.h"
#include "device/recording/EncoderJNI.h"
#include "device/recording/RecordableNode.h"
#include "device/recording/Yuv.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/Scene.h"
#include "support/CommandOutput.h"

namespace zu {
namespace {

using namespace pelio2d;
using support::outputOf;
using testing::ElementsAre;
using testing::IsEmpty;
using Bytes = std::vector<unsigned char>;
using Yuv = DeviceFixture;

class Recording : public JavaFixture {
protected:
    static constexpr int width = 320, height = 180;

    void SetUp() override
    {
        // GTEST_SKIP returns from SetUp at once, so the Java side is not set up when the films
        // could not be examined anyway.
        if (outputOf("command -v ffmpeg").empty())
            GTEST_SKIP() << "no ffmpeg";
        JavaFixture::SetUp();
        // Recordings are named without folder or ending; with this path "film" becomes the file
        // that the member film points to.
        TempData[keys::writablePath] = files.writable;
        director.setView(View::create("recording"));
    }

    /// Red above black, and a green square that moves along the lower edge.
    RecordableNode* showScene(const Size& size = {width, height})
    {
        Scene* scene = Scene::create();
        RecordableNode* node = RecordableNode::create(size);
        Node *sky = ColourLayer::create({255, 0, 0, 255}, {width, height / 2}),
             *square = ColourLayer::create({0, 255, 0, 255}, {40, 40});
        sky->setPositionY(height / 2);
        square->runAction(MoveBy::create(2, {width - 40, 0}));
        node->addChild(sky);
        node->addChild(square);
        // Away from the origin, so that a film taken from the screen's corner instead of the
        // node's would show the wrong colours.
        node->setPosition(100, 100);
        scene->addChild(node);
        director.replaceScene(scene);
        host.frames(1);
        return node;
    }

    double probe(const std::string& entry) const
    {
        // std::stod throws when ffprobe prints no number, so a missing or broken film fails the
        // test here.
        return std::stod(outputOf("ffprobe -v error -of csv=p=0 -show_entries stream=" + entry + " '" + film + "'"));
    }

    /// Which of red, green and blue are bright at this point of a frame; y is up.
    std::string colourAt(int frame, int x, int y) const
    {
        const std::string pixels = outputOf("ffmpeg -v error -i '" + film + "' -vf 'select=eq(n\\," +
                                            std::to_string(frame) + ")' -frames:v 1 -f rawvideo -pix_fmt rgb24 -");
        std::string bright;
        // The raw picture has three bytes per pixel and starts with the top row, hence the turned
        // y: the point (160, 150) lies in row 29, at byte (29 * 320 + 160) * 3 = 28320. The limit
        // of 230 leaves room for losses in compression, and at() throws if the frame does not
        // exist.
        for (int part = 0; part < 3; part++)
            if (uint8_t(pixels.at(((height - 1 - y) * width + x) * 3 + part)) > 230)
                bright += "rgb"[part];
        return bright;
    }

    desktop::HeadlessHost host{desktop::HostOptions{width, height, 160, "en", files.package, files.writable, ""}};
    pelio2d::Director& director = pelio2d::Director::shared();
    const std::string film = files.writable + "film.mp4";
};

TEST_F(Recording, TheFilmShowsTheSceneUprightWithoutThePause)
{
    RecordableNode* node = showScene();
    node->startRecording("film");
    // Of the 60 + 60 frames outside the pause every second one is filmed, which gives 60 in two
    // seconds. By the end the square has finished its two-second way and covers x from 280 to 320.
    host.frames(60);
    node->pauseRecording();
    host.frames(30);
    node->resumeRecording();
    host.frames(60);
    const Image screen = host.picture();
    bool written = false;
    node->stopRecording([&](bool result) { written = result; });
    host.frames(1);

    ASSERT_TRUE(written) << log.text();
    EXPECT_EQ(probe("nb_frames"), 60);
    EXPECT_NEAR(probe("duration"), 2, 0.05);
    EXPECT_EQ(colourAt(0, 160, 150), "r");
    EXPECT_EQ(colourAt(0, 25, 20), "g");
    EXPECT_EQ(colourAt(59, 25, 20), "");
    EXPECT_EQ(colourAt(59, 300, 20), "g");
    // The screen shows the same while recording as afterwards.
    const auto skyOnScreen = [](const Image& picture) { return picture.rgba()[((height - 56) * width + 60) * 4]; };
    EXPECT_EQ(skyOnScreen(screen), 255);
    EXPECT_EQ(skyOnScreen(host.picture()), 255);
    EXPECT_THAT(log.failures(), IsEmpty());
}

TEST_F(Recording, ANodeThatLiesOnTheScreensPixelsIsShownInItsPlace)
{
    RecordableNode* node = showScene();
    // The size of one screen pixel in window units. Scaled by it, the node's units fall exactly on
    // pixels, and the picture can be compared byte by byte without blurred edges.
    const Vec2 pixel(director.windowSize().width / width, director.windowSize().height / height);
    node->setScaleX(pixel.x);
    node->setScaleY(pixel.y);
    node->setPosition(30 * pixel.x, -20 * pixel.y);
    // A moving square would make the two pictures differ for a reason that has nothing to do with
    // recording.
    node->getChildren().back()->stopActions();
    host.frames(1);
    const Bytes before = host.picture().rgba();
    node->startRecording("film");
    host.frames(2);
    EXPECT_TRUE(host.picture().rgba() == before);
    node->cancelRecording();
    EXPECT_THAT(log.failures(), IsEmpty());
}

TEST_F(Recording, OfANodeHalfAsHighAsTheScreenTheMiddleHalfIsFilmed)
{
    RecordableNode* node = showScene({width, height / 2});
    Node* square = node->getChildren().back();
    square->stopActions();
    // The filmed half runs from x 80 to 240 and is stretched to the full width of 320. The square
    // from 80 to 120 therefore fills the film from 0 to 80: film x 10 shows node x 85, which is
    // green, and film x 100 shows 130, which is beyond it.
    square->setPositionX(width / 4);
    node->startRecording("film");
    host.frames(2);
    node->cancelRecording();
    // The film has half the height too, so its rows lie higher by that.
    EXPECT_EQ(colourAt(0, 10, height / 2 + 20), "g");
    EXPECT_EQ(colourAt(0, 100, height / 2 + 20), "");
}

TEST_F(Recording, AFilmWhoseNodeIsGoneIsCompletedAtShutdown)
{
    showScene()->startRecording("film");
    host.frames(10);
    // Takes the node away in the middle of recording. The film must stay open without it, so that
    // finishOpenFilm() can still complete the file with the 5 frames taken from the first 10.
    director.replaceScene(Scene::create());
    host.frames(1);
    ScreenRecorder::finishOpenFilm();
    EXPECT_EQ(probe("nb_frames"), 5);
}

TEST_F(Recording, AFileThatCannotBeWrittenIsReportedAndTheBookGoesOn)
{
    RecordableNode* node = showScene();
    // A folder stands where the film should go, so opening the file fails although its parent
    // exists; the other name fails because its parent is missing.
    std::filesystem::create_directory(files.writable + "folder.mp4");
    for (const char* name : {"missing/film", "folder"}) {
        log.clear();
        node->startRecording(name);
        host.frames(4);
        // Starts as true, so that a callback that is never called fails the test too.
        bool written = true;
        node->stopRecording([&](bool result) { written = result; });
        EXPECT_FALSE(written) << name;
        EXPECT_TRUE(log.contains("The screen cannot be recorded")) << name;
    }
}

TEST_F(Recording, TheEncoderMakesAFilmOfConvertedFrames)
{
    Bytes blue(width * height * 4), frame(yuv420p_size(width, height));
    for (size_t at = 2; at < blue.size(); at += 4)
        blue[at] = 255;
    ASSERT_TRUE(rgba8888_to_yuv420p(frame.data(), blue.data(), width, height));
    EncoderJNI encoder(width, height);
    encoder.startRecording(film);
    // The repeated time is intended: a frame with the same time as the last must neither be
    // refused nor dropped, and the film has three.
    for (const int time : {0, 40, 40})
        encoder.writeFrame(time, frame.data(), frame.size());
    // A buffer of the wrong size is refused with an exception, but the film that is already open
    // can still be finished.
    EXPECT_THROW(encoder.writeFrame(80, frame.data(), 5), std::runtime_error);
    encoder.stopRecording();

    EXPECT_EQ(encoder.getColorFormat(), 19);
    EXPECT_EQ(probe("nb_frames"), 3);
    EXPECT_EQ(colourAt(1, 10, 10), "b");
}

TEST_F(Recording, ManyFilmsTakeNoMoreMemoryThanAFew)
{
    constexpr int megabyte = 1 << 20, wide = 1920, high = 1080;
    const auto residentMegabytes = [] {
        long all = 0, resident = 0;
        // The second number in statm is the resident memory in pages.
        std::ifstream("/proc/self/statm") >> all >> resident;
        return resident * sysconf(_SC_PAGESIZE) / megabyte;
    };
    const Bytes frame(yuv420p_size(wide, high));
    EncoderJNI encoder(wide, high);
    const auto makeFilms = [&](int count) {
        while (count--) {
            encoder.startRecording(film);
            encoder.writeFrame(0, frame.data(), frame.size());
            encoder.stopRecording();
        }
    };
    // The first films fill caches and pools that are kept for good. Measured after them, twelve
    // films that kept their 9 MB would add about 108 MB, far above the limit of 30.
    makeFilms(3);
    const long before = residentMegabytes();
    makeFilms(12);
    EXPECT_LT(residentMegabytes() - before, 30) << "each film has buffers of 9 MB";
}

TEST_F(Yuv, LayoutsDifferInTheOrderOfColoursAndOddSizesAreRefused)
{
    Bytes pixels(4 * 2 * 4, 255), frame(yuv420sp_size(4, 2));
    // Makes the first of the eight pixels red and leaves the others white. The eight brightness
    // values come first, then one pair of colour values for each block of 2 x 2. The red block
    // yields the full 90 and 239 of red although three of its pixels are white, so one pixel
    // speaks for the block. The planar layout gives 90, 128, 239, 128, the other one alternates.
    pixels[1] = pixels[2] = 0;
    ASSERT_TRUE(rgba8888_to_yuv420p(frame.data(), pixels.data(), 4, 2));
    EXPECT_EQ(frame, (Bytes{81, 235, 235, 235, 235, 235, 235, 235, 90, 128, 239, 128}));
    ASSERT_TRUE(rgba8888_to_yuv420sp(frame.data(), pixels.data(), 4, 2));
    EXPECT_THAT(Bytes(frame.begin() + 8, frame.end()), ElementsAre(90, 239, 128, 128));
    EXPECT_FALSE(rgba8888_to_yuv420p(frame.data(), pixels.data(), 3, 2));
    EXPECT_FALSE(rgba8888_to_yuv420sp(frame.data(), pixels.data(), 4, 1));
}

} // namespace
} // namespace zu
