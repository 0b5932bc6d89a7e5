/*
 * Sends touches and keys to the director's event dispatcher and checks who hears them, in which
 * order, and what happens when handlers change things on the way. Most listeners append a letter
 * to one shared string, so a whole dispatch can be compared as a word. The dispatcher belongs to
 * the shared director and outlives a test: listeners with a fixed priority are removed, and
 * fingers that are still down are lifted, before the test ends.
 */
#include "DirectorFixture.h"

#include "platform/engine/input/KeyCode.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/engine/widgets/ToggleMenuItem.h"

#include <gmock/gmock.h>

using namespace pelio2d;

namespace {

class EventTest : public DirectorFixture {
protected:
    /// Writes its letter for every phase of a touch: small as long as it only hears, capital when it claims.
    Ref<TouchListener> listener(char letter, bool claims, bool swallows = false)
    {
        const Ref<TouchListener> made = TouchListener::create();
        // The handlers copy the letter and the flag because they run long after this call has
        // returned; only the string is reached through the fixture.
        const auto tell = [=](Touch&, Event&) { heard += char(claims ? std::toupper(letter) : letter); };
        made->began = [=](Touch& touch, Event& event) {
            tell(touch, event);
            return claims;
        };
        made->moved = made->ended = tell;
        // The letter stays small here even for a claimer, so a cancelled touch of 'e' reads "e!"
        // after its "E".
        made->cancelled = [=](Touch&, Event&) { (heard += letter) += '!'; };
        made->setSwallows(swallows);
        return made;
    }

    Ref<Node> addNode(int z)
    {
        const Ref<Node> node = Node::create();
        scene->addChild(node, z);
        return node;
    }

    // Uses the same finger and place each time, so successive calls are the phases of one touch.
    // What was heard before is dropped first.
    std::string heardOf(TouchPhase phase)
    {
        heard.clear();
        touch(phase, 10, 10);
        return heard;
    }

    EventDispatcher& events = director.events();
    std::string heard;
};

} // namespace

TEST_F(EventTest, touchesGoFromTheTopDownUntilOneSwallows)
{
    const auto low = addNode(0), high = addNode(5), behind = addNode(-1);
    const auto first = listener('a', false), last = listener('f', true), claimer = listener('c', true);
    const auto swallower = listener('d', true, true);
    events.add(last, 1);
    events.add(first, -1);
    events.add(listener('e', true), behind);
    events.add(swallower, low);
    events.add(claimer, high);
    const Ref<MultiTouchListener> all = MultiTouchListener::create();
    // No handler for cancelled is set, which is why no star follows when touches are switched off
    // below.
    all->began = all->ended = [&](const Touches&, Event&) { heard += '*'; };
    // The low priority does not put it ahead of the single touch listeners: the star comes last,
    // and a swallowed touch does not reach it.
    events.add(all, -5);

    // Priority -1 comes before the nodes, then the nodes follow from z 5 to z 0, where 'd'
    // swallows the touch; 'e', 'f' and the star get nothing. Later phases go to claimers only, so
    // 'a' falls silent.
    EXPECT_EQ(heardOf(TouchPhase::Began), "aCD");
    EXPECT_EQ(heardOf(TouchPhase::Moved), "CD");
    EXPECT_EQ(heardOf(TouchPhase::Ended), "CD");

    swallower->setSwallows(false);
    events.setPriority(first, 2);
    high->setZ(-3);
    // Nodes now come in the order z 0, -1, -3, which gives D, E, C. Priorities 1 and 2 follow them
    // as F and a.
    EXPECT_EQ(heardOf(TouchPhase::Began), "DECFa*");
    events.remove(claimer);
    // 'c' had claimed this touch, but once removed it does not hear the end of it.
    EXPECT_EQ(heardOf(TouchPhase::Ended), "DEF*");

    low->removeFromParent();
    EXPECT_EQ(heardOf(TouchPhase::Began), "EFa*") << "a node off the stage hears nothing";
    events.setTouchesEnabled(false);
    // The string is not cleared in between, so it still begins with what the landing wrote.
    EXPECT_EQ(heard, "EFa*e!f!") << "held touches are cancelled";
    EXPECT_EQ(heardOf(TouchPhase::Began), "");
    events.setTouchesEnabled(true);
    EXPECT_EQ(heardOf(TouchPhase::Ended), "") << "its landing was not heard";
    // These three are tied to no node that would take them along, and their handlers write to the
    // string of this fixture.
    for (Listener* fixed : {static_cast<Listener*>(first), static_cast<Listener*>(last), static_cast<Listener*>(all)})
        events.remove(fixed);
}

