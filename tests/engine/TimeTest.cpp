/*
 * Drives the director frame by frame and checks when its work is done: actions, timers, updates
 * and functions handed over from another thread. A test puts nodes on the fixture's scene, gives
 * them work, advances with runFrames and then compares counters or positions. A frame counts as a
 * sixtieth of a second, so the expected figures can be worked out by hand. Work of a node stops
 * with that node, while updates entered under a bare key stay until they are removed by hand.
 */
#include "DirectorFixture.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Scheduler.h"

#include <gmock/gmock.h>
#include <thread>

using namespace pelio2d;
using testing::ElementsAre;

namespace {

class TimeTest : public DirectorFixture {
protected:
    Ref<Node> addNode()
    {
        const Ref<Node> node = Node::create();
        scene->addChild(node);
        return node;
    }
};

} // namespace

TEST_F(TimeTest, anActionBeginsInTheNextFrameAndItsFirstStepCountsNoTime)
{
    const auto node = addNode();
    int calls = 0;
    director.runOnGlThread([&] {
        node->runAction(Sequence::create({MoveBy::create(0.1f, {60, 0}), Delay::create(0.05f),
                                          Call::create([&] { ++calls; }), MoveBy::create(0.1f, {0, 60})}));
    });
    const auto positionAfter = [&](int frames) {
        runFrames(frames);
        return std::make_pair(std::lround(node->getPositionX()), std::lround(node->getPositionY()));
    };
    // The first frame runs the handed-over function, and the second begins the action with a step
    // of zero. Three more frames are 0.05 s, half of the first move. After eight counted frames,
    // 0.133 s, the delay still holds.
    EXPECT_EQ(positionAfter(2), std::make_pair(0l, 0l));
    EXPECT_EQ(positionAfter(3), std::make_pair(30l, 0l));
    EXPECT_EQ(positionAfter(5), std::make_pair(60l, 0l));
    EXPECT_EQ(calls, 0);
    // Ten counted frames are 0.1667 s. The 0.0167 s beyond 0.15 go into the second move, a sixth
    // of its 0.1 s and so 10 of its 60 points.
    EXPECT_EQ(positionAfter(2), std::make_pair(60l, 10l)) << "0.15 s have passed, and the rest goes to the next member";
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(positionAfter(10), std::make_pair(60l, 60l));
    EXPECT_EQ(node->runningActionCount(), 0);
}

TEST_F(TimeTest, theLaterActionOfANodeHasTheLastWord)
{
    const auto node = addNode();
    node->runAction(FadeOut::create(1));
    node->runAction(FadeIn::create(1));
    // Half way through, the fade-out alone would leave about half the opacity. Nearly full opacity
    // shows that the fade-in writes after it.
    runFrames(30);
    EXPECT_GT(node->getOpacity(), 250);
}

TEST_F(TimeTest, anActionMayDestroyItsTarget)
{
    class Mortal : public Node {
    public:
        // The parameter hides the member, but both refer to the test's flag, which outlives the
        // node and so can still be read after its destruction.
        explicit Mortal(bool& alive) : alive(alive) { alive = true; }
        ~Mortal() override { alive = false; }
        bool& alive;
    };
    bool alive = false;
    int late = 0;
    // No Ref is held to this node, as that would keep it alive after removeAllChildren. The
    // pointer must not be used once the frames have run.
    Node* node = pooled(new Mortal(alive));
    scene->addChild(node);
    const Ref<Action> sequence = Sequence::create(
        {Call::create([&] { scene->removeAllChildren(); }), Call::create([&] { ++late; }), FadeOut::create(0)});
    node->runAction(sequence);
    node->runAction(Call::create([&] { ++late; }));
    runFrames(2);
    EXPECT_FALSE(alive);
    EXPECT_EQ(late, 0);
    // The sequence outlives its target through the test's Ref, so it must not keep a pointer to
    // the destroyed node.
    EXPECT_EQ(sequence->target(), nullptr);

    const auto other = addNode();
    other->runAction(sequence);
    runFrames(2);
    EXPECT_EQ(other->getParent(), nullptr) << "a stopped action can be run again";
}

TEST_F(TimeTest, anActionMayRunItselfAgain)
{
    const auto node = addNode();
    int rounds = 0;
    // Declared before it is assigned, so that the callback inside the sequence can name the
    // sequence itself.
    Ref<Action> again;
    again = Sequence::create({Call::create([&] {
                                  if (++rounds < 3)
                                      node->runAction(again);
                              }),
                              Delay::create(0.1f)});
    node->runAction(again);
    runFrames(4);
    EXPECT_EQ(rounds, 3);
    // Running an action from within itself restarts it instead of listing it twice. The third
    // round is still in its delay of six frames.
    EXPECT_EQ(node->runningActionCount(), 1);
    node->stopActions();
}

