/*
 * Opens a picker from a menu item and drives it with taps, drags, the mouse wheel and two fingers.
 * One group of tests follows the choice, from ticking cells to storing and delivering it when the
 * picker is left by a drag outside. The other measures the scroll offset after exact finger
 * movements, so its numbers depend on the threshold, resistance and gliding of the list.
 */
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/package/UserDefaults.h"
#include "support/BookFixture.h"
#include "ui/dialogs/MenuItemPicker.h"

namespace zu {
namespace {

using namespace pelio2d;

struct Pickers : support::BookFixture {
    void SetUp() override { start("en", support::smallTablet); }

    /// Cells named "a", "b" and so on.
    void open(int count, int limit)
    {
        PickerView::Cells cells;
        for (char name = 'a'; name < 'a' + count; ++name)
            cells.push_back({{{name}, "id"}});
        item = MenuItemPicker::create(ColourLayer::create({}, {300, 80}), nullptr, "Nothing", fonts::body, {}, 30,
                                      cells, limit, [this](PickerView::Choice) { ++deliveries; });
        place(*place(*scene, MMenu::create(), {}), item, {200, 700});
        item->activate();
        frames(1);
    }
    void tick(const std::string& names)
    {
        for (const char name : names) {
            // The pause after each tap keeps two quick taps on neighbouring cells from running
            // into each other.
            tap(std::string{name});
            seconds(0.25);
        }
    }
    /// Upwards in equal steps; the finger stays.
    void drag(Vec2 point, int moves, float step)
    {
        touch(TouchPhase::Began, point);
        for (int move = 0; move < moves; ++move)
            touch(TouchPhase::Moved, point = point + Vec2(0, step));
    }
    void dragOutside()
    {
        // The point lies outside the picker, and it takes movement to close it; a tap at the same
        // place does nothing.
        drag({100, 100}, 2, 10);
        touch(TouchPhase::Ended, {100, 120});
    }
    static float offset() { return find<ScrollView>()->contentOffset().y; }

    MenuItemPicker* item = nullptr;
    int deliveries = 0;
};

TEST_F(Pickers, TheMouseWheelScrollsToTheEndsOfTheList)
{
    open(12, 1);
    const Vec2 centre = director.visibleArea().centre();
    const float top = offset();
    wheel(centre, 3);
    EXPECT_GT(offset(), top);
    wheel(centre, 100);
    // The offset grows from its value at the top to 0 at the end, and turning the wheel too far
    // stops there.
    EXPECT_EQ(offset(), 0);
    wheel(centre, -100);
    EXPECT_EQ(offset(), top);
}

TEST_F(Pickers, AMultipleChoiceStopsAtItsLimitAndIsStoredInOrder)
{
    open(5, 2);
    // With a limit of 2, e and a are ticked and c is refused. The second a removes its tick, which
    // makes room for b. The result is stored in the order of the cells, hence "be".
    tick("eacab");
    tap(Vec2(100, 100));
    EXPECT_TRUE(find<PickerView>()) << "only a drag closes it";
    dragOutside();
    EXPECT_FALSE(find<PickerView>());
    EXPECT_EQ(deliveries, 1);
    EXPECT_EQ(UserDefaults::getText("set-0", "") + UserDefaults::getText("set-1", ""), "be");
    EXPECT_TRUE(desktop::findNode("selected items: 2"));
}

TEST_F(Pickers, ASingleTickMovesAndTheBackKeyCancels)
{
    open(4, 1);
    tick("ad");
    dragOutside();
    EXPECT_TRUE(desktop::findNode("d"));
    item->activate();
    EXPECT_EQ(offset(), 100) << "a short list stays at the top, whatever is ticked";
    tick("b");
    key(KeyCode::Back);
    EXPECT_FALSE(find<PickerView>());
    EXPECT_EQ(deliveries, 1);
    EXPECT_TRUE(desktop::findNode("d"));
}

TEST_F(Pickers, ScrollingTicksNothingAndLeavesTheCellUsable)
{
    open(12, 1);
    for (const TouchPhase end : {TouchPhase::Ended, TouchPhase::Cancelled}) {
        const float before = offset();
        const Vec2 start = desktop::centreOf(*desktop::findNode("e"));
        // The finger moves 24 in all. The first four steps, 8 together, are used up by the
        // threshold, and the other eight move the list by 16.
        drag(start, 12, 2);
        EXPECT_NEAR(offset() - before, 16, 0.01) << "four moves pass the threshold, and only start the scrolling";
        touch(end, start + Vec2(0, 24));
        frames(20);
        EXPECT_GT(offset() - before, 30) << "it glides";
    }
    EXPECT_FALSE(log.contains("tick:"));
    tick("e");
    EXPECT_TRUE(log.contains("tick: 4"));
}

TEST_F(Pickers, BeyondItsTopTheListResistsIsCutOffAndSlidesBack)
{
    open(12, 1);
    const float top = offset();
    drag({683, 500}, 4, -20);
    // The first step passes the threshold, the second moves the list by its full 20, and the last
    // two, already beyond the top, count for 0.35 each: 20 + 14 = 34.
    EXPECT_NEAR(top - offset(), 20 + 2 * 20 * 0.35, 0.01);
    frames(1);
    EXPECT_GT(host->colourAt(400, 150).r, 200);
    EXPECT_LT(host->colourAt(400, 138).r, 50);
    touch(TouchPhase::Ended, {683, 420});
    frames(45);
    EXPECT_NEAR(offset(), top, 0.01);
}

TEST_F(Pickers, TwoFingersZoomAboutTheirMiddle)
{
    open(12, 1);
    ScrollView* view = find<ScrollView>();
    view->setZoomRange(1, 3);
    // The point of the list between the fingers at the start. Their distance grows from 100 to
    // 200, which doubles the zoom, and this point must stay at 700 although the middle has moved
    // to 750.
    const Vec2 underMiddle = view->container()->toNode({700, 400});
    touch(TouchPhase::Began, {650, 400});
    touch(TouchPhase::Began, {750, 400}, 1);
    touch(TouchPhase::Moved, {850, 400}, 1);
    EXPECT_FLOAT_EQ(view->zoom(), 2);
    EXPECT_LT(view->container()->toWorld(underMiddle).distance({700, 400}), 0.1);
}

} // namespace
} // namespace zu
