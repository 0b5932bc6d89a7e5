/*
 * Runs an edit box, an application's whole life and the mapping of the design area without a
 * screen. A host stub notes requests in a list of steps, and the delegate, the application and a
 * dying node write into the same list as the host of their test, so one comparison at the end
 * checks both what happened and in which order. The application test works on shared state, the
 * director and the application itself, and its stages build on each other from start to quit.
 */
#include "DirectorFixture.h"

#include "platform/engine/base/Application.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/widgets/EditBox.h"
#include "support/Assertions.h"

#include <gmock/gmock.h>

using namespace pelio2d;
using testing::ElementsAre;

namespace {

using Steps = std::vector<std::string>;

/// A host without a screen, which writes down what it is asked.
class QuietHost : public Host {
public:
    explicit QuietHost(Steps& steps) : steps(steps) {}

    // Null on purpose: whatever runs on this host has to manage without a view.
    std::unique_ptr<View> openView(const std::string&, const GlAttributes&) override { return nullptr; }
    int dotsPerInch() const override { return 160; }
    std::string language() const override { return "en"; }
    std::string assetFolder() const override { return ""; }
    std::string writableFolder() const override { return ""; }
    void keepScreenOn(bool) override {}
    void showKeyboard(bool on) override { steps.push_back(on ? "keyboard opens" : "keyboard closes"); }
    bool openUrl(const std::string&) override { return false; }
    void quit() override { steps.push_back("host quits"); }

private:
    Steps& steps;
};

} // namespace

TEST_F(DirectorFixture, anEditBoxCollectsWhatIsTypedUntilItGoes)
{
    struct Delegate : EditBoxDelegate {
        void editBoxEditingDidBegin(EditBox*) override { steps.push_back("begins"); }
        void editBoxEditingDidEnd(EditBox*) override { steps.push_back("ends"); }
        void editBoxTextChanged(EditBox*, const std::string& text) override { steps.push_back(text); }
        void editBoxReturn(EditBox*) override { steps.push_back("return"); }
        Steps steps;
    } delegate;
    // The host writes into the delegate's list, which shows that the keyboard opens before editing
    // begins and closes before it ends.
    QuietHost host(delegate.steps);
    const Ref<EditBox> box = EditBox::create({0, 20}, "");
    box->setDelegate(&delegate);
    scene->addChild(box);

    // Nothing has been tapped yet, so this text has no receiver and must leave no step.
    Keyboard::type("lost");
    box->tap(scene);
    for (const char* text : {"a", "é", "\n"})
        Keyboard::type(text);
    // The text goes from "aé" to "a" to "". The é has two bytes in UTF-8 but must fall to one
    // erase, and the third erase finds nothing left and reports no change.
    Keyboard::erase();
    Keyboard::erase();
    Keyboard::erase();
    box->removeFromParent();
    Keyboard::type("lost");
    EXPECT_THAT(delegate.steps,
                ElementsAre("keyboard opens", "begins", "a", "aé", "return", "a", "", "keyboard closes", "ends"));
}

TEST(ApplicationTest, livesFromItsLaunchToTheLastScene)
{
    // Static, because the member functions of a local class cannot use automatic variables of the
    // function around it.
    static Steps steps;
    class Book : public Application {
        GlAttributes glAttributes() override
        {
            steps.push_back("attributes");
            return {};
        }
        bool didLaunch() override
        {
            steps.push_back("launched");
            Director::shared().runWithScene(Scene::create());
            return true;
        }
        void didEnterBackground() override { Director::shared().stopLoop(); }
        void willEnterForeground() override { Director::shared().startLoop(); }
        // The running scene must be gone by now; if it were still there, the list would say "too
        // early".
        void willQuit() override { steps.push_back(Director::shared().runningScene() ? "too early" : "stops workers"); }
    };
    struct LastNode : Node {
        ~LastNode() override { steps.push_back("the last node dies"); }
    };
    Application::setMaker([](JNIEnv*) { return new Book; });
    QuietHost host(steps);
    Director& director = Director::shared();
    ASSERT_TRUE(Application::start(host));
    {
        const support::ExpectedAssertions expected;
        EXPECT_FALSE(Application::start(host)) << "only once";
    }
    Application::frame();
    EXPECT_NE(director.runningScene(), nullptr);

    // Gives the number of director frames that one application frame brings: 0 in the background,
    // where the loop is stopped, and 1 after the return.
    const auto frames = [&] {
        const uint64_t before = director.frameNumber();
        Application::frame();
        return director.frameNumber() - before;
    };
    Application::toBackground();
    EXPECT_EQ(frames(), 0u);
    Application::toForeground();
    EXPECT_EQ(frames(), 1u);

    // The inner function is queued while the outer one runs, just before the end, and its capture
    // keeps the node alive. The node must die with that function before willQuit is called.
    director.runOnGlThread([&] {
        director.runOnGlThread([waiting = Ref<LastNode>(pooled(new LastNode))] {});
        director.end();
    });
    Application::frame();
    EXPECT_THAT(steps, ElementsAre("attributes", "launched", "the last node dies", "stops workers", "host quits"));
}

TEST(ViewTest, theDesignAreaCoversEveryFrame)
{
    struct Frame : View {
        explicit Frame(Size size) : size(size) {}
        Size frameSize() const override { return size; }
        void swapBuffers() override {}
        Size size;
    };
    // The design area is 1366 x 768 and the larger ratio wins. For 2048 x 1536 the ratios are
    // about 1.5 and 2, so the scale is 2, 1024 x 768 units are visible, and (1366 - 1024) / 2 =
    // 171 are cut off at each side.
    const struct {
        Size frame;
        float scale;
        Rect visible;
    } cases[] = {
        {{1366, 768}, 1, {0, 0, 1366, 768}},
        {{2048, 1536}, 2, {171, 0, 1024, 768}},
        {{2732, 1000}, 2, {0, 134, 1366, 500}},
    };
    for (const auto& [size, scale, visible] : cases) {
        const Frame view(size);
        EXPECT_EQ(view.scaleX(), scale);
        EXPECT_TRUE(view.visibleArea().equals(visible)) << size.width;
        // The view counts y downwards from its top and the world upwards, so the view's origin has
        // to come out at the greatest visible y.
        const Vec2 topLeft = view.toWorld(view.toViewLocation({0, 0}));
        EXPECT_EQ(topLeft.x, visible.getMinX());
        EXPECT_EQ(topLeft.y, visible.getMaxY());
    }
}
