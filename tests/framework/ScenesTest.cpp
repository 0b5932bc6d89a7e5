/*
 * Checks the scenes and helpers around a book: introduction, captions, diploma, scene import and
 * the recorder that turns touches into test code. Input files are written into a temporary
 * package, then the tests tap, press keys and let frames pass, and look for nodes by name or type.
 * Several answers arrive a fixed number of frames after their request, so the frame counts between
 * the checks are part of what is tested. The log serves as evidence too, both for expected
 * complaints and for their number.
 */
#include "device/NativeManager.h"
#include "network/json/Error.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/package/UserDefaults.h"
#include "screens/framework/DataLoader.h"
#include "screens/framework/DiplomaScene.h"
#include "screens/framework/IntroDialog.h"
#include "screens/framework/Subtitle.h"
#include "screens/framework/TestRecorder.h"
#include "services/accounts/AccountFiles.h"
#include "support/BookFixture.h"
#include "ui/dialogs/AlertDialog2.h"
#include "ui/dialogs/ParentalLock.h"

#include <filesystem>

namespace zu {
namespace {

using namespace pelio2d;
using desktop::findNode;

class FrameworkScenes : public support::BookFixture {
protected:
    void SetUp() override { start("en", support::smallTablet); }

    // Gives the page back weakly, so that a caller can see whether it still lives. On return the
    // picture is on disk, but the library's answer has yet to be handled.
    WeakRef<DiplomaScene> showDiplomaAndTakePhoto()
    {
        director.replaceScene(DiplomaScene::scene({}));
        frames(2);
        tap("photo");
        EXPECT_TRUE(runUntil([&] { return std::filesystem::exists(files.writable + "screenshot.png"); }));
        // The capture answers. Without Java the library does so in the next frame, and the dialog in the one after.
        frames(1);
        return find<DiplomaScene>();
    }
};

TEST_F(FrameworkScenes, TheIntroductionAppearsLateAndClosesOnceFromItsLastSlide)
{
    int closed = 0;
    const Ref<IntroDialog> intro = IntroDialog::show(scene, {}, [&](Object*) { closed++; });
    seconds(1.1);
    EXPECT_FALSE(intro->isVisible());
    seconds(0.2);
    // Next, back, next, next leads from the first slide to the third. The tap at the left edge
    // before each button must not close the introduction on the way.
    for (const char* button : {"intro-next", "intro-back", "intro-next", "intro-next"}) {
        tap(Vec2(20, 400));
        tap(button);
        seconds(0.3);
    }
    EXPECT_EQ(closed, 0);
    tap(Vec2(20, 400));
    // The tap above has closed the introduction from its last slide. Dismissing it again must not
    // call back a second time. The Ref keeps the object valid for this.
    intro->dismiss();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(intro->getParent());
}

TEST_F(FrameworkScenes, TheGateAboveTheIntroductionGetsTheKeys)
{
    const Ref<IntroDialog> intro = IntroDialog::show(scene, {}, {});
    seconds(1.3);
    for (int turn = 0; turn < 2; turn++) {
        tap("intro-next");
        seconds(0.3);
    }
    tap("intro-companion");
    ASSERT_TRUE(find<ParentalLock>());
    // The first Back belongs to the gate on top. With the gate gone, the second reaches the
    // introduction, which stays open.
    key(KeyCode::Back);
    EXPECT_FALSE(find<ParentalLock>());
    key(KeyCode::Back);
    EXPECT_TRUE(intro->getParent());
}

TEST_F(FrameworkScenes, LaterRunsAnnounceEachNewerBuildOnce)
{
    PersistentData["gameIntroShowed"] = true;
    files.put("zuother/versions.txt", "zulib: 3\r\nbuild: 12\r\nbuild: 13\r\n");
    // The order of the rows matters. The file lists builds 12 and 13, so 0, 13 and 12 are nothing
    // new. Build 14 is announced, and its second row stays quiet because the first was remembered.
    for (const auto& [build, announced] : {std::pair{0, false}, {13, false}, {12, false}, {14, true}, {14, false}}) {
        UserDefaults::setInt("currentBuildNumber", build);
        EXPECT_FALSE(IntroDialog::show(scene, {}, {}));
        EXPECT_EQ(find<AlertDialog2>() != nullptr, announced) << build;
        // Takes away the alert of this round, which the next one would otherwise find.
        scene->removeAllChildren();
    }
}

TEST_F(FrameworkScenes, CaptionsFollowInWholeSecondsAndLeaveWithTheirLayer)
{
    // The second block has no time line. The third ends before it starts, at 60 s against 65 s,
    // and its caption is shown all the same.
    files.put("a.srt", "1\r\n00:00:10,000 --> 00:00:11,900\r\none\r\nignored\r\n\r\n\r\n2\r\nno text\r\n\r\n"
                       "3\r\n00:01:05,000 --> 00:01:00,000\r\ntwo");
    Node* layer = place(*scene, subtitle::create("a.srt", scene), {});
    seconds(1);
    EXPECT_TRUE(findNode("one"));
    seconds(0.5);
    // From 10 to 11.9 s counts as one second, because fractions are dropped. With 1.9 s the first
    // caption would still be up after 1.5 s. The start time of 10 s is not waited for.
    EXPECT_TRUE(!findNode("one") && findNode("two"));
    layer->removeFromParent();
    EXPECT_FALSE(findNode("two"));
    EXPECT_EQ(log.failures().size(), 1u);
}

TEST_F(FrameworkScenes, ASceneExportBecomesRecords)
{
    const auto parse = [&](const std::string& children) {
        files.put("scene.json", R"({"Content": {"Content": {"ObjectData": {"Children": [)" + children + "]}}}}");
        return DataLoader::parseJsonFile("scene.json");
    };
    // Shared by the complete records below. The hidden sprite goes without these fields, which
    // shows that it is skipped before they are read.
    const std::string placed = R"("Position": {"X": 1, "Y": 2.5}, "Scale": {"ScaleX": 1, "ScaleY": 1}, "Name": "n")";
    const ::DataResult result = parse(
        R"({"ctype": "SpriteObjectData", "VisibleForFrame": false},
           {"ctype": "SpriteObjectData", "FileData": {"Path": "a"}, "AnchorPoint": {}, "CColor": {"R": 300, "G": 0, "B": 0}, )" +
        placed +
        R"(}, {"ctype": "SingleNodeObjectData", "UserData": "type: DELAY_TOUCH; odd; path: b c; delay: 2;", )" +
        placed + R"(}, {"ctype": "SingleNodeObjectData", "UserData": "delay: 1", )" + placed + "}");

    ASSERT_EQ(result.staticObjects.size(), 1u);
    // The red value of 300 wraps around in a byte: 300 - 256 = 44.
    EXPECT_EQ(result.staticObjects[0].colour, RgbColour(44, 0, 0));
    EXPECT_EQ(result.staticObjects[0].userValue, 5);
    ASSERT_EQ(result.delayTouch.size(), 1u);
    // Blanks inside a value are removed, and the entry "odd", which has no colon, does not disturb
    // its neighbours.
    EXPECT_EQ(result.delayTouch[0].path, "bc");
    EXPECT_EQ(result.delayTouch[0].delay, 2);
    EXPECT_TRUE(result.idle.empty() && log.contains("Animation Object n without type"));
    // A visible sprite without its fields is an error for the whole file, unlike the node without
    // a type above, which is logged and left out.
    EXPECT_THROW(parse(R"({"ctype": "SpriteObjectData"})"), json::key_error);
    EXPECT_EQ(DataLoader::parseIntervals("1,,2,3").size(), 1u);
}

TEST_F(FrameworkScenes, TheDiplomaCountsAgeFromTheBirthday)
{
    std::tm today{};
    // std::tm counts years from 1900 and months from zero, so this is 15 June 2030.
    today.tm_year = 2030 - 1900;
    today.tm_mon = 5;
    today.tm_mday = 15;
    // The tenth year is complete on the birthday itself and not a day earlier. An age below one, a
    // missing date and an unreadable one all leave the bare name.
    const std::map<std::string, std::string> labels{{"2020-06-15", "Nur, 10 years"},
                                                    {"2020-06-16", "Nur, 9 years"},
                                                    {"2030-01-01", "Nur"},
                                                    {"", "Nur"},
                                                    {"soon", "Nur"}};
    for (const auto& [birthDay, label] : labels)
        EXPECT_EQ(DiplomaScene::nameAndAge("Nur", birthDay, today), label);
}

TEST_F(FrameworkScenes, TheDiplomaNamesTheChildAndHidesItsButtonsUntilThePhotoIsAcknowledged)
{
    support::writeFile(accountFilePath(Shared::getLoginEmail()),
                       R"({"children": [{"uuid": "1", "name": "Nur", "avatarId": 3}]})");
    Shared::setSelectedProfileId("1");
    showDiplomaAndTakePhoto();
    EXPECT_TRUE(findNode("Nur"));
    // This frame brings the library's answer and the next one the dialog's. The buttons return
    // after the second, so checking them here shows that they wait for it.
    frames(1);
    EXPECT_TRUE(log.contains("photo not saved"));
    EXPECT_FALSE(findNode("photo"));
    frames(1);
    EXPECT_TRUE(findNode("photo"));
}

TEST_F(FrameworkScenes, ADiplomaWithoutDataThatWasLeftLivesUntilTheLibraryHasAnswered)
{
    files.remove("zulists/DiplomaData.plist");
    const WeakRef<DiplomaScene> page = showDiplomaAndTakePhoto();
    // The page leaves the stage while an answer is outstanding. It must live long enough to
    // receive it, as the log shows, and then be released.
    director.replaceScene(Scene::create());
    frames(2);
    EXPECT_TRUE(log.contains("photo not saved"));
    EXPECT_FALSE(page.lock());
}

TEST_F(FrameworkScenes, TheTestRecorderWritesTapsSwipesAndScreenshots)
{
    static std::chrono::system_clock::time_point clock;
    // Keeps the real clock for later and puts in one that stands still until a gesture moves it.
    const auto realClock = std::exchange(StopWatch::now, [] { return clock; });
    const Ref<TestRecorder> recorder = TestRecorder::create();
    const Ref<TouchListener> listener = TouchListener::create();
    listener->began = [&](Touch& touch, Event& event) { return recorder->plTouchBegan(touch, event); };
    listener->ended = [&](Touch& touch, Event& event) { recorder->plTouchEnded(touch, event); };
    director.events().add(listener, scene.get());
    const auto gesture = [&](int fingers, float distance) {
        // Moving the clock before the touches gives each gesture its own pause, which the recorder
        // writes as waitFor(51).
        clock += std::chrono::milliseconds(51);
        // Every finger goes down before the first one lifts, so that three of them make one
        // gesture.
        for (int finger = 0; finger < fingers; finger++)
            touch(TouchPhase::Began, {100.5f, 700.5f}, finger);
        for (int finger = 0; finger < fingers; finger++)
            touch(TouchPhase::Ended, {100.5f + distance, 700.5f}, finger);
    };
    // Thirty points still make a tap, recorded where it ended: 100.5 + 30 is written as 130. One
    // point more makes a swipe, and three fingers ask for a screenshot.
    gesture(1, 30);
    gesture(3, 0);
    gesture(1, 31);
    StopWatch::now = realClock;
    director.events().remove(listener);

    const std::string header = TestRecorder::getTestHeader(), wait = "TestSupport.waitFor(51);\n";
    EXPECT_EQ(std::count(header.begin(), header.end(), '\n'), 45);
    EXPECT_EQ(support::readFile(files.writable + "RecordedTest2.java"),
              header + wait + "TestSupport.tapOn(driver, 130, 68);\n" + wait +
                  "TestSupport.takeScreenshot(driver, gameName, testName);\n" + wait +
                  "TestSupport.swipe(driver, 100, 68, 131, 68, 1);\n}\n}");
}

} // namespace
} // namespace zu