TEST_F(EventTest, theTopmostIsTheOneDrawnLastWhoeverDrewIt)
{
    class Document : public Node {
    public:
        void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override
        {
            // The guest is drawn by the document without being its child, so z order alone cannot
            // tell which of the two is on top.
            guest->visit(renderer, transform, flags);
        }
        Ref<Node> guest = Node::create();
    };
    const auto document = Ref<Document>::adopt(new Document);
    const auto below = addNode(-1), hidden = addNode(1), above = addNode(2);
    scene->addChild(document);
    // With no parent to pass it on, entering the stage has to be told to the guest by hand, and so
    // does leaving it at the end.
    document->guest->onEnter();
    hidden->setVisible(false);
    const std::pair<Node*, char> places[] = {
        {above, 'a'}, {document, 'd'}, {below, 'b'}, {document->guest, 'g'}, {hidden, 'h'}};
    for (const auto& [node, letter] : places)
        events.add(listener(letter, false), node);

    // The counts before and after the visit mark off the visits of this one frame for the
    // dispatcher.
    const uint64_t first = Node::visitCount();
    scene->visit(director.renderer(), Mat4::identity, 0);
    events.frameDrawn(first, Node::visitCount());
    // The guest is drawn from within the document and so lies above it. The hidden node was not
    // drawn, yet it hears the touch at the place its z of 1 gives it.
    EXPECT_EQ(heardOf(TouchPhase::Began), "ahgdb");
    document->guest->onExit();
}

TEST_F(EventTest, aHandlerMayRemoveListenersAndNodes)
{
    const auto high = addNode(2), low = addNode(1);
    const auto gone = listener('b', true), remover = listener('a', true);
    remover->began = [&](Touch&, Event&) {
        events.remove(gone);
        high->removeFromParent();
        // The handler drops itself in the middle of its own run, which the dispatcher has to bear.
        remover->began = nullptr;
        return true;
    };
    events.add(remover, high);
    events.add(gone, low);
    events.add(listener('c', true), low);
    // The remover writes nothing, and 'b' was removed before its turn, so only 'c' is left. The
    // remover did claim the touch, but its node is off the stage by the time the finger lifts.
    EXPECT_EQ(heardOf(TouchPhase::Began), "C");
    EXPECT_EQ(heardOf(TouchPhase::Ended), "C");
}

TEST_F(EventTest, nothingMoreIsHeardOfATouchThatAHandlerHasCancelled)
{
    const auto canceller = listener('a', true);
    events.add(canceller, addNode(2));
    events.add(listener('b', true), addNode(1));
    const Ref<MultiTouchListener> first = MultiTouchListener::create(), second = MultiTouchListener::create();
    second->began = second->moved = [&](const Touches&, Event&) { heard += '*'; };
    second->cancelled = [&](const Touches&, Event&) { heard += '!'; };
    const auto node = addNode(0);
    events.add(first, node);
    events.add(second, node);

    heardOf(TouchPhase::Began);
    canceller->moved = [&](Touch&, Event&) { events.cancelTouches(); };
    // The cancelling breaks off the round: 'b' and the second multi listener hear that the touch
    // is cancelled, but not that it moved.
    EXPECT_EQ(heardOf(TouchPhase::Moved), "a!b!!");

    first->began = [&](const Touches&, Event&) { events.cancelTouches(); };
    // Both single listeners claim before the first multi listener cancels. The second one then
    // gets its '!' without having heard the landing, as no star comes before it.
    EXPECT_EQ(heardOf(TouchPhase::Began), "ABa!b!!");
}

TEST_F(EventTest, fingersTakeTheLowestFreeNumberAndFollowTheCamera)
{
    std::vector<int> numbers;
    Vec2 place;
    const Ref<TouchListener> all = TouchListener::create();
    all->began = [&](Touch& touch, Event&) {
        numbers.push_back(touch.id());
        place = touch.location();
        return true;
    };
    events.add(all, addNode(0));
    touch(TouchPhase::Began, 1, 1, 70);
    touch(TouchPhase::Began, 1, 1, 80);
    touch(TouchPhase::Ended, 1, 1, 70);
    // The window's centre is (683, 384), so the camera moves down by 100 and a touch at height 40
    // lands at -60 in the scene.
    scene->cameras().front()->setPosition(683, 384 - 100);
    touch(TouchPhase::Began, 30, 40, 90);
    // Finger 70 gets 0 and finger 80 gets 1. Lifting 70 frees 0, which goes to finger 90.
    EXPECT_THAT(numbers, testing::ElementsAre(0, 1, 0));
    EXPECT_EQ(place.x, 30);
    EXPECT_EQ(place.y, -60);
    for (int finger : {80, 90})
        touch(TouchPhase::Ended, 1, 1, finger);
}

