/*
 * Draws into textures and reads colours back, from the screen or from the texture's image. A
 * painter node runs a function during the scene's visit, which lets a test open and close render
 * textures, place nodes and add commands among the ordinary drawing of a frame. Commands are
 * handed over by pointer and run when the frame is drawn, so they are locals of the test that
 * outlive the call for the frame. Other tests draw outside a visit and look at the pixels straight
 * away.
 */
#include "GlFixture.h"

#include "platform/engine/base/Application.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/text/TextLabel.h"
#include "support/Fonts.h"

#include <GLES2/gl2.h>

using namespace pelio2d;

namespace {

/// Draws by a function in the middle of the visit.
class Painter : public Node {
public:
    explicit Painter(std::function<void(Renderer&)> paint) : _paint(std::move(paint)) {}
    // Ignores the transform of the painter itself, so what the function places is measured from
    // the origin of the current target.
    void draw(Renderer& renderer, const Mat4&, uint32_t) override { _paint(renderer); }

private:
    std::function<void(Renderer&)> _paint;
};

class RenderTextureTest : public GlFixture {
protected:
    /// Shows what is in the texture, upright, at 40 x 40.
    Sprite* show(RenderTexture* target, float x, float y)
    {
        Sprite* sprite = add(Sprite::create(target->texture()), x, y);
        sprite->setFlippedY(true);
        return sprite;
    }

    static void place(Renderer& renderer, Node& node, float x, float y)
    {
        // The node needs no parent: the translation stands in for the parent's matrix, and a
        // sprite without a position of its own is centred on (x, y).
        node.visit(renderer, Mat4::translation(x, y), 0);
    }

    static FunctionCommand command(std::function<void()> function)
    {
        FunctionCommand made;
        made.init(0, Mat4::identity, 0);
        made.function = std::move(function);
        return made;
    }

