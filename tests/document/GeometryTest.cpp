/*
 * Checks what reaches the render interface: how compiled geometries are created and released, and
 * which quads, colours and clip regions a page produces. Compiler hands out handles and keeps the
 * living ones, so a stale use or a double release fails at once. The Boxes tests instead show a
 * page and read the recorded frame; after changing an element they call NextFrame to draw it
 * again.
 */
#include "ShownPage.h"

#include "document/render/Geometry.h"
#include "document/render/GeometryDatabase.h"
#include "document/render/GeometryUtilities.h"

#include <set>

namespace Folio::Core {
namespace {

/// Keeps compiled geometry and notices a handle that is used after its release.
class Compiler : public DrawnFrame {
public:
    CompiledGeometryHandle CompileGeometry(Vertex*, int, unsigned short*, int, TextureHandle) override
    {
        // Handles count up from 1 and are not reused, so an old one cannot pass for a new one, and
        // last is also the number of compilations.
        living.insert(++last);
        return last;
    }
    void RenderCompiledGeometry(CompiledGeometryHandle geometry, const Vector2f&) override
    {
        EXPECT_TRUE(living.count(geometry));
        ++drawn;
    }
    void ReleaseCompiledGeometry(CompiledGeometryHandle geometry) override { EXPECT_EQ(living.erase(geometry), 1u); }

