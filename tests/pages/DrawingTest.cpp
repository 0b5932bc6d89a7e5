#include "PageStage.h"

#include "document/elements/EventListener.h"
#include "document/media/ElementPelio.h"
#include "document/render/RenderInterface.h"
#include "platform/engine/ColourLayer.h"

#include <functional>

namespace {

using Folio::Core::Element;
using pelio2d::Node;

class Drawing : public PageStage {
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

/// A guest of a document that draws with the document's own means.
class Draughtsman : public Node {
public:
    explicit Draughtsman(std::function<void(Folio::Core::RenderInterface&)> work) : work(std::move(work)) {}
    void draw(pelio2d::Renderer&, const pelio2d::Mat4&, uint32_t) override { work(*Folio::Core::GetRenderInterface()); }

private:
    std::function<void(Folio::Core::RenderInterface&)> work;
};

TEST_F(Drawing, WhatIsQueuedOutlivesItsMaker)
{
    using Folio::Core::Vector2f;
    using Folio::Core::Vertex;
    RML* page = show("body { background: #fff; }", "<pelio id='guest'/>");
    lend(pelio2d::pooled(new Draughtsman([](Folio::Core::RenderInterface& renderer) {
             const auto square = [](unsigned char r, unsigned char g, unsigned char b) {
                 const Folio::Core::Colourb colour(r, g, b, 255);
                 return std::vector<Vertex>{
                     {{0, 0}, colour, {0, 0}}, {{10, 0}, colour, {0, 0}}, {{0, 10}, colour, {0, 0}}};
             };
             unsigned short indices[] = {0, 1, 2};
             std::vector<Vertex> vertices = square(255, 0, 0);
             renderer.RenderGeometry(vertices.data(), 3, indices, 3, 0, Vector2f(20, 20));

             vertices = square(0, 0, 255);
             const auto geometry = renderer.CompileGeometry(vertices.data(), 3, indices, 3, 0);
             renderer.RenderCompiledGeometry(geometry, Vector2f(40, 20));
             renderer.PushTransform(Folio::Core::Matrix4f::Translate(0, 40, 0));
             renderer.RenderCompiledGeometry(geometry, Vector2f(60, 20));
             renderer.PopTransform({});
             renderer.ReleaseCompiledGeometry(geometry);
             std::fill(vertices.begin(), vertices.end(), Vertex());
         })),
         page);
    host.frames(2);
    expect(page, {{"triangle", 22, 22, red}, {"compiled", 42, 22, blue}, {"again, elsewhere", 62, 62, blue}});
}

} // namespace
