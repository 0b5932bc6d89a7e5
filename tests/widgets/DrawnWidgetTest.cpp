/*
 * Draws widgets into a real scene and compares single pixels of the result with the expected
 * colours, adding checks of sizes, boxes and running scenes where pixels would not tell enough. A
 * pixel shows the last frame drawn, so each change has to be followed by a frame before it is
 * read.
 */
#include "platform/engine/base/Application.h"
#include "platform/engine/scene/ColourLayer.h"
#include "support/BookFixture.h"
#include "ui/widgets/KavoLabelTTF.h"
#include "ui/widgets/LabelTTF.h"
#include "ui/widgets/MaskingNode.h"
#include "ui/widgets/Scale9Sprite.h"
#include "ui/widgets/TextureFunctions.h"
#include "ui/widgets/Theme.h"
#include "ui/widgets/TransitionReplaceScene.h"

namespace zu {
namespace {

using namespace pelio2d;
// Pixels are compared exactly, so a blended edge matches none of these.
constexpr ByteColour red{255, 0, 0, 255}, white{255, 255, 255, 255}, black{0, 0, 0, 255};

struct DrawnWidgets : support::BookFixture {
    void SetUp() override { start("en", support::smallTablet); }
    ByteColour at(const Vec2& point) { return host->colourAt(point.x, point.y); }
};

TEST_F(DrawnWidgets, ALabelIsUprightAndOutlinedAlsoAfterALostContext)
{
    scene->addChild(ColourLayer::create(red));
    const auto label = [](float radius) { return LabelTTF::create("L", fonts::bodyBold, 300, radius); };
    // A radius of 2.5 takes 3 whole units on each side, hence 6.
    EXPECT_EQ(label(2.5f)->getContentSize().width - label(0)->getContentSize().width, 6);
    LabelTTF* letter = place(*scene, label(12), {400, 400});

    // The colours on the way down through the foot of the letter.
    const auto crossed = [&] {
        frames(1);
        std::string colours;
        // Steps of 2 cannot jump over an outline of 12. Mixed colours are skipped and repeats
        // merged, so an upright L reads red, outline, fill, outline, red; upside down, its foot
        // would not be on this path.
        for (float y = 400; y > 200; y -= 2) {
            const ByteColour seen = at({460, y});
            const char name = seen == red ? 'r' : seen == white ? 'w' : seen == black ? 'b' : 0;
            if (name && (colours.empty() || colours.back() != name))
                colours += name;
        }
        return colours;
    };
    EXPECT_EQ(crossed(), "rbwbr");
    Application::recreateGl();
    EXPECT_EQ(crossed(), "rbwbr");

    letter->setFlippedY(true);
    // With these factors the label adds nothing to what is beneath it. Were they or the flip
    // applied while the text is painted again, the texture would stay blank or upside down after
    // both are reset.
    letter->setBlend({GL_ZERO, GL_ONE});
    Application::recreateGl();
    letter->setFlippedY(false);
    letter->setBlend(BlendFactors::premultiplied);
    EXPECT_EQ(crossed(), "rbwbr") << "flips and blending are not painted into the new texture";
}

TEST_F(DrawnWidgets, StackedLinesDropEmptyOnesAndKeepTheirGap)
{
    // The text splits into four lines, two of them empty, and these leave neither a child nor an
    // extra gap.
    const auto lines =
        KavoLabelTTF::create("\none\n\ntwo", fonts::body, 30, {300, 5}, HorizontalAlignment::Left, {}, 10)
            ->getChildren();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_FLOAT_EQ(lines[0]->getBoundingBox().getMinY() - lines[1]->getBoundingBox().getMaxY(), 10);
}

TEST_F(DrawnWidgets, TheTextureHelpersFillAndMeasure)
{
    const Ref<Texture> texture = Function::createPLTexture2DWithSize({100.5f, 60}, PixelFormat::Rgba8888, 1, 0, 0, 1);
    place(*scene, Sprite::create(texture), {200, 200});
    frames(1);
    // The sprite reaches to about 250 and 230, so this point near its corner shows that the whole
    // area is filled.
    EXPECT_EQ(at({245, 225}), red);
    EXPECT_FALSE(Function::createPLTexture2DWithSize({1e9f, 1e9f}, PixelFormat::Rgba8888, 1, 0, 0, 1));
    EXPECT_NEAR(Function::calAngleFromCosAndSin(0.81915206f, 0.57357645f), 35, 1e-3);
    // A full turn stands for the angle zero.
    EXPECT_EQ(Function::calAngleFromCosAndSin(1, 0), 360);
}

TEST_F(DrawnWidgets, ANinePatchKeepsItsCornersAlsoFromARotatedFrame)
{
    // Each ninth of a picture of 90 x 60 has a shade of its own.
    const auto shade = [](int column, int row) { return ByteColour(column * 100, row * 100, 50, 255); };
    for (const bool rotated : {false, true}) {
        // The picture lies 5 pixels inside the texture. Rotated, it is turned clockwise by a
        // quarter: its top left pixel goes to column 64 of row 5 instead of column 5.
        std::vector<ByteColour> pixels(100 * 100);
        for (int y = 0; y < 60; ++y)
            for (int x = 0; x < 90; ++x)
                pixels[rotated ? (x + 5) * 100 + 64 - y : (y + 5) * 100 + x + 5] = shade(x / 30, y / 20);
        auto* texture = pooled(new Texture);
        ASSERT_TRUE(texture->initWithData(pixels.data(), PixelFormat::Rgba8888, 100, 100, {100, 100}));
        auto* sprite = CScale9Sprite::createWithSpriteFrame(SpriteFrame::create(texture, {5, 5, 90, 60}, rotated));
        sprite->setPreferredSize({400, 200});
        place(*scene, sprite, {300, 200});
        frames(1);
        // The sprite spans 100 to 500 across and 100 to 300 up. The outer points lie 24 and 14
        // inside its edges, within corners that keep their 30 x 20; y falls because row 0 is the
        // top.
        const float x[] = {124, 300, 476}, y[] = {286, 200, 114};
        for (int part = 0; part < 9; ++part)
            EXPECT_EQ(at({x[part % 3], y[part / 3]}), shade(part % 3, part / 3)) << part << ", rotated " << rotated;

        sprite->setColor({0, 255, 255});
        // Corners of 45 x 30 use up the whole 90 x 60 and leave no middle. The bottom right shade
        // (200, 200, 50) loses its red to the tint, which makes it equal to shade(0, 2).
        sprite->setCapInsets({45, 30, 0, 0});
        frames(1);
        EXPECT_EQ(at({x[2], y[2]}), shade(0, 2)) << "size and colour stay, and so do corners without a centre";
        sprite->removeFromParent();
    }
}

TEST_F(DrawnWidgets, ChildrenShowOnlyWhereTheMaskWasDrawn)
{
    MaskingNode* node = place(*scene, MaskingNode::create(200, 200), {100, 100});
    node->addChild(ColourLayer::create(red, {400, 50}));
    // Two strips, 0 to 80 and 150 to 230, are drawn in separate passes, and the second must not
    // erase the first. The node ends at 200, so x = 310, which is 210 inside it, stays black
    // although strip and child both reach it.
    for (const float x : {0.f, 150.f}) {
        node->maskBegin();
        ColourLayer::create(white, {80, 100})->visit(director.renderer(), Mat4::translation(x, 0), 0);
        node->maskEnd();
    }
    frames(1);
    for (const auto& [point, colour] : {std::pair(Vec2(120, 120), red),
                                        {{280, 120}, red},
                                        {{210, 120}, black},
                                        {{120, 170}, black},
                                        {{310, 120}, black}})
        EXPECT_EQ(at(point), colour) << point.x << ", " << point.y;
}

TEST_F(DrawnWidgets, ADelayedChangeEntersTheNextSceneOnceAndLate)
{
    struct CountingScene : Scene {
        void onEnter() override { ++entries, Scene::onEnter(); }
        int entries = 0;
    };
    const auto next = Ref<CountingScene>::adopt(new CountingScene);
    next->addChild(ColourLayer::create(white));
    scene->addChild(ColourLayer::create(red));
    director.replaceScene(TransitionReplaceScene::create(1, next));
    seconds(0.8);
    // Until the second is over, a scene tagged 333 runs in between and still shows the old red
    // one.
    EXPECT_EQ(director.runningScene()->getTag(), 333);
    EXPECT_EQ(next->entries, 0);
    EXPECT_EQ(at({100, 100}), red);
    seconds(0.6);
    EXPECT_EQ(director.runningScene(), next.get());
    EXPECT_EQ(next->entries, 1);
    EXPECT_EQ(at({100, 100}), white);
    EXPECT_FALSE(scene->isRunning());
}

} // namespace
} // namespace zu
