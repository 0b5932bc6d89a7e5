/*
 * Checks the order in which scenes and nodes enter, arrive and leave, and how the tree copes with
 * changes made in the middle of it. Nodes and scenes with a name note each hook in a shared list
 * and can run a further function there, which is how a test removes nodes while their parent is
 * still walking through them. The tests on transitions then read the list step by step and clear
 * it in between. The last two tests cover drawing order and the place of a node that another one
 * draws.
 */
#include "DirectorFixture.h"

#include "platform/engine/render/Renderer.h"
#include "platform/engine/scene/SceneTransition.h"

#include "support/Assertions.h"

#include <gmock/gmock.h>

using namespace pelio2d;
using testing::ElementsAre;

namespace {

using Steps = std::vector<std::string>;

/// Writes down its hooks, and may do something more in each.
template <class Base>
class Told : public Base {
public:
    // Calls init itself because these objects are made with new and not through the create
    // function of the base.
    Told(std::string name, Steps& steps) : name(std::move(name)), steps(steps) { Base::init(); }

    void onEnter() override
    {
        Base::onEnter();
        tell("enters");
    }
    void onEnterTransitionDidFinish() override
    {
        Base::onEnterTransitionDidFinish();
        tell("arrived");
    }
    void onExitTransitionDidStart() override
    {
        Base::onExitTransitionDidStart();
        tell("starts to leave");
    }
    void onExit() override
    {
        // Noted before the base class passes the exit on to the children, so a parent's "leaves"
        // comes before its child's. The other hooks note their step after the base call, which
        // puts children first.
        tell("leaves");
        Base::onExit();
    }

    // Runs right after the step is noted and may change the tree. In "leaves" it runs before the
    // base has done its part.
    std::function<void(const std::string&)> also;

private:
    void tell(const std::string& step)
    {
        steps.push_back(name + " " + step);
        if (also)
            also(step);
    }

    std::string name;
    Steps& steps;
};

class SceneTest : public DirectorFixture {
protected:
    Ref<Told<Scene>> toldScene(const char* name) { return Ref<Told<Scene>>::adopt(new Told<Scene>(name, steps)); }
    Ref<Told<Node>> toldNode(const char* name) { return Ref<Told<Node>>::adopt(new Told<Node>(name, steps)); }

    // The running scene is not passed in: the transition finds the scene to leave by itself.
    Ref<SceneTransition> transitionTo(Scene* next)
    {
        auto transition = Ref<SceneTransition>::adopt(new SceneTransition);
        EXPECT_TRUE(transition->initWithDuration(1, next));
        return transition;
    }

    Steps steps;
};

} // namespace

TEST_F(SceneTest, theNewSceneRunsBeforeTheOldOneLeaves)
{
    const auto old = toldScene("old"), next = toldScene("next");
    old->addChild(toldNode("child"));
    show(old);
    steps.clear();
    // Checked in each hook, those of the old scene included: the director must already name the
    // new scene when the old one is told to leave.
    old->also = next->also = [&](const std::string&) { EXPECT_EQ(director.runningScene(), next); };
    int updates = 0;
    // With interval 0 this would count in each frame, so it reveals an update of the old scene in
    // the frame of the change.
    old->schedule("clock", 0, [&](float) { ++updates; });

    // Both replacements wait for the next frame and the later one wins. The forgotten scene never
    // enters, so it leaves no step.
    director.replaceScene(toldScene("forgotten"));
    director.replaceScene(next);
    EXPECT_THAT(steps, ElementsAre());
    runFrames(2);
    EXPECT_THAT(steps, ElementsAre("child starts to leave", "old starts to leave", "old leaves", "child leaves",
                                   "next enters", "next arrived"));
    EXPECT_EQ(updates, 0);
    // Needed before the old scene is shown again, since its hooks would otherwise still expect the
    // next scene to be running.
    old->also = next->also = nullptr;
    show(old);
    EXPECT_EQ(updates, 0) << "the clean-up ends timers for good";
}

TEST_F(SceneTest, aNodeMayRemoveItselfInEachOfItsHooks)
{
    for (const std::string hook : {"enters", "arrived", "starts to leave", "leaves"}) {
        steps.clear();
        const auto parent = toldScene("parent");
        const auto before = toldNode("before"), leaver = toldNode("leaver"), after = toldNode("after");
        for (const auto& child : {before, leaver, after})
            parent->addChild(child);
        // Removes the node in the middle of the parent's walk over its children. The walk must
        // neither skip "after" nor visit a node twice.
        leaver->also = [&](const std::string& step) {
            if (step == hook)
                leaver->removeFromParent();
        };
        show(parent);
        // Showing the fixture's own scene makes the parent leave, which triggers the last two
        // hooks.
        show(scene);

        EXPECT_EQ(leaver->getParent(), nullptr) << hook;
        // Each of these steps must happen exactly once, even for a node that goes while it enters.
        // "arrived" is not counted, because such a node may be gone before it arrives.
        for (const std::string name : {"before", "leaver", "after"})
            for (const std::string step : {"enters", "starts to leave", "leaves"})
                EXPECT_EQ(std::count(steps.begin(), steps.end(), name + " " + step), 1) << hook << ": " << name << step;
    }
}

