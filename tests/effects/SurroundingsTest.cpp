/*
 * Draws each kind of soft effect under a moved, stretched and turned parent and checks that the
 * same points show the same colours in three places: on the screen, through a render texture and
 * after a lost context. The table of effects gives points that an effect must light and points
 * that it must leave black. A plain sprite drawn after the effect shows whether the effect left
 * the drawing state fit for what follows. Two further tests look at the fading edge of smooth
 * shapes and at the refusal of a brush that is not there.
 */
#include "EffectFixture.h"
#include "platform/engine/render/Outline.h"
#include "platform/engine/render/RenderTexture.h"
#include "ui/effects/Primitives.h"
#include "ui/effects/SmoothDrawNode.h"
#include "ui/effects/TriSprite.h"
#include "ui/effects/lights/Light.h"
#include "ui/effects/lights/LightNode.h"

namespace zu {
namespace {

using namespace pelio2d;

constexpr FloatColour red{1, 0, 0, 1};

struct SoftShapes : Node, CustomDrawInterface {
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override
    {
        // Node and CustomDrawInterface are separate bases, so the scene's draw call has to be
        // passed on by hand to lead to customDraw.
        CustomDrawInterface::draw(renderer, transform, flags);
    }
    void customDraw(const Mat4& transform) override
    {
        // The stretch from the first point to the second stays undrawn: the table below lists (10,
        // 12), which lies almost on it, among the free points, and (150, 50) on the last stretch
        // among the covered ones.
        const Vec2 line[] = {{0, 0}, {40, 50}, {100, 50}, {160, 50}};
        // The three shapes below are given no transform of their own, so it has to be set before
        // the first of them.
        useVertexColours(transform);
        Primitives::drawLine(10, 4, 1, 3, line, red);
        Primitives::Circle({-80, 0}, 20, 4, red).draw();
        Primitives::Trapezoid({{{-20, -90}, {20, -90}, {-10, -60}, {10, -60}}}, red, 4).draw();
    }
};

/// Shows its children through a render texture.
struct Offscreen : Node {
    Offscreen()
    {
        // A render texture holds its lowest row first, so unflipped it would appear upside down.
        shown->setFlippedY(true);
        // With the corner at the node's origin, a point of the texture falls on the same point of
        // the screen, and the test can use the same coordinates for both ways of drawing.
        shown->setAnchorPoint({0, 0});
    }
    void visit(Renderer& renderer, const Mat4& transform, uint32_t flags) override
    {
        target->begin({0, 0, 0, 1});
        // The children are drawn as if this node stood at the origin; its own transform is applied
        // once, to the sprite below.
        Node::visit(renderer, Mat4::identity, flags);
        target->end();
        // The sprite is not a child, so it is visited here, after end() has closed the target
        // whose texture it shows.
        shown->visit(renderer, transform, flags);
    }
    // The order of these two members matters: the sprite is made from the texture of the target.
    Ref<RenderTexture> target = RenderTexture::create(1366, 768);
    Ref<Sprite> shown = Sprite::create(target->texture());
};

struct Effect {
    const char* name;
    // A plain function pointer, so the lambdas in the table cannot capture anything.
    void (*addTo)(Node& parent);
    /// In the parent's space.
    std::vector<Vec2> covered, free;
};

// GoogleTest finds this function by its name and prints the effect's name in place of the bytes of
// the struct.
void PrintTo(const Effect& effect, std::ostream* out)
{
    *out << effect.name;
}

void addStroke(Node& parent, ShapeNode* node)
{
    // With 20 as the radius, the stroke reaches past its end at x 160, so (170, 50) is covered,
    // while (100, 75) lies 25 from its middle line and is free.
    node->drawSegment({40, 50}, {160, 50}, 20, red);
    parent.addChild(node);
}

template <class Kind>
void addLight(Node& parent, const Vec2& place, float distance)
{
    Lights::LightNode* night = Lights::LightNode::create(0);
    Kind* light = Kind::create(night);
    light->setPosition(place);
    light->setDistance(distance);
    parent.addChild(light);
    parent.addChild(night);
}

// The points sit close to the edges. The radial light at (100, 50) reaches 50 far: (130, 50) is 30
// away and lit, (155, 50) is 55 away and black. The spot light at the origin lights (50, 0), but
// neither (-50, 0) behind it nor (0, 60) beside it.
const Effect effects[] = {
    {"radialLight",
     [](Node& parent) {
         addLight<Lights::RadialLight>(parent, {100, 50}, 50);
     },
     {{100, 50}, {130, 50}, {100, 20}},
     {{155, 50}, {100, 105}}},
    {"spotLight", [](Node& parent) { addLight<Lights::SpotLight>(parent, {}, 150); }, {{50, 0}}, {{-50, 0}, {0, 60}}},
    {"colouredMesh",
     [](Node& parent) { parent.addChild(TriSprite::create("TriSprites/1_4.tri", 0.5f)); },
     {{70, 50}},
     {{10, 55}, {70, -10}}},
    {"texturedMesh",
     [](Node& parent) { parent.addChild(TriSprite::create("TriSprites/1_3.tri", 0.5f)); },
     {{42, 170}},
     {{10, 170}}},
    {"smoothStroke", [](Node& parent) { addStroke(parent, SmoothDrawNode::create(1)); }, {{170, 50}}, {{100, 75}}},
    {"texturedStroke",
     [](Node& parent) { addStroke(parent, SmoothDrawNodeWithTexture::create("map/brush.png", 1)); },
     {{50, 50}, {75, 55}, {100, 45}, {125, 50}, {170, 50}},
     {{100, 75}}},
    {"primitives",
     [](Node& parent) { parent.addChild(pooled(new SoftShapes)); },
     {{150, 50}, {-80, 10}, {0, -70}},
     {{100, 70}, {10, 12}, {-80, 30}, {22, -62}}},
};

struct Surroundings : EffectFixture, testing::WithParamInterface<Effect> {};

TEST_P(Surroundings, LeaveAnEffectAsItIsAndTheNextSpriteRight)
{
    const Ref<Node> parent = Node::create();
    // Uneven scale together with rotation makes an effect miss its points if it uses only a part
    // of the transform.
    parent->setPosition(600, 400);
    parent->setScale(1.6f, 0.9f);
    parent->setRotation(70);
    GetParam().addTo(*parent);
    // Added after the effect and so drawn after it. The picture is 40 by 20, with the left half
    // green and the right half transparent; the points at x -160 and -140 are the middles of the
    // two halves.
    Sprite* next = Sprite::create(texture({"g "}, 20));
    parent->addChild(next);
    next->setPosition(-150, 100);
    // The parent's own transform is the whole way to the world, in the scene as well as in
    // Offscreen, which draws its children from the identity.
    const auto inWorld = [&](const Vec2& point) { return parent->nodeToParent().transform(point); };

    scene->addChild(parent);
    host.frames(1);
    std::vector<RgbColour> plain;
    for (const Vec2& point : GetParam().covered) {
        const ByteColour colour = host.colourAt(inWorld(point).x, inWorld(point).y);
        // Without this check an effect that draws nothing would pass, since black would later be
        // compared with black.
        EXPECT_GT(colour.r + colour.g + colour.b, 150) << point.x << ", " << point.y;
        plain.emplace_back(colour.r, colour.g, colour.b);
    }
    const auto expectSamePicture = [&](const char* where) {
        SCOPED_TRACE(where);
        host.frames(1);
        for (size_t index = 0; index < plain.size(); ++index)
            expectColour(inWorld(GetParam().covered[index]), plain[index]);
        for (const Vec2& point : GetParam().free)
            expectColour(inWorld(point), {0, 0, 0});
        EXPECT_EQ(colours({inWorld({-160, 100}), inWorld({-140, 100})}), "gk");
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
    };
    expectSamePicture("on the screen");

    // Out of the scene it hears no notice of the new context.
    parent->removeFromParent();
    // The loss comes before Offscreen is made, so the render texture belongs to the new context,
    // while the effect still holds what it made in the old one.
    host.loseContext();
    Node* offscreen = pooled(new Offscreen);
    offscreen->addChild(parent);
    scene->addChild(offscreen);
    expectSamePicture("in a render texture");

    // This time the effect and the render texture are both in the scene when the context goes.
    host.loseContext();
    expectSamePicture("after a lost context");
    EXPECT_THAT(log.failures(), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Effects, Surroundings, testing::ValuesIn(effects));

using SmoothStrokes = EffectFixture;

TEST_F(SmoothStrokes, FadeOverTheirOuterFifth)
{
    ShapeNode* node = SmoothDrawNode::create(1);
    // The half pixel puts the centre of the dot on the centre of a pixel.
    node->drawDot({300.5f, 300.5f}, 200, {1, 1, 1, 1});
    node->drawSolidRect({600, 100}, {700, 200}, {1, 1, 1, 0.5f});
    scene->addChild(node);
    host.frames(1);
    // The fade runs from 160 to 200 around the dot: x 459 is still full white and x 501 is
    // outside. The rectangle is white at half opacity over black, which gives the grey.
    EXPECT_EQ(colours({{300, 300}, {459, 300}, {501, 300}, {650, 150}}), "wwkh");
    // About 180 from the centre, midway through the fade. A straight fade would give about 128
    // here, so 106 also fixes the shape of the curve.
    expectColour({480, 300}, {106, 106, 106});
}

TEST_F(SmoothStrokes, RefuseAMissingBrush)
{
    EXPECT_FALSE(SmoothDrawNodeWithTexture::create("map/none.png", 1));
    EXPECT_TRUE(log.contains("The brush map/none.png cannot be loaded"));
}

} // namespace
} // namespace zu