TEST_F(EventTest, keysGoToTheTopmostUntilOneStopsThem)
{
    std::vector<int> codes;
    const auto add = [&](Node* node, bool stops) {
        const Ref<KeyListener> keys = KeyListener::create();
        keys->released = [&codes, stops](int code, Event& event) {
            codes.push_back(code);
            if (stops)
                event.stopPropagation();
        };
        events.add(keys, node);
    };
    add(addNode(0), false);
    add(addNode(1), true);
    events.key(KeyCode::Back, true);
    events.key(KeyCode::Back, false);
    // The code appears once: the upper node stops the event before the lower one hears it, and the
    // press adds nothing because only released is set.
    EXPECT_THAT(codes, testing::ElementsAre(6));

    // Codes run in step with the characters over a stretch, as from 'a' at 124 to '{' at 150,
    // which are 26 apart both ways. A character without a key gives 0.
    const std::pair<char32_t, int> typed[] = {{U' ', 59},  {U'%', 64},  {U'^', 65},  {U'/', 75},  {U'0', 76},
                                              {U'@', 92},  {U'A', 93},  {U'_', 122}, {U'a', 124}, {U'{', 150},
                                              {U'~', 153}, {U'€', 154}, {U'¥', 156}, {U'ß', 0}};
    for (const auto& [character, code] : typed)
        EXPECT_EQ(keyCodeOf(character), code);
}

TEST_F(EventTest, aMenuActivatesTheItemOnWhichTheFingerLifts)
{
    std::string chosen;
    Ref<Menu> menu;
    const auto item = [&](const char* name, float x) {
        const Ref<MenuItem> made = MenuItem::create([&](Object* sender) {
            chosen += dynamic_cast<Node*>(sender)->getName();
            // The menu goes away, and the last reference held here with it, while it is still
            // handling the touch that chose the item.
            menu->removeFromParent();
            menu = nullptr;
        });
        made->setName(name);
        made->setContentSize({100, 100});
        made->setPosition(x, 0);
        return made;
    };
    const auto left = item("left", -200), right = item("right", 200);
    // The menu's origin lies at the window's centre, so an item at x -200 is touched at centre.x -
    // 200.
    const Vec2 centre = Rect({}, director.windowSize()).centre();
    menu = Menu::create({left, right});
    scene->addChild(menu);

    touch(TouchPhase::Began, centre.x - 200, centre.y);
    EXPECT_TRUE(left->isSelected());
    touch(TouchPhase::Moved, centre.x, centre.y);
    EXPECT_FALSE(left->isSelected());
    touch(TouchPhase::Ended, centre.x, centre.y);
    EXPECT_EQ(chosen, "");

    right->setEnabled(false);
    left->setScale(0);
    // A disabled item, an item scaled to nothing and a spot without an item: none of them may be
    // selected.
    for (Vec2 place : {centre + Vec2(200, 0), centre + Vec2(-200, 0), Vec2(10, 10)}) {
        touch(TouchPhase::Began, place.x, place.y);
        EXPECT_FALSE(right->isSelected() || left->isSelected()) << place.x;
        touch(TouchPhase::Ended, place.x, place.y);
    }
    left->setScale(1);

    // The item reaches 50 from its centre each way, so 49 to the left and 49 up or down is just
    // inside its corner.
    touch(TouchPhase::Began, centre.x - 249, centre.y + 49);
    touch(TouchPhase::Ended, centre.x - 249, centre.y + 49);
    EXPECT_EQ(chosen, "left");
}

TEST_F(EventTest, aToggleShowsTheNextItemBeforeItsActionRuns)
{
    int seen = -1;
    Ref<ToggleMenuItem> toggle;
    // The action captures the variable by reference, since the toggle does not exist yet when the
    // lambda is made.
    toggle = ToggleMenuItem::create({MenuItem::create(nullptr), MenuItem::create(nullptr)},
                                    [&](Object*) { seen = toggle->selectedIndex(); });
    toggle->activate();
    EXPECT_EQ(seen, 1);
    EXPECT_TRUE(toggle->subItems()[1]->isVisible());
    EXPECT_FALSE(toggle->subItems()[0]->isVisible());
    // With two items the step after index 1 leads back to 0.
    toggle->activate();
    EXPECT_EQ(seen, 0);
}
