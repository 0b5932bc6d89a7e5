/*
 * Checks how news of the app's life, key presses and the play time reach those who wait for them,
 * above all when the list of receivers changes during delivery. Hearer and Delegate write their
 * names into a shared list when called and can then run a function that removes or adds others.
 * The last test puts a GameScene on the stage, runs frames by hand and reads the calls recorded by
 * ServicesFixture.
 */
#include "ServicesFixture.h"
#include "core/AppLifeController.h"
#include "core/GameScene.h"
#include "core/KeyController.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/scene/Scene.h"

#include <memory>

namespace zu {
namespace {

using testing::ElementsAre;
using Names = std::vector<std::string>;

// Nobody registers it by hand: being constructed is enough to be told, and being destroyed ends
// that.
struct Hearer : AppLifeListener {
    Hearer(std::string name, Names& heard, std::function<void()> then = {})
        : name(std::move(name)), heard(heard), then(std::move(then))
    {
    }
    void applicationDidEnterBackground() override
    {
        // Comes first, because the function that follows may destroy this object; nothing of it is
        // used afterwards.
        heard.push_back(name);
        if (then)
            then();
    }
    std::string name;
    Names& heard;
    std::function<void()> then;
};

TEST(LifeBroadcast, ReachesWhoeverIsThereInOrderOfConstruction)
{
    // Declared before the hearers, which keep a reference to it, and so outlives them.
    Names heard;
    std::unique_ptr<Hearer> self, later, added;
    // Changes the list in the middle of a broadcast: "later" goes before its turn, and "added"
    // joins at the end. The check for an existing one keeps the second broadcast from building it
    // again.
    const Hearer first("first", heard, [&] {
        later.reset();
        if (!added)
            added = std::make_unique<Hearer>("added", heard);
    });
    self = std::make_unique<Hearer>("self", heard, [&] { self.reset(); });
    later = std::make_unique<Hearer>("later", heard);
    Hearer last("last", heard);

    AppLifeController::applicationDidEnterBackground();
    // "later" is not called any more, "self" may end itself during its own turn, and "added" still
    // hears the broadcast in which it was made.
    EXPECT_THAT(heard, ElementsAre("first", "self", "last", "added"));
    heard.clear();
    // Unlike the others that dropped out, this one is still alive, so removal alone must silence
    // it.
    AppLifeController::get().removeListener(&last);
    AppLifeController::applicationDidEnterBackground();
    EXPECT_THAT(heard, ElementsAre("first", "added"));
}

struct Delegate : KeyDelegate {
    Delegate(std::string name, Names& asked) : name(std::move(name)), asked(asked) {}
    // The controller is given plain pointers, so a delegate has to leave before it is gone.
    ~Delegate() override { KeyController::shared().removeDelegate(this); }
    bool keyPressed(int code) override
    {
        asked.push_back(name + " " + std::to_string(code));
        if (then)
            then();
        return handles;
    }
    std::string name;
    Names& asked;
    bool handles = false;
    std::function<void()> then;
};

TEST(KeyRouting, AsksByPriorityUntilOneHandlesTheKey)
{
    Names asked;
    KeyController& keys = KeyController::shared();
    // Asked from the highest priority down, and those of equal priority in the order they were
    // added. "off" would come first with 9 but is disabled.
    Delegate low("low", asked), high("high", asked), equal("equal", asked), off("off", asked);
    auto gone = std::make_unique<Delegate>("gone", asked);
    keys.addDelegate(&low, 1);
    keys.addDelegate(&high, 5);
    keys.addDelegate(&equal, 5);
    keys.addDelegate(&off, 9);
    keys.addDelegate(gone.get(), 3);
    off.setKeyEnabled(false);
    // Runs while the key is being passed on: the next in line but one is destroyed, and the
    // current one leaves. "equal" and "low" must still be asked.
    high.then = [&] {
        gone.reset();
        keys.removeDelegate(&high);
    };

    // Released, not pressed; and Enter is the centre key for everyone.
    auto& events = pelio2d::Director::shared().events();
    events.key(pelio2d::KeyCode::Enter, true);
    events.key(pelio2d::KeyCode::Enter, false);
    EXPECT_THAT(asked, ElementsAre("high 163", "equal 163", "low 163"));
    equal.handles = true;
    // "high" has left by now, so "equal" is first, and as it handles the key, "low" is not asked.
    EXPECT_TRUE(keys.onClick(6));
    EXPECT_EQ(asked.back(), "equal 6");
}

TEST(KeyRouting, LeavesTheKeysToATextThatIsEdited)
{
    Names asked;
    Delegate scene("scene", asked);
    KeyController::shared().addDelegate(&scene, 1);
    auto& events = pelio2d::Director::shared().events();
    pelio2d::TextReceiver text;
    pelio2d::Keyboard::attach(text);
    events.key(pelio2d::KeyCode::Right, true);
    events.key(pelio2d::KeyCode::Right, false);
    // Pressed while the text has the keys and released after it let go. The release alone must not
    // reach the scene; the full press and release at the end does.
    events.key(pelio2d::KeyCode::Enter, true);
    pelio2d::Keyboard::detach(text);
    events.key(pelio2d::KeyCode::Enter, false);
    EXPECT_THAT(asked, testing::IsEmpty()) << "the key that ended the editing is no press of a button";
    events.key(pelio2d::KeyCode::Enter, true);
    events.key(pelio2d::KeyCode::Enter, false);
    EXPECT_THAT(asked, ElementsAre("scene 163"));
}

struct PlayScene : ServicesFixture {};

TEST_F(PlayScene, ChecksThePlayTimeWhileItIsOnTheStage)
{
    pelio2d::Director& director = pelio2d::Director::shared();
    const pelio2d::Ref<pelio2d::Scene> stage = pelio2d::Scene::create();
    const auto scene = pelio2d::Ref<GameScene>::adopt(new GameScene);
    stage->addChild(scene);
    director.replaceScene(stage);
    director.runFrame();
    director.runFrame();
    EXPECT_THAT(calls, ElementsAre("run", "run")) << "at the entry and after it; no limit, no check";

    // From here the scene asks for the play time in every frame. The fixture answers by calling
    // left at once, so one frame records the check, the scene's own callback and the way to the
    // menu.
    isLimited = true;
    scene->updateCallback([&] { calls.push_back("first"); });
    calls.clear();
    director.runFrame();
    EXPECT_THAT(calls, ElementsAre("check level", "first", "menu"));
    scene->pause();
    director.runFrame();
    // A paused scene adds nothing to the three calls; after resume one frame adds three more.
    EXPECT_EQ(calls.size(), 3u);
    scene->resume();
    director.runFrame();
    EXPECT_EQ(calls.size(), 6u);

    director.replaceScene(pelio2d::Scene::create());
    director.runFrame();
    EXPECT_EQ(calls.back(), "stop");
    // The fixture reports 125000 milliseconds, of which two whole minutes are logged.
    EXPECT_THAT(log.lines(), testing::Contains("TIMER: 2 m"));
}

} // namespace
} // namespace zu