    static constexpr FloatColour red{1, 0, 0, 1}, green{0, 1, 0, 1};
};

TEST_F(RenderTextureTest, oneInsideAnotherLeavesTheOuterAsItWas)
{
    Ref<RenderTexture> outer = RenderTexture::create(40, 40), inner = RenderTexture::create(20, 20);
    Ref<Sprite> blue = Sprite::create(texture({"b"}, 10)), other = Sprite::create(texture({"b"}, 10));
    Ref<Sprite> picture = Sprite::create(inner->texture());
    scene->addChild(pooled(new Painter([&](Renderer& renderer) {
        outer->begin(red);
        // The inner pass opens while the outer one is still open, so its end has to bring back the
        // outer target together with its size and projection, not the screen.
        inner->begin(green);
        place(renderer, *blue, 5, 5);
        inner->end();
        // One unit is one pixel here again: 20 units in the lower left, 10 in the upper right.
        place(renderer, *picture, 10, 10);
        place(renderer, *other, 35, 35);
        outer->end();
    })));
    // The texture's first row is its lowest, so the picture inside stands on its head.
    picture->setFlippedY(true);
    show(outer, 100, 100);
    host.frames(1);
    // The texture lies on 80 to 120, so screen (85, 85) is (5, 5) inside it and hits the blue
    // square, (95, 95) is (15, 15) in the green rest of the inner picture, and (115, 115) is (35,
    // 35) in the other blue square.
    EXPECT_EQ(colours({{85, 85}, {95, 95}, {90, 110}, {115, 115}, {110, 90}}), "bgrbr");
    EXPECT_EQ(colours({{60, 100}, {140, 100}}), "kk");
}

TEST_F(RenderTextureTest, aNodeThatIsVisitedTwiceIsDrawnInBothPlacesAsItWasThen)
{
    Ref<Sprite> card = Sprite::create(texture({"w"}, 40));
    scene->addChild(pooled(new Painter([&](Renderer& renderer) {
        // Colour and place must be taken at the visit. If the renderer read the node only when the
        // frame is drawn, both cards would be green.
        card->setColor({255, 0, 0});
        place(renderer, *card, 100, 100);
        card->setColor({0, 255, 0});
        place(renderer, *card, 200, 100);
    })));
    host.frames(1);
    EXPECT_EQ(colours({{100, 100}, {200, 100}}), "rg");
}

TEST_F(RenderTextureTest, clipsEndAtItsBorderInBothDirections)
{
    Ref<RenderTexture> target = RenderTexture::create(40, 40);
    Ref<Sprite> white = Sprite::create(texture({"w"}, 200)), other = Sprite::create(texture({"w"}, 200));
    // A clip for the screen, set before the texture is begun. It must neither cut the green
    // clearing of the texture nor be lost when the texture ends.
    FunctionCommand clipOutside = command([&] {
        glEnable(GL_SCISSOR_TEST);
        director.view()->setScissor({300, 300, 50, 50});
    });
    // Covers the left half of the 40 x 40 target, so of the big white sprite only x from 0 to 20
    // may arrive.
    FunctionCommand clipInside = command([&] {
        glEnable(GL_SCISSOR_TEST);
        director.view()->setScissor({0, 0, 20, 40});
    });
    FunctionCommand unclip = command([] { glDisable(GL_SCISSOR_TEST); });
    scene->addChild(pooled(new Painter([&](Renderer& renderer) {
        renderer.add(&clipOutside);
        target->begin(green);
        renderer.add(&clipInside);
        place(renderer, *white, 0, 0);
        target->end();
        place(renderer, *other, 300, 300);
        // The sprite that shows the texture is drawn after the painter and lies at 80 to 120,
        // outside the clip at 300, so it would vanish if the clip stayed on.
        renderer.add(&unclip);
    })));
    show(target, 100, 100);
    host.frames(1);
    EXPECT_EQ(colours({{90, 90}, {110, 90}, {90, 110}}), "wgw") << "inside";
    // The sprite covers 200 to 400, but only 300 to 350 is inside the clip that was set before the
    // texture: 310 is white, 290 and 360 stay black.
    EXPECT_EQ(colours({{310, 310}, {290, 310}, {360, 310}}), "wkk") << "outside";
}

TEST_F(RenderTextureTest, outsideTheVisitItIsDrawnAtOnce)
{
    Ref<RenderTexture> target = RenderTexture::create(4, 2);
    Sprite* dot = Sprite::create(texture({"b"}, 1));
    target->begin(red);
    // The centre of the upper left pixel of a texture 4 wide and 2 high, with y counted upwards.
    place(director.renderer(), *dot, 0.5f, 1.5f);
    target->end();
    std::unique_ptr<Image> image = target->image();
    ASSERT_TRUE(image);
    // Upright: the dot is at the upper left.
    EXPECT_EQ(std::string(reinterpret_cast<char*>(image->pixels()), 8), std::string("\0\0\xff\xff\xff\0\0\xff", 8));

    // A second pass without a colour adds to the picture.
    target->begin();
    place(director.renderer(), *dot, 3.5f, 0.5f);
    target->end();
    EXPECT_EQ(target->image()->pixels()[2], 255);
    // The lower right pixel has index 4 + 3 = 7, and + 2 picks its blue byte. The check before it
    // shows that the first dot is still there.
    EXPECT_EQ(target->image()->pixels()[4 * 7 + 2], 255);

    // A texture without width is refused with null and one line in the log.
    EXPECT_EQ(RenderTexture::create(0, 10), nullptr);
    EXPECT_EQ(log.lines().size(), 1u);
}

TEST_F(RenderTextureTest, aVeilOverSomethingSolidLeavesItSolid)
{
    Ref<RenderTexture> target = RenderTexture::create(1, 1);
    Ref<ColourLayer> veil = ColourLayer::create({255, 0, 0, 128}, {1, 1});
    target->begin(green);
    place(director.renderer(), *veil, 0, 0);
    target->end();
    // Red is 128 and the green left over is 255 - 128 = 127. Alpha must become 128 + 127 = 255;
    // multiplied by itself like a straight colour it would end near 191 and leave a hole in the
    // picture.
    EXPECT_THAT(target->image()->rgba(), testing::ElementsAre(128, 127, 0, 255));
}

TEST_F(RenderTextureTest, commandsFindGlAsTheRecordSaysAndWithoutBuffers)
{
    bool ran = false;
    FunctionCommand look = command([&] {
        // Starts at -1 so that a query that writes nothing cannot pass for an unbound buffer,
        // which is 0.
        GLint vertices = -1, indices = -1, program = -1;
        glGetIntegerv(GL_ARRAY_BUFFER_BINDING, &vertices);
        glGetIntegerv(GL_ELEMENT_ARRAY_BUFFER_BINDING, &indices);
        glGetIntegerv(GL_CURRENT_PROGRAM, &program);
        EXPECT_EQ(vertices, 0);
        EXPECT_EQ(indices, 0);
        EXPECT_EQ(GLuint(program), GlRecord::shared().program);
        EXPECT_EQ(glGetError(), GLenum(GL_NO_ERROR));
        ran = true;
        // Thrown after the checks have run. The renderer has to catch and log it and still draw
        // the green sprite that follows.
        throw std::runtime_error("from the book");
    });
    add(Sprite::create(texture({"r"}, 40)), 100, 100);
    scene->addChild(pooled(new Painter([&](Renderer& renderer) { renderer.add(&look); })));
    add(Sprite::create(texture({"g"}, 40)), 200, 100);
    host.frames(1);
    EXPECT_TRUE(ran);
    EXPECT_EQ(colours({{100, 100}, {200, 100}}), "rg") << "the frame goes on after an exception";
    EXPECT_EQ(log.lines().size(), 1u);
}

TEST_F(RenderTextureTest, everythingComesBackAfterALostContext)
{
    picture({"b"}, 40).save(BOOK_TEST_OUTPUT "/kept.png");
    Ref<RenderTexture> target = RenderTexture::create(40, 40);
    Ref<Sprite> dot = Sprite::create(texture({"y"}, 20));
    // The painter reads this by reference in each frame, so clearing it later stops the refilling
    // of the texture.
    bool paints = true;
    scene->addChild(pooled(new Painter([&](Renderer& renderer) {
        if (!paints)
            return;
        target->begin(red);
        place(renderer, *dot, 20, 20);
        target->end();
    })));
    add(Sprite::create("kept.png"), 100, 100);
    add(Sprite::create(texture({"g"}, 40)), 200, 100);
    show(target, 300, 100);
    // A full block, whose glyph is solid, so the middle of the label is certain to be white.
    auto* label = TextLabel::create("\u2588", support::fonts::sans, 60);
    label->setPosition(400, 100);
    scene->addChild(label);

    // Covers a picture from a file, one made in memory, the render texture's yellow dot and its
    // red rim, and a glyph. The dot spans 290 to 310, so 285 lies in the rim.
    const std::vector<Vec2> points{{100, 100}, {200, 100}, {300, 100}, {285, 100}, {400, 100}};
    host.frames(1);
    EXPECT_EQ(colours(points), "bgyrw");
    host.loseContext();
    host.frames(1);
    EXPECT_EQ(colours(points), "bgyrw") << "in a new context";
    Application::recreateGl();
    host.frames(1);
    EXPECT_EQ(colours(points), "bgyrw") << "by hand";

    paints = false;
    host.loseContext();
    host.frames(1);
    // Pictures and glyphs are restored from their sources, but the contents of the render texture
    // came from drawing alone, so without the painter both of its points are black.
    EXPECT_EQ(colours(points), "bgkkw") << "a render texture is empty until it is drawn again";
}

} // namespace