TEST_F(TimeTest, whatACallbackThrowsEndsThere)
{
    const auto node = addNode();
    int calls = 0;
    node->runAction(
        Sequence::create({Call::create([] { throw std::runtime_error("a script"); }), Call::create([&] { ++calls; })}));
    // An int is no std::exception, so a handler for that type alone would let it through.
    node->schedule("throws", 0, [](float) { throw 1; });
    node->schedule("counts", 0, [&](float) { ++calls; });
    runFrames(1);
    // One call comes from the member after the throwing one, the other from the second timer, both
    // within the same frame.
    EXPECT_EQ(calls, 2);
}

TEST_F(TimeTest, updatesComeInOrderAndMayComeAndGoMeanwhile)
{
    std::string order;
    char keys[4];
    Scheduler& scheduler = director.scheduler();
    // An update is known by the address of its key. The values in the array are never read.
    const auto add = [&](int i, Scheduler::Function function) { scheduler.addUpdate(&keys[i], std::move(function)); };
    // This function goes on using its captures after removing itself, so the scheduler must not
    // destroy it before it returns.
    add(0, [&](float) {
        order += 'a';
        scheduler.removeUpdate(&keys[0]);
        scheduler.removeUpdate(&keys[1]);
        add(3, [&](float) { order += 'd'; });
    });
    add(1, [&](float) { order += 'b'; });
    add(2, [&](float) { order += 'c'; });
    runFrames(2);
    // The first frame gives "ac", because b is removed before its turn and d has to wait. The
    // second gives "cd".
    EXPECT_EQ(order, "accd");
    for (const char& key : keys)
        scheduler.removeAll(&key);
}

TEST_F(TimeTest, aTimerOfASecondTicksEverySixtyFrames)
{
    const auto node = addNode();
    int ticks = 0;
    node->schedule("second", 1, [&](float seconds) {
        EXPECT_NEAR(seconds, 1, 0.001);
        ++ticks;
    });
    runFrames(59);
    EXPECT_EQ(ticks, 0);
    runFrames(541);
    EXPECT_EQ(ticks, 10);
}

TEST_F(TimeTest, aWorkerHandsOverWhileTheDirectorIsPaused)
{
    const auto node = addNode();
    int updates = 0, services = 0;
    std::thread::id ranOn;
    node->schedule("update", 0, [&](float) { ++updates; });
    director.services().addUpdate(&services, [&](float) { ++services; });
    director.pause();
    const auto handOver = [&] {
        std::thread([&] { director.runOnGlThread([&] { ranOn = std::this_thread::get_id(); }); }).join();
    };
    // The worker is joined before this returns, so the function is surely queued, yet it may not
    // run on the worker.
    handOver();
    EXPECT_EQ(ranOn, std::thread::id());
    runFrames(1);
    EXPECT_EQ(ranOn, std::this_thread::get_id());
    EXPECT_EQ(updates, 0);
    EXPECT_EQ(services, 1);
    director.services().removeAll(&services);

    ranOn = {};
    director.stopLoop();
    handOver();
    runFrames(1);
    EXPECT_EQ(ranOn, std::thread::id()) << "a stopped loop runs nothing";
    director.startLoop();
    runFrames(1);
    EXPECT_EQ(ranOn, std::this_thread::get_id());
}

TEST_F(TimeTest, aDialogLivesWhileTheMainSchedulerIsPaused)
{
    int book = 0, dialog = 0;
    const auto before = addNode();
    before->schedule("update", 0, [&](float) { ++book; });
    const auto counts = [&] {
        book = dialog = 0;
        runFrames(10);
        return std::make_pair(book, dialog);
    };

    director.pauseMainScheduler();
    director.pauseMainScheduler();
    auto made = addNode();
    made->schedule("update", 0, [&](float) { ++dialog; });
    EXPECT_EQ(counts(), std::make_pair(0, 10));

    director.resumeMainScheduler();
    EXPECT_EQ(counts(), std::make_pair(0, 10)) << "one of two pauses has ended";
    director.resumeMainScheduler();
    EXPECT_EQ(counts(), std::make_pair(10, 10)) << "what was made during the pause lives on";

    // The node made during the earlier pause now counts as an old one and sleeps too.
    director.pauseMainScheduler();
    EXPECT_EQ(counts(), std::make_pair(0, 0)) << "it was made before this pause";
    director.resumeMainScheduler();
    EXPECT_EQ(counts(), std::make_pair(10, 10));
}

TEST_F(TimeTest, aNodeSleepsOffTheStageUnlessItIsWokenByHand)
{
    const auto node = addNode();
    int updates = 0;
    node->schedule("update", 0, [&](float) { ++updates; });
    // Without cleanup the node keeps its timer, which merely pauses until resume, even though it
    // has no parent.
    node->removeFromParentAndCleanup(false);
    runFrames(3);
    EXPECT_EQ(updates, 0);
    node->resume();
    runFrames(3);
    EXPECT_EQ(updates, 3);
}
