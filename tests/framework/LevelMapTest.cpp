/*
 * Shows level maps in the book fixture, moves them by touches and by time, and checks where the
 * view rests, which buttons exist and which taps reach the callback. The maps come from a property
 * list, from button and background records, or through loaders that may deliver pictures over
 * several frames. Gestures are timed by a clock that the tests set, while glides and coasting
 * advance with the frames. Positions are measured on a screen 1366 points wide, so a centred
 * button stands at 683.
 */
#include "platform/package/PropertyList.h"
#include "screens/framework/LevelLoaders.h"
#include "screens/framework/SelectLevelScene.h"
#include "support/BookFixture.h"
#include "ui/dialogs/StandardDialog.h"

namespace zu {
namespace {

using namespace pelio2d;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr auto levelList = "zulists/LanternMap.plist";

class LevelMaps : public support::BookFixture {
protected:
    void SetUp() override
    {
        start("en", support::smallTablet);
        StopWatch::now = [] { return clock; };
    }
    void TearDown() override
    {
        // The test's own reference is dropped first, or the map would outlive the base class's
        // teardown.
        map = nullptr;
        StopWatch::now = realClock;
        BookFixture::TearDown();
    }

    void show(Scene* next)
    {
        // The frame lets the director change scenes before the map is looked up. A scene without a
        // map leaves the pointer null.
        director.replaceScene(next);
        frames(1);
        map = find<LevelMap>();
    }
    float contentX() const { return map->getContentNode().getPositionX(); }
    // The button must exist already, since the result of buttonOf is used unchecked. While a map
    // loads in the background, wait for the button first.
    bool isOpen(unsigned level) const { return static_cast<MenuItem*>(map->buttonOf(level))->isEnabled(); }
    // The clock advances between Began and Moved alone, so the given milliseconds are the whole
    // length of the gesture, and the finger lifts at the moment of its last move.
    void drag(Vec2 from, float distance, int milliseconds)
    {
        touch(TouchPhase::Began, from);
        clock += std::chrono::milliseconds(milliseconds);
        touch(TouchPhase::Moved, from + Vec2(distance, 0));
        touch(TouchPhase::Ended, from + Vec2(distance, 0));
    }
    // Buttons stand 200 points apart from x = 200. With twenty of them, the last is at 200 + 200 *
    // 19 = 4000, well beyond the first screen.
    static Scene* backgroundMap(int count, bool withLoader)
    {
        std::vector<ButtonInfo> buttons;
        for (int i = 0; i < count; i++)
            buttons.push_back({"map/lantern", Vec2(200 + 200 * i, 300), {}});
        const std::vector<BackgroundInfo> grounds{{"map/ground1.png"}, {"map/ground2.png"}, {"map/ground3.png"}};
        if (withLoader)
            return SelectLevelScene2::scene(AsyncLoader::create(buttons, grounds, {}, {}, {}, ".png"), {},
                                            "map/arrow.png");
        return SelectLevelScene::scene(buttons, grounds, {}, {}, {}, "map/arrow.png", {}, ".png", 1);
    }