TEST_F(SceneTest, aParentMayRemoveItsChildrenWhileItLeaves)
{
    const auto parent = toldNode("parent"), child = toldNode("child");
    parent->addChild(child);
    scene->addChild(parent);
    // This runs before the parent's base class reaches the children, so the removal itself makes
    // the child leave, and the exit that follows must not tell it a second time.
    parent->also = [&](const std::string& step) {
        if (step == "leaves")
            parent->removeAllChildren();
    };
    steps.clear();
    scene->removeChild(parent);
    EXPECT_THAT(steps, ElementsAre("child starts to leave", "parent starts to leave", "parent leaves", "child leaves"));
}

TEST_F(SceneTest, aTransitionThatIsReplacedGivesWayToTheSceneItBroughtIn)
{
    const auto first = toldScene("first"), second = toldScene("second"), third = toldScene("third");
    show(first);
    steps.clear();

    show(transitionTo(second));
    EXPECT_THAT(steps, ElementsAre("first starts to leave", "second enters"));
    EXPECT_FALSE(director.events().areTouchesEnabled());
    // The outgoing scene goes on running, as it is still drawn until the transition ends.
    EXPECT_TRUE(first->isRunning());

    steps.clear();
    const auto next = transitionTo(third);
    // Although the running scene is a transition, the new one must leave the scene that was coming
    // in, not the transition around it.
    EXPECT_EQ(next->outgoingScene(), second);
    show(next);
    // The first transition is brought to its end before the next starts: its old scene leaves and
    // its new one arrives, and only then starts to leave.
    EXPECT_THAT(steps, ElementsAre("first leaves", "second arrived", "second starts to leave", "third enters"));
    // The end of the first transition must not switch touches on again while the second is under
    // way.
    EXPECT_FALSE(director.events().areTouchesEnabled());

    steps.clear();
    // Ends the transition without waiting for its duration; the third scene becomes the running
    // one in the following frame.
    next->finish();
    runFrames(1);
    EXPECT_EQ(director.runningScene(), third);
    EXPECT_THAT(steps, ElementsAre("second leaves", "third arrived"));
    EXPECT_TRUE(director.events().areTouchesEnabled());
}

TEST_F(SceneTest, aNodeIsNeverAddedBelowItself)
{
    Node *above = Node::create(), *below = Node::create();
    above->addChild(below);
    // The call below would close a ring in the tree, and a visit of it would never end. It has to
    // fail an assertion and change nothing.
    const support::ExpectedAssertions expected;
    below->addChild(above);
    EXPECT_EQ(above->getParent(), nullptr);
}

TEST_F(SceneTest, childrenAreDrawnByZAndThenInTheOrderOfAdding)
{
    Steps drawn;
    class Drawn : public Node {
    public:
        Drawn(std::string name, Steps& drawn) : drawn(drawn) { setName(name); }
        void draw(Renderer&, const Mat4&, uint32_t) override { drawn.push_back(getName()); }
        Steps& drawn;
    };
    const auto make = [&](const char* name) { return pooled(new Drawn(name, drawn)); };
    Node* parent = make("parent");
    Node* moved = make("moved");
    parent->addChild(moved, 3);
    parent->addChild(make("above"), 1);
    parent->addChild(make("second above"), 1);
    parent->addChild(make("below"), -1);
    // Now level with the two at 1. As it was added before them it is drawn first among them,
    // although it got this z last.
    moved->setZ(1);
    // The child at -1 is drawn before the parent, the others after it.
    parent->visit(director.renderer(), Mat4::identity, 0);
    EXPECT_THAT(drawn, ElementsAre("below", "parent", "moved", "above", "second above"));
}

TEST_F(SceneTest, aNodeThatAnotherDrawsLiesWhereItWasDrawn)
{
    // As a document does: its own space has y down.
    class Document : public Node {
    public:
        void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override
        {
            // Read from the right: y is turned over first and then raised by 100, so a y of 21 in
            // the document becomes 79.
            guest->visit(renderer, transform * Mat4::translation(0, 100) * Mat4::scaling(1, -1), flags);
        }
        // It is never added as a child, so its place in the world can only come from the visit
        // that drew it.
        Ref<Node> guest = Node::create();
    };
    const auto document = Ref<Document>::adopt(new Document);
    document->setPosition(200, 300);
    document->setScale(2);
    document->guest->setPosition(10, 20);
    scene->addChild(document);

    // The page grid visits its scene under the matrix of a texture.
    scene->visit(director.renderer(), Mat4::scaling(0.5f, 0.5f), 0);
    // The guest's (1, 1) is (11, 21) in the document, which gives x = 200 + 2 * 11 = 222 and y =
    // 300 + 2 * 79 = 458. The factor of 0.5 from the visit must not show up in it.
    const Vec2 corner = document->guest->toWorld({1, 1});
    EXPECT_NEAR(corner.x, 200 + 2 * 11, 0.01);
    EXPECT_NEAR(corner.y, 300 + 2 * (100 - 21), 0.01);
    const Vec2 back = document->guest->toNode(corner);
    EXPECT_NEAR(back.x, 1, 0.01);
    EXPECT_NEAR(back.y, 1, 0.01);
}
