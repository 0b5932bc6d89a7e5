/*
 * Draws pages and checks single pixels, on the screen or in a texture. What is drawn comes from a
 * document, from a node lent to its pelio element, or from a Draughtsman that calls the render
 * interface when its turn comes. Geometry may be queued and drawn later, so several tests change
 * or release it right after handing it over. Points are given in page coordinates, so one table
 * serves both a plain page and one that is turned and scaled.
 */
#include "PageFixture.h"

#include "document/elements/EventListener.h"
#include "document/media/ElementPelio.h"
#include "document/render/RenderInterface.h"
#include "pages/RenderOperation.h"
#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/scene/ColourLayer.h"
#include "support/Assertions.h"

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <functional>

namespace {

using Folio::Core::Element;
using pelio2d::Node;

class Drawing : public PageFixture {
protected:
    struct Point {
        const char* what;
        float x, y;
        const char* colour;
    };

    void expect(RML* page, const std::vector<Point>& points)
    {
        for (const Point& point : points)
            EXPECT_EQ(colourAt(page, point.x, point.y), point.colour) << point.what;
    }

    static void lend(Node* node, RML* page)
    {
        dynamic_cast<Folio::Core::ElementPelio&>(*find(page, "guest")).SetNode(node);
    }
};

constexpr const char *white = "ffffff", *black = "000000", *red = "ff0000", *green = "00ff00", *blue = "0000ff";

// The outer frame covers x 50 to 200 and y 50 to 150. The inner one starts at x 100, is cut at 200
// and ends at y 110; the field in it starts at x 120. So red shows from 100 to 120 and green from
// 120 to 200. The bar turns about its middle (300, 60) and then covers x 290 to 310 and y 10 to
// 110.
const char* const clippedStyle = R"(
    body { background: #fff; }
    #outer { left: 50px; top: 50px; width: 150px; height: 100px; overflow: hidden; }
    #inner { position: static; margin-left: 50px; width: 200px; height: 60px; overflow: hidden; background: #f00; }
    #field { position: static; margin-left: 20px; width: 250px; height: 300px; background: #0f0; }
    #turned { left: 250px; top: 50px; width: 100px; height: 20px; background: #00f; transform: rotate(90deg); }
    #beyond { left: 350px; top: 250px; width: 100px; height: 100px; background: #00f; }
    pelio { position: absolute; left: 250px; top: 180px; }
)";
const char* const clippedBody = "<div id='outer'><div id='inner'><div id='field'/></div></div><div id='turned'/>"
                                "<div id='beyond'/><pelio id='guest'/>";

TEST_F(Drawing, ATurnedPageLooksLikeAPlainOne)
{
    RML* plain = show(clippedStyle, clippedBody, 100, 100);
    RML* turned = show(clippedStyle, clippedBody, 700, 300);
    turned->setRotation(30);
    turned->setScale(1.2f);
    // Each page gets a layer of its own. It is 40 wide and 30 high and stands on its place at
    // (250, 180), so it reaches up to y 150 and leaves the paper below free.
    for (RML* page : {plain, turned})
        lend(pelio2d::ColourLayer::create({255, 0, 0, 255}, {40, 30}), page);
    host.frames(2);
    save("turned");
    for (RML* page : {plain, turned})
        expect(page, {
                         {"paper", 20, 20, white},
                         {"inside both frames", 110, 80, red},
                         {"the field within the inner frame", 150, 80, green},
                         {"the field below the inner frame", 150, 115, white},
                         {"both right of the outer frame", 205, 80, white},
                         {"a turned bar", 300, 20, blue},
                         {"where it was before the turn", 260, 60, white},
                         {"a hosted node above its place in the document", 260, 170, red},
                         {"not below it", 260, 190, white},
                         {"the page's corner", 395, 295, blue},
                         {"nothing beyond the page", 405, 290, black},
                     });
}

/// Does some drawing of its own when its turn comes.
class Draughtsman : public Node {
public:
    // The function runs each time the node is drawn, so again in later frames, and whatever it
    // refers to has to live until the last of them.
    explicit Draughtsman(std::function<void(pelio2d::Renderer&)> work) : work(std::move(work)) {}
    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4&, uint32_t) override { work(renderer); }

private:
    std::function<void(pelio2d::Renderer&)> work;
};