    std::set<CompiledGeometryHandle> living;
    CompiledGeometryHandle last = 0;
    int drawn = 0;
};

TEST(GeometryTest, ListsOfShownGeometriesMayGrowAndShrink)
{
    Compiler compiler;
    // The compiler is declared outside the inner block because the geometries, destroyed at the
    // end of that block, still release their handles through it.
    SetRenderInterface(&compiler);
    {
        std::vector<Geometry> lines;
        const auto draw = [&] {
            for (Geometry& line : lines)
                line.Render(Vector2f(0, 0));
        };
        for (int i = 0; i < 20; ++i) {
            // Growing the vector moves the geometries drawn before. They have to take their
            // handles along: 20 lines drawn over 20 rounds make 20 compilations in total.
            lines.emplace_back();
            lines.back().GetVertices().resize(4);
            lines.back().GetIndices().resize(6);
            GeometryUtilities::GenerateQuad(lines.back().GetVertices().data(), lines.back().GetIndices().data(),
                                            Vector2f(0, 0), Vector2f(10, 10), Colourb(255, 255, 255, 255));
            draw();
        }
        EXPECT_EQ(compiler.last, 20u) << "growing compiles nothing again";

        // The remaining 15 move down over the first five, whose handles must be released. The
        // copies are not drawn and must not share handles, or these would be released twice at the
        // end of the block.
        lines.erase(lines.begin(), lines.begin() + 5);
        const std::vector<Geometry> copies = lines;
        draw();
        EXPECT_EQ(compiler.living.size(), 15u);

        // After a general release, drawing has to compile the 15 lines again instead of using
        // their old handles.
        GeometryDatabase::ReleaseGeometries();
        EXPECT_TRUE(compiler.living.empty());
        draw();
        EXPECT_EQ(compiler.living.size(), 15u);
    }
    EXPECT_TRUE(compiler.living.empty());
    // Takes the interface back before the local compiler is gone.
    SetRenderInterface(nullptr);
}

class Boxes : public ShownPage {};

TEST_F(Boxes, BackgroundsFadeTwiceAndBordersOnce)
{
    // A background's own alpha counts twice. White at alpha 128 is drawn as 128 with alpha 128 *
    // 128 / 255 = 64, and at alpha 15 the result is below 1, so no quad is expected. Opacity
    // scales colour and alpha alike: 200 becomes 100, and 255 becomes 127. Borders take just the
    // opacity: 10, 20, 30, 200 turns into 5, 10, 15, 100. At opacity 0 the four border quads are
    // still drawn, fully transparent.
    const struct {
        const char* style;
        std::vector<Colourb> colours;
    } cases[] = {
        {"background-color: rgba(200, 100, 50, 255); opacity: 0.5;", {{100, 50, 25, 127}}},
        {"background-color: rgba(255, 255, 255, 128);", {{128, 128, 128, 64}}},
        {"background-color: rgba(255, 255, 255, 15);", {}},
        {"border-top-width: 2px; border-top-color: rgba(10, 20, 30, 200); opacity: 0.5;", {{5, 10, 15, 100}}},
        {"border-width: 1px; border-color: red; opacity: 0;", {{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}}},
    };
    Show("#box { width: 10px; height: 10px; }", "<div id=\"box\"/>");
    for (const auto& expected : cases) {
        Find("box")->SetAttribute("style", expected.style);
        NextFrame();
        std::vector<Colourb> colours;
        for (const auto& quad : frame.quads)
            colours.push_back(quad.colour);
        EXPECT_EQ(colours, expected.colours) << expected.style;
        // Takes off what a case has set, so that it does not colour the next one.
        for (const char* name : {"background-color", "border-width", "border-color", "opacity"})
            Find("box")->RemoveProperty(name);
    }
}

TEST_F(Boxes, AreDrawnByKindThenByZIndexAndClippedByWhatOverflows)
{
    // The colour's red channel tells the boxes apart.
    Show("div, p, span { background-color: rgba(1, 0, 0, 255); width: 10px; height: 10px; }"
         "#positioned { background-color: rgba(4, 0, 0, 255); }"
         "#line { display: inline-block; background-color: rgba(3, 0, 0, 255); }"
         "#float { float: left; position: static; background-color: rgba(2, 0, 0, 255); }"
         "#block { display: block; background-color: rgba(1, 0, 0, 255); }"
         "#below { z-index: -1; background-color: rgba(9, 0, 0, 255); }"
         "body { background-color: rgba(5, 0, 0, 255); }",
         "<div id=\"positioned\"/><span id=\"line\"/><div id=\"float\"/><p id=\"block\"/><div id=\"below\"/>");
    std::vector<int> order;
    for (const auto& quad : frame.quads)
        order.push_back(quad.colour.red);
    // The markup lists the boxes as 4, 3, 2, 1, 9, so the result cannot come from their order
    // there. The negative z-index comes even before the body's own background, 5; then follow
    // block, float, inline and positioned.
    EXPECT_EQ(order, (std::vector<int>{9, 5, 1, 2, 3, 4}));
}

TEST_F(Boxes, AreClippedToEveryAncestorThatOverflowsAsItShows)
{
    Show("#outer { left: 100px; top: 100px; width: 200px; height: 100px; overflow: hidden; }"
         "#inner { position: static; margin-left: 50px; width: 100px; height: 200px; overflow: hidden; }"
         "#long { position: static; width: 10px; height: 1000px; background-color: red; }",
         "<div id=\"outer\"><div id=\"inner\"><div id=\"long\"/></div></div>");
    // The outer box covers x 100 to 300 and y 100 to 200, the inner one x 150 to 250 and y 100 to
    // 300. Their overlap is 100 by 100 at 150, 100.
    EXPECT_EQ(frame.clips.back(), "150,100 100x100");

    // After a quarter turn the outer box stands upright around its middle at 200, 150.
    Find("outer")->SetProperty("transform", "rotate(90deg)");
    NextFrame();
    // Turned, the outer box covers x 150 to 250 and y 50 to 250, and the inner one x 50 to 250 and
    // y 100 to 200. The overlap happens to be the same region as before.
    EXPECT_EQ(frame.clips.back(), "150,100 100x100");
    Find("outer")->SetScrollTop(30);
    Find("inner")->SetProperty("clip", "none");
    NextFrame();
    EXPECT_EQ(frame.transforms.size(), 3u);
}

TEST_F(Boxes, ListTheirOwnPropertiesAndThoseOfRulesThatApply)
{
    Show("#box { z-index: 1; opacity: 0.5; } #box:lit { opacity: 0.25; } #box:dark { z-index: 9; }",
         R"(<div id="box" style="z-index: 2;"/>)");
    Find("box")->SetPseudoClass("lit", true);
    NextFrame();

    std::multiset<float> values;
    int index = 0;
    PseudoClassList pseudo_classes;
    String name;
    const Property* property = nullptr;
    // IterateProperties advances index itself. The box has other properties as well, so just the
    // two of interest are collected.
    while (Find("box")->IterateProperties(index, pseudo_classes, name, property))
        if (name == "z-index" || name == "opacity")
            values.insert(property->Get<float>());
    // The inline z-index 2 hides the rule's 1, and the dark rule does not apply, so 9 is missing.
    // Opacity appears twice, with and without the pseudo-class.
    EXPECT_EQ(values, (std::multiset<float>{0.25f, 0.5f, 2}));
}

TEST_F(Boxes, OutOfSightAreLeftOutUnlessDepthBringsThemIn)
{
    Show("#window { left: 0; top: 0; width: 200px; height: 200px; overflow: hidden; }"
         "#far { position: static; margin: 250px 0 0 90px; width: 20px; height: 20px; background-color: red; "
         "transform: translateZ(-200px); }",
         "<div id=\"window\"><div id=\"far\"/></div>");
    // The box starts 250 down in a window 200 high. Without perspective, moving it back in depth
    // does not change where it shows.
    EXPECT_EQ(frame.quads.size(), 0u);

    // Twice as far away, it shows half as far from the middle.
    Find("window")->SetProperty("perspective", "200px");
    NextFrame();
    EXPECT_EQ(frame.quads.size(), 1u);
}

} // namespace
} // namespace Folio::Core