    // Static, because the function put into StopWatch::now captures nothing and could not reach a
    // member of the fixture.
    inline static std::chrono::system_clock::time_point clock;
    const decltype(StopWatch::now) realClock = StopWatch::now;
    Ref<LevelMap> map;
    std::vector<int> chosen;
    const LevelMap::LevelCallback choose = [this](const std::string&, int level) { chosen.push_back(level); };
};

TEST_F(LevelMaps, TheViewGlidesToTheCurrentLevelAndOnlyATapOnAnOpenOneCounts)
{
    show(SelectLevelScene::scene(levelList, 8, choose, {}));
    // The view starts two levels before the current one, 8 - 2 = 6. The tolerance of 10 allows for
    // the glide that has already begun in the first frame.
    EXPECT_NEAR(desktop::centreOf(*map->buttonOf(6)).x, 683, 10);
    seconds(1.5);
    EXPECT_NEAR(desktop::centreOf(*map->buttonOf(8)).x, 683, 1);

    tap("level-9");
    // This starts on the open level 7, so it would add a 7 to the list if a drag were taken for a
    // tap. Level 9 is still closed and adds nothing either.
    drag(desktop::centreOf(*map->buttonOf(7)), 151, 1000);
    seconds(0.2);
    tap("level-8");
    EXPECT_THAT(chosen, ElementsAre(8));
    EXPECT_THAT(log.failures(), IsEmpty());
}

TEST_F(LevelMaps, EveryMapOpensTwoLevelsBeforeTheCurrentOneAndGlidesToIt)
{
    // Before the thirteenth level, the view reaches past the backgrounds that lie under the first four buttons.
    Shared::resetNumberOfFinishLevelTo(12);
    for (const bool withLoader : {false, true}) {
        show(backgroundMap(20, withLoader));
        ASSERT_TRUE(runUntil([&] { return map->getContentNode().isVisible(); }));
        EXPECT_NEAR(desktop::centreOf(*map->buttonOf(10)).x, 683, 15);
        EXPECT_TRUE(runUntil([&] { return std::abs(desktop::centreOf(*map->buttonOf(12)).x - 683) < 1; }));
        // Buttons and backgrounds that arrive after the glide must not shift the view, so the
        // position is measured once more when they are there.
        ASSERT_TRUE(runUntil([&] { return map->getContentNode().getChildByTag(0) && map->buttonOf(19); }));
        EXPECT_NEAR(desktop::centreOf(*map->buttonOf(12)).x, 683, 1);
    }
}

TEST_F(LevelMaps, TheLastLevelIsCurrentUntilItIsFinished)
{
    const int last = Shared::getNumberOfLevelsCount();
    for (const bool isFinished : {false, true}) {
        Shared::resetNumberOfFinishLevelTo(isFinished ? last : last - 1);
        show(SelectLevelScene::scene(levelList, choose, {}));
        EXPECT_EQ(map->isAllFinished(), isFinished);
        // Both are ends of the range. With four backgrounds of 1366 points, the content can move
        // left by three of them, to -4098. Once everything is finished the map opens at its start
        // again.
        EXPECT_EQ(contentX(), isFinished ? 0 : 1366 - 4 * 1366);
    }
}

TEST_F(LevelMaps, WithAllLevelsFinishedShowTheFirst)
{
    // At x = 3000 the first level lies outside the first screen of 1366 points, so a map that
    // simply opened at its start would not show it.
    const Value::Map first{{"path", "map/lantern"}, {"pos", "3000,300"}, {"level", 1}};
    files.put("far.plist",
              writePropertyList(Value::Map{{"background", Value::List{"map/ground1.png", "map/ground2.png",
                                                                      "map/ground3.png", "map/ground4.png"}},
                                           {"buttons", Value::Map{{"first", first}}}}));
    Shared::resetNumberOfFinishLevelTo(Shared::getNumberOfLevelsCount());
    show(SelectLevelScene::scene("far.plist", choose, {}));
    EXPECT_NEAR(desktop::centreOf(*map->buttonOf(1)).x, 683, 1);
}

TEST_F(LevelMaps, AFlingCoastsToRestAlsoInLongFramesAndStopsAtTheEnds)
{
    show(SelectLevelScene::scene(levelList, 1, choose, {}));
    // Released at 500 points a second, it coasts for about 500² / (2 * 350) points.
    drag({1000, 650}, -200, 60);
    seconds(2.5);
    // The finger moves the view by 200 points and coasting adds 250000 / 700, about 357, so it
    // rests near -557, far from either end.
    EXPECT_NEAR(contentX(), -200 - 357, 30);
    EXPECT_TRUE(desktop::findNode("arrow"));

    drag({1000, 650}, -900, 10);
    seconds(2);
    // Exact equality, because a fling beyond the end must stop on it and not near it.
    EXPECT_EQ(contentX(), 1366 - 4 * 1366);
    drag({300, 650}, 900, 10);
    seconds(2);
    EXPECT_EQ(contentX(), 0);
    EXPECT_FALSE(desktop::findNode("arrow"));
}

TEST_F(LevelMaps, ATapCountsAfterADialogHasInterruptedADrag)
{
    show(SelectLevelScene::scene(levelList, 8, choose, {}));
    seconds(1.5);
    for (const Vec2& from : {desktop::centreOf(*map->buttonOf(7)), Vec2(1000, 650)}) {
        touch(TouchPhase::Began, from);
        touch(TouchPhase::Moved, from + Vec2(160, 0));
        // No Ended follows the touches above. The map has to give up the drag by itself when the
        // dialog comes, or the next tap would be taken for a part of it.
        StandardDialog* dialog = StandardDialog::create({100, 100}, {});
        dialog->open();
        dialog->close();
        seconds(1);
        tap("level-8");
    }
    EXPECT_THAT(chosen, ElementsAre(8, 8));
}

TEST_F(LevelMaps, BackgroundLoadingBuildsFourButtonsFirstAndTheRestLater)
{
    Shared::resetNumberOfFinishLevelTo(10);
    for (const bool withLoader : {false, true}) {
        const Ref<Scene> next = backgroundMap(20, withLoader);
        // The scene is not on the stage yet, so find cannot be used. The cast relies on the map
        // being the first child.
        map = static_cast<LevelMap*>(next->getChildren()[0].get());
        if (withLoader) {
            // The four buttons that end with the current level, 7 to 10, are there before the
            // first frame. Their neighbours on both sides are still missing.
            EXPECT_TRUE(map->buttonOf(7) && map->buttonOf(10) && !map->buttonOf(6) && !map->buttonOf(11));
        }
        show(next);
        ASSERT_TRUE(runUntil([&] { return map->buttonOf(19) && map->getContentNode().getChildByTag(2000); }));
        EXPECT_TRUE(desktop::findNode("level-10") && map->getContentNode().getChildByTag(1000));
        EXPECT_TRUE(isOpen(10));
        // The two kinds of map differ here: with ten levels finished, the one without a loader
        // opens level 11 as well, the other does not.
        EXPECT_EQ(isOpen(11), !withLoader);
    }
    EXPECT_THAT(log.failures(), IsEmpty());
}

TEST_F(LevelMaps, AMapMayBeLeftWhileItLoadsAndMayHaveFewButtons)
{
    for (const bool withLoader : {false, true}) {
        // Two and zero are fewer than the four buttons that are built first.
        for (const int count : {20, 2, 0}) {
            show(backgroundMap(count, withLoader));
            // The exchange gives up the test's own reference, so that the scene alone keeps the
            // map. If a pending load held on to it, lock would still succeed after the change of
            // scene.
            const WeakRef<LevelMap> left(std::exchange(map, nullptr));
            show(Scene::create());
            EXPECT_FALSE(left.lock());
        }
    }
    // The decoder works in order, so this map's pictures arrive after all the abandoned ones.
    show(backgroundMap(6, true));
    EXPECT_TRUE(runUntil([&] { return map->buttonOf(5); }));
}

TEST_F(LevelMaps, OfADamagedListAndSceneFileWhatIsSoundIsShown)
{
    const auto button = [](const char* path, const char* position, int level) {
        return Value::Map{{"path", path}, {"pos", position}, {"level", level}};
    };
    // The first position has empty fields before its two numbers and still counts. The others lack
    // a coordinate, a picture or the form of a map, and each must be logged without costing the
    // sound button.
    const Value::Map buttons{{"sound", button("map/lantern", ",,600,400", 0)},
                             {"half", button("map/lantern", "12", 1)},
                             {"lost", button("map/none", "1,2", 2)},
                             {"text", "x"}};
    files.put("damaged.plist", writePropertyList(Value::Map{{"background", Value::List{"none.png", "map/ground1.png"}},
                                                            {"buttons", buttons}}));
    show(SelectLevelScene2::scene(SyncLoader::create("damaged.plist", choose, ".png"), {}, ""));
    tap("level-0");
    EXPECT_THAT(chosen, ElementsAre(0));
    for (const char* name : {"\"half\"", "\"text\"", "map/none.png", "\"none.png\""})
        EXPECT_TRUE(log.contains(name)) << name;

    // This file ends in the middle of an object. The next one holds a bare number and a sprite
    // with an empty position before the fox, which has an X but no Y and is still placed.
    files.put("cut.json", R"({"Content": {)");
    files.put("holes.json",
              R"({"Content": {"Content": {"ObjectData": {"Children": [7, {"ctype": "SpriteObjectData", "Position": {}},
        {"ctype": "SingleNodeObjectData", "Name": "fox", "Position": {"X": 9}}]}}}})");
    show(SelectLevelScene2::scene(PelioLoader::create({"cut.json", "holes.json"}, {}, {0, 5464}), {}, ""));
    ASSERT_TRUE(desktop::findNode("fox"));
    EXPECT_EQ(desktop::findNode("fox")->getPositionX(), 9);
    EXPECT_TRUE(log.contains("cut.json is missing or damaged") && log.contains("Child 1 of the scene file holes.json"));
}

} // namespace
} // namespace zu
