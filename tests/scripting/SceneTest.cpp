/*
 * Drives the pelio2d module from Python code and compares what scripts get back with what the
 * engine holds. The fixture imports the module's names for each test, and give puts an engine node
 * among them; statements then go through run and expressions through value. Both turn a Python
 * error into a text, which is why failing calls can be checked like results. The tests go from
 * plain values over the node tree and its reference counts to a scene that a script from the
 * package builds on a headless host.
 */
#include "scripting/Scripts.h"

#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Files.h"
#include "platform/package/Package.h"
#include "scripting/nodes/NodeObject.h"

namespace python = boost::python;
using namespace pelio2d;

namespace {

class SceneScripts : public Scripts {
protected:
    SceneScripts() { EXPECT_EQ(run("from pelio2d import *"), ""); }

    // The handle takes over the Python reference from ownNode without counting it again, so the
    // entry in names is what keeps the script's side alive until it is deleted, rebound or
    // cleared.
    void give(const char* name, Node* node) { names[name] = python::object(python::handle<>(pypelio::ownNode(node))); }
};

TEST_F(SceneScripts, CalculateWithSizesAndRectangles)
{
    // The circle around (20, 5) with radius 5 begins at x 15, and the rectangle ends at 10, so
    // they do not meet. Rect.ZERO must still equal an empty Rect after setRect has been called on
    // it: a script cannot change the constant.
    const struct {
        const char* expression;
        const char* expected;
    } cases[] = {
        {"[(s.width, s.height) for s in (Size(2, 4) * 0.5, Size(1, 1) + Size(2, 3), Size((5, 6)), Size())]",
         "[(1.0, 2.0), (3.0, 4.0), (5.0, 6.0), (0.0, 0.0)]"},
        {"ByteColour(1, 2, 3, 255).a, ByteColour().r", "(255, 0)"},
        {"Rect(1, 2, 10, 20).origin, Rect(1, 2, 10, 20).getMidX()", "((1.0, 2.0), 6.0)"},
        {"Rect(0, 0, 10, 10).containsPoint((5, 10)), Rect(0, 0, 10, 10).intersectsCircle((20, 5), 5)", "(True, False)"},
        {"Rect.ZERO.setRect(1, 2, 3, 4), Rect.ZERO.equals(Rect())", "(None, True)"},
        {"Rect(0, 0, 1, 1).containsPoint(5)", "ArgumentError: Python argument types in"},
    };
    // Only as many characters as expected has are compared, so a longer result with the same start
    // passes too.
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(value(expression).substr(0, strlen(expected)), expected) << expression;

    // The size is a view into its rectangle, and keeps it alive.
    EXPECT_EQ(run("r = Rect(0, 0, 1, 1)\nr.size.width = 7\nr.origin = (3, 4)\ns = r.size"), "");
    // The right edge is the new origin 3 plus the width 7 that was written through r.size.
    EXPECT_EQ(value("r.getMaxX(), s.width"), "(10.0, 7.0)");
    EXPECT_EQ(run("del r"), "");
    EXPECT_EQ(value("s.width"), "7.0");
}

TEST_F(SceneScripts, WalkAndChangeTheTree)
{
    const Ref<Node> root = Ref<Node>::adopt(new Node);
    give("root", root);
    EXPECT_EQ(run(R"(
a, b, c = Layer.create(), Layer.create(), Layer.create()
root.addChild(a, 2, 'sky')
root.addChild(b, 1, 5)
b.addChild(c)
a.setAnchorPoint((0.5, 1))
a.setPosition((10, 20)); a.setPositionX(11)
b.setScale(2, 3); b.setRotation(90); b.setVisible(False)
)"),
              "");
    EXPECT_EQ(value("a.getAnchorPoint(), a.getPosition(), b.getScaleY(), b.getRotation(), b.isVisible()"),
              "((0.5, 1.0), (11.0, 20.0), 3.0, 90.0, False)");
    EXPECT_EQ(value("[type(child).__name__ for child in root.getChildren()]"), "['Layer', 'Layer']");
    // The third argument of addChild is a tag if it is a number and a name if it is a text.
    EXPECT_EQ(value("root.getChildByTag(5).isVisible(), root.getChildByName('sky').getPositionY()"), "(False, 20.0)");
    EXPECT_EQ(value("root.getParent(), root.getChildByTag(6), Sprite.create('no such picture.png')"),
              "(None, None, None)");
    EXPECT_EQ(run("root.removeChild(b)\nroot.removeChildByName('sky', True)"), "");
    // b has left the tree, but the script's variable still holds it together with its child c,
    // whose parent is therefore still b with the vertical scale 3.
    EXPECT_EQ(value("len(root.getChildren()), b.getChildren()[0].getParent().getScaleY()"), "(0, 3.0)");
    EXPECT_EQ(run("Node()").substr(0, 12), "RuntimeError");
}

// What a script holds lives, and nothing is held for longer.
TEST_F(SceneScripts, CountTheNodesThatTheyHold)
{
    const Ref<Node> node = Ref<Node>::adopt(new Node);
    give("node", node);
    // One reference belongs to the Ref above, which adopted the node, and one to the script.
    EXPECT_EQ(node->referenceCount(), 2);
    EXPECT_EQ(run("weak = node.getWeakReference()"), "");
    EXPECT_EQ(node->referenceCount(), 2);
    EXPECT_EQ(run("del node"), "");
    EXPECT_EQ(node->referenceCount(), 1);
}

/// Known to scripts through its base alone.
class Moon : public Sprite {};

TEST_F(SceneScripts, GetTheClosestClassOfANode)
{
    const Ref<Node> moon = Ref<Node>::adopt(new Moon);
    give("moon", moon);
    EXPECT_EQ(value("type(moon).__name__"), "Sprite");
}

// Scripts call it as "read". A missing file gives None instead of an error.
python::object readAsset(const std::string& path)
{
    return Files::exists(path) ? python::object(Files::text(path)) : python::object();
}

// The start of every book: a script from the package puts an importer in place and builds what is seen first.
TEST_F(SceneScripts, BuildAScene)
{
    desktop::HeadlessHost host;
    Package::setFolder(BOOK_TEST_DATA "/package/");
    Director::shared().setView(View::create("scripts"));
    Scene* scene = Scene::create();
    Director::shared().runWithScene(scene);
    give("scene", scene);

    names["read"] = python::make_function(&readAsset);
    EXPECT_EQ(run(Files::text("zupython/start.py")), "");
    host.frames(2);

    host.picture().save(BOOK_TEST_OUTPUT "/scene.png");
    const auto orange = [&](float x, float y) {
        const ByteColour colour = host.colourAt(x, y);
        return colour.r > 200 && colour.g < 240 && colour.b < 150;
    };
    // Five columns stand 200 apart around 683. At the height 440 the point moves 17 towards the
    // middle for each column's distance from it: 283 is two columns out and is checked at 317, and
    // 1083 at 1049.
    for (float x : {283, 483, 683, 883, 1083})
        EXPECT_TRUE(orange(x + (683 - x) / 200 * 17, 440) && orange(x, 200)) << x;
    // The alpha is taken from the picture itself, so only red, green and blue are compared.
    EXPECT_EQ(host.colourAt(100, 100), ByteColour(0, 0, 0, host.colourAt(100, 100).a));

    // The fixture clears its names only after the local host is gone, so the script has to let go
    // of the scene here, while the host can still run frames.
    Director::shared().replaceScene(Scene::create());
    run("scene = None");
    host.frames(2);
}

} // namespace