// As the turning page is: the texture shows the page flat, and the screen goes on showing it in its place.
TEST_F(Drawing, APageIsClippedInATextureToo)
{
    RML* page = show(clippedStyle, clippedBody, 100, 100);
    const pelio2d::Ref<pelio2d::RenderTexture> texture = pelio2d::RenderTexture::create(400, 300);
    scene->addChild(pelio2d::pooled(new Draughtsman([&](pelio2d::Renderer& renderer) {
        texture->begin({0, 0, 0, 1});
        // The page stands at (100, 100) on the screen; shifting it back by as much puts its corner
        // on the corner of the texture, so page coordinates are texture coordinates too. The
        // parent transform differs from that of the screen, hence the flag.
        page->visit(renderer, pelio2d::Mat4::translation(-100, -100), Node::transformChanged);
        texture->end();
    })));
    host.frames(2);
    const auto image = texture->image();
    const auto colourInTexture = [&](int x, int y) {
        const std::vector<unsigned char> pixels = image->rgba();
        // A pixel has four bytes and a row 400 pixels, the width given to create: point (110, 80)
        // starts at byte (80 times 400 + 110) times 4 = 128440.
        return pixels[(y * 400 + x) * 4] << 16 | pixels[(y * 400 + x) * 4 + 1] << 8 | pixels[(y * 400 + x) * 4 + 2];
    };
    EXPECT_EQ(colourInTexture(110, 80), 0xff0000);
    EXPECT_EQ(colourInTexture(150, 80), 0x00ff00);
    EXPECT_EQ(colourInTexture(150, 115), 0xffffff);
    EXPECT_EQ(colourInTexture(205, 80), 0xffffff);
    expect(page, {{"the field on the screen", 150, 80, green}, {"its clip", 150, 115, white}});
}

TEST_F(Drawing, WhatIsQueuedOutlivesItsMaker)
{
    using Folio::Core::Vector2f;
    using Folio::Core::Vertex;
    RML* page = show("body { background: #fff; }", "<pelio id='guest'/>");
    // The vertices, indices and handles are locals of this function and gone when it returns, so
    // the renderer must have kept what it still needs for drawing.
    lend(pelio2d::pooled(new Draughtsman([](auto&) {
             Folio::Core::RenderInterface& renderer = *Folio::Core::GetRenderInterface();
             const auto square = [](unsigned char r, unsigned char g, unsigned char b) {
                 const Folio::Core::Colourb colour(r, g, b, 255);
                 return std::vector<Vertex>{
                     {{0, 0}, colour, {0, 0}}, {{10, 0}, colour, {0, 0}}, {{0, 10}, colour, {0, 0}}};
             };
             unsigned short indices[] = {0, 1, 2};
             std::vector<Vertex> vertices = square(255, 0, 0);
             renderer.RenderGeometry(vertices.data(), 3, indices, 3, 0, Vector2f(20, 20));

             // The red triangle may still be waiting in the queue; reusing its vertices must not
             // turn it blue.
             vertices = square(0, 0, 255);
             const auto geometry = renderer.CompileGeometry(vertices.data(), 3, indices, 3, 0);
             renderer.RenderCompiledGeometry(geometry, Vector2f(40, 20));
             // The shift of 40 adds to (60, 20) and puts this copy at (60, 60), while the copy
             // queued before it stays at (40, 20).
             renderer.PushTransform(Folio::Core::Matrix4f::Translate(0, 40, 0));
             renderer.RenderCompiledGeometry(geometry, Vector2f(60, 20));
             renderer.PopTransform({});
             // Both draws of this geometry may still be queued, so releasing the handle must not
             // take its data from them.
             renderer.ReleaseCompiledGeometry(geometry);

             // Large ones have buffers of their own.
             vertices.resize(1000);
             const auto large = renderer.CompileGeometry(vertices.data(), 1000, indices, 3, 0);
             renderer.RenderCompiledGeometry(large, Vector2f(80, 20));
             renderer.RenderCompiledGeometry(large, Vector2f(100, 20));
             renderer.ReleaseCompiledGeometry(large);
             std::fill(vertices.begin(), vertices.end(), Vertex());
         })),
         page);
    host.frames(2);
    expect(page, {{"triangle", 22, 22, red},
                  {"compiled", 42, 22, blue},
                  {"again, elsewhere", 62, 62, blue},
                  {"large", 82, 22, blue},
                  {"large again", 102, 22, blue}});
}

