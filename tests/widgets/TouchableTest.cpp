/*
 * Checks which touches reach the touchable widgets and what they set off. The callbacks append
 * letters to one shared string, so a single comparison shows which of them ran, how often and in
 * what order. The tests place widgets in the fixture's scene and send touches by position, with an
 * optional finger number.
 */
#include "support/BookFixture.h"
#include "ui/widgets/ClickableSprite.h"
#include "ui/widgets/MenuItemImage.h"
#include "ui/widgets/TouchableDud.h"
#include "ui/widgets/TouchableNode.h"
#include "ui/widgets/YATouchableAnimation.h"

namespace zu {
namespace {

using namespace pelio2d;

struct Touchables : support::BookFixture {
    void SetUp() override { start("en", support::smallTablet); }
    SenderCallback note(char letter)
    {
        return [this, letter](Object*) { heard += letter; };
    }
    Node* addArea(SenderCallback begin, SenderCallback end, const Vec2& at)
    {
        Node* area = place(*scene, TouchableNode::create(std::move(begin), std::move(end)), at);
        area->setContentSize({100, 50});
        return area;
    }
    Node* addAnimation(SenderCallback begin, SenderCallback end, const Vec2& at)
    {
        return place(*scene, TouchableDud::create("story/flame", std::move(begin), std::move(end), 1),
                     at - Vec2(0, 10));
    }

    std::string heard;
};

TEST_F(Touchables, OneAtATimeHoldsATouchAndLeavingFreesIt)
{
    // Both kinds of widget must give the same string, so the loop runs over the member functions
    // that add them, and the string and the scene are emptied after each round.
    for (const auto add : {&Touchables::addArea, &Touchables::addAnimation}) {
        constexpr Vec2 first{200, 300}, second{800, 300}, leaver{500, 300};
        (this->*add)(note('A'), note('a'), first);
        (this->*add)(note('B'), note('b'), second);
        (this->*add)([](Object* sender) { static_cast<Node*>(sender)->removeFromParent(); }, note('!'), leaver);
        touch(TouchPhase::Began, first);
        touch(TouchPhase::Began, second, 1);
        touch(TouchPhase::Ended, second, 1);
        // The first finger lifts far from the node that holds it, and that node still gets its end
        // callback. The cancelled touch below frees the node without one, hence "AaA" and not
        // "AaAa".
        touch(TouchPhase::Ended, {1300, 700});
        touch(TouchPhase::Began, first);
        touch(TouchPhase::Cancelled, first);
        // This node removes itself in its begin callback, so its end callback must stay silent and
        // the touch must not block the next tap.
        tap(leaver);
        tap(second);
        EXPECT_EQ(std::exchange(heard, ""), "AaABb");
        scene->removeAllChildren();
    }
}

TEST_F(Touchables, AnAreaIsCentredOnItsPosition)
{
    addArea(note('x'), {}, {200, 300});
    // The area spans x 150 to 250 and y 275 to 325, so the first two points hit and the last two
    // miss by 2 and 3.
    for (const Vec2 point : {Vec2(150, 276), {250, 324}, {252, 300}, {200, 328}})
        tap(point);
    EXPECT_EQ(heard, "xx");
}

TEST_F(Touchables, AClickableNodeFiresWhenTheFingerLands)
{
    Node* node = Node::create();
    node->setContentSize({100, 100});
    Node* sprite = place(*scene, ClickableSprite::create(node, note('x')), {300, 600});
    tap(Vec2(300, 168));
    // No end of this touch is sent, so the one "x" must come from the landing. The tap after the
    // removal adds nothing.
    touch(TouchPhase::Began, {340, 640});
    sprite->removeFromParent();
    tap(Vec2(340, 640));
    EXPECT_EQ(heard, "x");
}

TEST_F(Touchables, AnAnimationRestartsUnlessItIsLocked)
{
    auto* glow = place(*scene, YATouchableAnimation::create("buttons/pb_glow.dud", 1), {400, 400});
    glow->setTouchCallback(note('x'));
    glow->setEndOnFirstFrameEnabled(true);
    glow->setRepeat(false);
    // The rectangle covers half the width and height from the origin, the quarter towards lower
    // coordinates: (390, 390) hits and (420, 420) misses.
    glow->setTouchableRects({{{}, glow->getContentSize() / 2}});
    tap(Vec2(420, 420));
    EXPECT_EQ(heard, "");

    const auto goesBackAtATap = [&] {
        // The animation has to be past its first frame, or a restart couldn't show as a lower
        // number.
        frames(20);
        const uint32_t before = glow->getCurrentFrame();
        tap(Vec2(390, 390));
        return glow->getCurrentFrame() < before;
    };
    tap(Vec2(390, 390));
    EXPECT_TRUE(goesBackAtATap());
    // The lock stops the restart but not the callback, so the third tap still adds its "x".
    glow->setInternalActionLockedWhilePlaying(true);
    EXPECT_FALSE(goesBackAtATap());
    EXPECT_EQ(heard, "xxx");
    ASSERT_TRUE(runUntil([&] { return !glow->isPlaying(); }));
    EXPECT_EQ(glow->getAnimSet()->getCurrentFrame(), 0u);
}

TEST_F(Touchables, AnAnimationThatNeverEnteredOrHasNoFileLeavesNoListener)
{
    YATouchableAnimation::create("buttons/pb_glow.dud", 1)->setTouchCallback(note('x'));
    EXPECT_FALSE(YATouchableAnimation::create("missing.dud", 1));
    EXPECT_FALSE(TouchableDud::create("missing", {}, {}, 1));
    frames(1);
    // A node that was never placed has its position at the origin, so a listener left behind would
    // be hit here.
    tap(Vec2(10, 10));
    EXPECT_EQ(heard, "");
}

TEST_F(Touchables, AnImageItemCallsItsLatestCallbackAndDropsUnnamedImages)
{
    auto* item = MenuItemImageInOut::create("things/home.png", "things/mute.png", "things/cancel.png");
    // Without a callback this does nothing, so the single "x" comes from the second call.
    item->activate();
    item->setCallback(note('x'));
    item->activate();
    item->replaceImages("things/star.png", "things/moon.png", "");
    EXPECT_EQ(heard, "x");
    EXPECT_EQ(item->getContentSize().width, 200);
    EXPECT_FALSE(item->disabledImage());
}

} // namespace
} // namespace zu
