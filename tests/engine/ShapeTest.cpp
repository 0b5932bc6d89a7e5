/*
 * Draws dots, segments, polygons and outlines through a shape node and samples points just inside
 * and just outside their edges. The same node is then followed over several frames, a clearing and
 * a lost context, and is visited twice in one frame with an outline command in between.
 */
#include "GlFixture.h"
#include "platform/engine/render/Outline.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/scene/ShapeNode.h"

namespace pelio2d {

namespace {

using Shapes = GlFixture;
constexpr FloatColour red{1, 0, 0, 1}, green{0, 1, 0, 1};

TEST_F(Shapes, HaveTheirOutlinesAndStraightColours)
{
    ShapeNode* shapes = ShapeNode::create(6);
    scene->addChild(shapes);
    shapes->drawDot({100, 100}, 50, red);
    shapes->drawSegment({300, 100}, {400, 200}, 20, green);
    shapes->drawPolygon({{500, 50}, {600, 50}, {500, 150}}, {1, 1, 1, 0.5f});
    shapes->drawRect({800, 150}, {700, 50}, red);
    host.frames(1);

    // The radius is 50: (147, 100) is 47 from the centre, (140, 140) about 57.
    EXPECT_EQ(colours({{100, 100}, {147, 100}, {140, 140}}), "rrk");
    // The 20 is a radius too. (338, 162) is about 17 from the line and (334, 166) about 23. The
    // ends are round: (412, 212) lies about 17 beyond the last point and is still green.
    EXPECT_EQ(colours({{350, 150}, {338, 162}, {334, 166}, {412, 212}, {400, 224}}), "ggkgk");
    EXPECT_EQ(colours({{520, 70}, {580, 130}}), "hk");
    // The corners may come in either order. Only the border is drawn, so the middle stays black.
    EXPECT_EQ(colours({{698, 48}, {750, 151}, {750, 100}}), "rrk");
}

TEST_F(Shapes, ShowWhatWasAddedAfterAFrameAClearOrALostContext)
{
    ShapeNode* shapes = ShapeNode::create();
    scene->addChild(shapes);
    const std::vector<Vec2> places{{50, 50}, {150, 50}, {250, 50}, {350, 50}};
    for (const Vec2& place : places) {
        shapes->drawDot(place, 20, red);
        // A frame after each dot, so a new one must show up although the earlier ones have already
        // been drawn.
        host.frames(1);
    }
    EXPECT_EQ(colours(places), "rrrr");

    shapes->clear();
    shapes->drawDot(places[2], 20, green);
    host.frames(1);
    EXPECT_EQ(colours(places), "kkgk");

    host.loseContext();
    host.frames(1);
    EXPECT_EQ(colours(places), "kkgk");
}

TEST_F(Shapes, AppearAtEachVisitOfAFrameAndOutlinesDrawInsideACommand)
{
    struct Twice : Node {
        void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override
        {
            shapes->visit(renderer, Mat4::translation(100, 100), flags);
            // The left edge runs through the middle of pixel column 200, the first point sampled
            // on it; (225, 100) is inside and stays black.
            outline.function = [] { drawOutlineNow({200.5f, 50.5f, 50, 100}, green); };
            renderer.add(&outline);
            shapes->visit(renderer, Mat4::translation(300, 100), flags);
        }
        Ref<ShapeNode> shapes = ShapeNode::create();
        // A member, because the renderer gets a pointer to it and runs it after draw has returned.
        FunctionCommand outline;
    };
    auto* twice = pooled(new Twice);
    twice->shapes->drawDot({}, 20, red);
    scene->addChild(twice);
    host.frames(1);
    EXPECT_EQ(colours({{100, 100}, {200, 100}, {225, 100}, {300, 100}}), "rgkr");
}

} // namespace

} // namespace pelio2d