// As a photo is that was taken again.
TEST_F(Drawing, ReadsAPictureAnewWhenAsked)
{
    const std::string path = BOOK_TEST_OUTPUT "/photo.png";
    RML* paint = show("body { background: #f00; }", "");
    host.frames(1);
    host.picture().save(path, true);
    RML* page =
        show("img { position: absolute; width: 400px; height: 300px; }", "<img id='photo' src='photo.png!'/>", 500);
    host.frames(1);
    EXPECT_EQ(colourAt(page, 10, 290), red);
    const CurrentNode current(page);
    documentOf(paint)->SetProperty("background-color", "#00f");
    host.frames(1);
    host.picture().save(path, true);
    // Neither the attribute's value nor the name of the file has changed, only the file's content.
    // A picture remembered by its name would stay red, so the mark behind the name has to force a
    // new read.
    find(page, "photo")->SetAttribute("src", "photo.png!");
    host.frames(1);
    EXPECT_EQ(colourAt(page, 10, 290), blue);
}

TEST_F(Drawing, OutsideAFrameDoesNothing)
{
    RML* page = show(clippedStyle, clippedBody);
    lend(pelio2d::ColourLayer::create({255, 0, 0, 255}, {40, 30}), page);
    host.frames(1);
    {
        // Render is called here between two frames, where assertions are expected. The frame after
        // this block shows that the call left nothing behind that spoils later drawing.
        const support::ExpectedAssertions expected;
        const CurrentNode current(page);
        find(page, "outer")->GetContext()->Render();
    }
    host.frames(1);
    expect(page, {{"a hosted node", 260, 170, red}, {"the field", 150, 80, green}});
}

/// A red texture of the kind that phones' cameras fill, or 0 where the driver has none.
GLuint makeCameraTexture()
{
    const auto createImage = reinterpret_cast<PFNEGLCREATEIMAGEKHRPROC>(eglGetProcAddress("eglCreateImageKHR"));
    const auto setTexture =
        reinterpret_cast<PFNGLEGLIMAGETARGETTEXTURE2DOESPROC>(eglGetProcAddress("glEGLImageTargetTexture2DOES"));
    GLuint names[2];
    glGenTextures(2, names);
    static constexpr unsigned char pixel[] = {255, 0, 0, 255};
    glBindTexture(GL_TEXTURE_2D, names[0]);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    // An external texture cannot be filled with glTexImage2D, so the red pixel goes into a plain
    // texture, and the external one shares its storage through an EGL image.
    EGLImageKHR image = createImage(eglGetCurrentDisplay(), eglGetCurrentContext(), EGL_GL_TEXTURE_2D_KHR,
                                    reinterpret_cast<EGLClientBuffer>(uintptr_t(names[0])), nullptr);
    glBindTexture(GL_TEXTURE_EXTERNAL_OES, names[1]);
    setTexture(GL_TEXTURE_EXTERNAL_OES, image);
    return glGetError() ? 0 : names[1];
}

TEST_F(Drawing, ShowsTexturesOfPhonesCameras)
{
    const GLuint camera = makeCameraTexture();
    if (!camera)
        GTEST_SKIP();
    const auto texture =
        pelio2d::Ref<RML::TextureRef>::adopt(RML::TextureRef::fromRaw(camera, GL_TEXTURE_EXTERNAL_OES));
    RML* page = show("body { background: #fff; }", "<pelio id='guest'/>");
    lend(pelio2d::pooled(new Draughtsman([&](auto&) {
             Folio::Core::RenderInterface& renderer = *Folio::Core::GetRenderInterface();
             const Folio::Core::Colourb colour(255, 255, 255, 255);
             Folio::Core::Vertex vertices[] = {
                 {{0, 0}, colour, {0, 0}}, {{10, 0}, colour, {1, 0}}, {{0, 10}, colour, {0, 1}}};
             unsigned short indices[] = {0, 1, 2};
             // The handle is the bare address of the texture object, so the Ref in the test has to
             // live until the frames are drawn.
             const auto handle = reinterpret_cast<uintptr_t>(texture.get());
             // Camera, plain and camera again: the renderer has to switch between the kinds of
             // texture and keep the order, so that the white triangle covers the first red one at
             // (20, 20). White vertices let the texture's own colour through.
             renderer.RenderGeometry(vertices, 3, indices, 3, handle, {20, 20});
             renderer.RenderGeometry(vertices, 3, indices, 3, 0, {20, 20});
             renderer.RenderGeometry(vertices, 3, indices, 3, handle, {40, 20});
         })),
         page);
    host.frames(2);
    expect(page, {{"covered", 22, 22, white}, {"camera", 42, 22, red}, {"paper", 60, 22, white}});
}

} // namespace
