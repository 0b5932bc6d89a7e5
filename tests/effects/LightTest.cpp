/*
 * Checks how lights brighten a darkened scene, by drawing frames and reading pixels back. Lights
 * are created for a LightNode but added to the scene beside it, and the node gathers them into a
 * map that is multiplied with the picture and added to it. The tests cover this arithmetic, the
 * drawing order, lights or nodes that go away, maps that are kept, and refused input. The last
 * test makes its own hosts, because it needs other screen sizes.
 */
#include "ui/effects/lights/Light.h"
#include "EffectFixture.h"
#include "platform/engine/render/ShaderProgram.h"
#include "platform/engine/scene/ColourLayer.h"
#include "support/Assertions.h"
#include "ui/effects/lights/LightNode.h"
#include "ui/effects/lights/ShaderBuilder.h"

namespace zu::Lights {
namespace {

using namespace pelio2d;

// A grey layer of 100 lies below the light node, so a pixel that no light or darkness touches
// reads 100 in each channel.
struct Lighting : EffectFixture {
    Lighting()
    {
        scene->addChild(ColourLayer::create({100, 100, 100, 255}));
        scene->addChild(night, 1);
    }

    template <class Kind = RadialLight>
    Kind* addLight(const Vec2& place, const FloatColour& colour = {1, 1, 1, 1})
    {
        // The node is given at creation, while the light's parent is the scene: the node accepts
        // no children.
        Kind* light = Kind::create(night);
        light->setPosition(place);
        light->setColor(colour);
        scene->addChild(light);
        return light;
    }

    LightNode* night = LightNode::create(1);
};

TEST_F(Lighting, MultipliesAndAddsItsMap)
{
    Light* light = addLight({400, 500});
    light->setIntensity(0.8f);
    light->setColor({1, 0.5f, 0, 1});
    const Vec2 halfway(500, 500), unlit(400, 268);
    // Halfway out the light has half its strength, so red gets 255 * 0.8 * 0.5 = 102. In full
    // darkness the pixel is 100 * 0.4 + 102 = 142. Without darkness the factor is already 1 and
    // goes no higher, which gives 100 + 102 = 202. The darkness colour counts in proportion to the
    // darkness, so blue has no effect in the first row.
    const struct {
        uint8_t darkness;
        FloatColour colour;
        RgbColour halfway, unlit;
    } rows[] = {{0, {0, 0, 1, 1}, {202, 151, 100}, {100, 100, 100}},
                {255, {0, 0, 0, 1}, {142, 71, 0}, {0, 0, 0}},
                {128, {0, 0, 0.4f, 1}, {192, 121, 93}, {50, 50, 121}}};
    for (const auto& row : rows) {
        night->setDarkness(row.darkness);
        night->setDarknessColor(row.colour);
        host.frames(1);
        expectColour(halfway, row.halfway);
        expectColour(unlit, row.unlit);
    }
}

TEST_F(Lighting, DrawsRadialLightsOverSpotLightsAndSkipsHiddenOnes)
{
    night->setDarkness(255);
    // The radial light is added first and would be covered if lights were drawn in the order of
    // their creation. Hiding it must bring out the green spot light below.
    Light* radial = addLight({600, 400}, {1, 0, 0, 1});
    addLight<SpotLight>({500, 400}, {0, 1, 0, 1});
    host.frames(1);
    EXPECT_EQ(colours({{600, 400}}), "r");
    radial->setVisible(false);
    host.frames(1);
    EXPECT_EQ(colours({{600, 400}}), "g");
}

TEST_F(Lighting, SurvivesTheEndOfALightOrOfItsNode)
{
    night->setDarkness(255);
    Light* first = addLight({200, 200});
    Light* second = addLight({800, 200});
    host.frames(1);
    first->removeFromParent();
    // Removing a light may leave a last reference in the pool. Emptying it ends the light before
    // the next frame, so the node must already have forgotten it.
    Object::emptyPool();
    host.frames(1);
    EXPECT_EQ(colours({{200, 200}, {800, 200}}), "kw");

    // Now the node goes first, and the light has to outlive it and then leave without it. With
    // both gone the plain grey layer is back.
    night->removeFromParent();
    host.frames(1);
    second->removeFromParent();
    host.frames(1);
    expectColour({800, 200}, {100, 100, 100});
}

TEST_F(Lighting, KeepsAMapThatIsRenderedOnceAlsoOverALostContext)
{
    night->setDarkness(255);
    // The first frame draws the map, and losing the context forces it to be drawn again. The later
    // move must not show: "wk" is the old place, and a fresh map would give "kw".
    night->setRenderOnce(true);
    Light* light = addLight({200, 200});
    host.frames(1);
    host.loseContext();
    host.frames(1);
    light->setPosition(800, 200);
    host.frames(1);
    EXPECT_EQ(colours({{200, 200}, {800, 200}}), "wk");
}

TEST_F(Lighting, RefusesChildrenAndNullAndSaysAMissingShaderOnce)
{
    const support::ExpectedAssertions expected;
    night->addChild(Node::create());
    night->registerLight(nullptr);
    EXPECT_TRUE(night->getChildren().empty());

    // The shader file has to go before the first frame that draws a light. That frame may report
    // it, and the log is cleared after it, so a message repeated in the second frame would be
    // seen.
    files.remove("zuGLP/LightsRadial.glp");
    addLight({200, 200});
    host.frames(1);
    log.clear();
    host.frames(1);
    expectColour({200, 200}, {100, 100, 100});
    EXPECT_THAT(log.failures(), testing::IsEmpty());
}

TEST_F(Lighting, HasBuiltInShaderTextsThatLink)
{
    for (const LightKind kind : {LightKind::Spot, LightKind::Radial}) {
        const auto [vertex, fragment] = ShaderBuilder::Support::getShaderCode(kind);
        ShaderProgram* program = ShaderProgram::create(vertex, fragment);
        ASSERT_TRUE(program && program->link());
        // A uniform that the program doesn't have gets a negative location, so the smaller of the
        // two shows whether both exist.
        EXPECT_GE(std::min(program->uniform("u_matrix"), program->uniform("u_color")), 0);
    }
}

TEST(LightingOnOtherScreens, ShinesWhereTheLightIs)
{
    const support::TempPackage files(BOOK_TEST_OUTPUT);
    files.linkFrom(BOOK_SAMPLE_PACKAGE);
    for (const auto& [width, height] : {std::pair(1200, 540), {800, 600}}) {
        desktop::HeadlessHost host({width, height, 160, "en", files.package, files.writable, ""});
        Director::shared().setView(View::create("test"));
        Scene* scene = Scene::create();
        LightNode* night = LightNode::create(1);
        Light* light = RadialLight::create(night);
        light->setPosition(300, 600);
        light->setDistance(60);
        scene->addChild(light);
        scene->addChild(night);
        Director::shared().replaceScene(scene);
        host.frames(1);
        // The points lie 30 units from a light that reaches 60, so each has half of 255. Testing
        // all four sides shows a map that is shifted or stretched on a screen of another shape.
        for (const Vec2 halfway : {Vec2(270, 600), {330, 600}, {300, 570}, {300, 630}})
            EXPECT_NEAR(host.colourAt(halfway.x, halfway.y).r, 128, 8) << width;
        // The scene is replaced and a frame is drawn while this round's host still exists, so the
        // nodes can go before their drawing context does.
        Director::shared().replaceScene(Scene::create());
        host.frames(1);
    }
}

} // namespace
} // namespace zu::Lights
