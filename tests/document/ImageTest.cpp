/*
 * Checks which pictures are drawn for images and decorators, in which order and with which part of
 * the texture. The Album takes the place of the render interface: it pretends to load textures and
 * turns each draw call into the name of its picture. Draw() forgets the last frame, renders a new
 * one and returns these names, while the inherited quads tell sizes, positions and colours. The
 * names of loaded pictures are kept over all frames, since the texture handles point into them.
 */
#include "ShownPage.h"

namespace Folio::Core {
namespace {

/// Offers any picture but "missing.png", in 64 by 32 texels, and writes down which part of which one is drawn where.
class Album : public DrawnFrame {
public:
    ~Album() noexcept override {}

    bool LoadTexture(TextureHandle& handle, Vector2i& dimensions, const String& source) override
    {
        if (source == "missing.png")
            return false;
        // The handle is the place in the list plus one, so that 0 stays free for drawing without a
        // texture. RenderGeometry takes the one off again. Loading the same picture twice would
        // give two entries.
        names.push_back(source.CString());
        handle = names.size();
        dimensions = {64, 32};
        return true;
    }
    void RenderGeometry(Vertex* vertices, int num_vertices, unsigned short* indices, int num_indices,
                        TextureHandle texture, const Vector2f& translation) override
    {
        // The base keeps the quads, and the lines below add what it isn't asked for here: the
        // picture and its part.
        DrawnFrame::RenderGeometry(vertices, num_vertices, indices, num_indices, texture, translation);
        drawn.push_back(texture ? names[texture - 1] : "");
        // Vertices 0 and 2 are opposite corners of the call's first quad. Each call overwrites the
        // last, so the pair is of use only when a frame makes a single call.
        begin = vertices[0].tex_coord;
        end = vertices[2].tex_coord;
    }

    std::vector<std::string> names;
    std::vector<std::string> drawn; // a name for each call
    Vector2f begin{0, 0}, end{0, 0};
};

class Images : public ShownPage {
protected:
    ~Images() noexcept override {}

    void SetUp() override
    {
        ShownPage::SetUp();
        context->SetRenderInterface(&album);
    }

    std::vector<std::string> Draw()
    {
        album.drawn.clear();
        // Emptied together with the names, so that index 0 means the first quad of the new frame.
        album.quads.clear();
        NextFrame();
        return album.drawn;
    }

    Album album;
};

using Names = std::vector<std::string>;

// Images

TEST_F(Images, AttributesGiveSizeAndPart)
{
    // The four coordinates are left, top, right and bottom in texels. "16, 8, 48, 32" cuts out 32
    // by 24 texels, which in a picture of 64 by 32 runs from 16/64 and 8/32 to 48/64 and 32/32. A
    // given width or height replaces just its own side, without regard to proportions. A right
    // edge before the left one, or a missing number, brings back the whole picture.
    const struct {
        const char* attributes;
        Vector2f size;
        Vector2f begin, end;
    } cases[] = {
        {"", {64, 32}, {0, 0}, {1, 1}},
        {"width=\"50\"", {50, 32}, {0, 0}, {1, 1}},
        {"coords=\"16, 8, 48, 32\"", {32, 24}, {0.25f, 0.25f}, {0.75f, 1}},
        {"coords=\"16, 8, 48, 32\" height=\"5\"", {32, 5}, {0.25f, 0.25f}, {0.75f, 1}},
        {"coords=\"16, 8, 4, 32\"", {64, 32}, {0, 0}, {1, 1}},
        {"coords=\"16, 8, 48\"", {64, 32}, {0, 0}, {1, 1}},
    };
    for (const auto& test : cases) {
        Show("", std::string("<img id=\"image\" src=\"a.png\" ") + test.attributes + " />");
        ASSERT_EQ(Draw(), Names{"a.png"}) << test.attributes;
        EXPECT_EQ(album.quads[0].size, test.size) << test.attributes;
        EXPECT_EQ(album.begin, test.begin) << test.attributes;
        EXPECT_EQ(album.end, test.end) << test.attributes;
        // Otherwise the page of this round would still be there in the next, and quads[0] could
        // belong to it.
        context->UnloadAllDocuments();
    }
    expected_log = "Element 'img#image' has an invalid 'coords' attribute; invalid coordinate values "
                   "specified.\nElement 'img#image' has an invalid 'coords' attribute; coords requires 4 "
                   "values, found 3.\n";
}

TEST_F(Images, ScriptsChangePictureAndOpacity)
{
    Show("", "<img id=\"image\" src=\"a.png\" />");
    // Loads the first picture, so that the change below has to replace one that is in use.
    Draw();
    Find("image")->SetAttribute<String>("src", "b.png");
    Find("image")->SetProperty("opacity", "0.5");
    EXPECT_EQ(Draw(), Names{"b.png"});
    // Half of 255 is 127.5, and the fraction is cut off.
    EXPECT_EQ(album.quads[0].colour, Colourb(255, 255, 255, 127));

    // Nobody asks for the size of such an image.
    Find("page")->SetLayoutAffectedByChildren(false);
    Find("image")->SetAttribute<String>("src", "c.png");
    EXPECT_EQ(Draw(), Names{"c.png"});
}

TEST_F(Images, HiddenPicturesOfGivenSizeAreNotRead)
{
    // With both sides given, layout has no need to ask the picture for its size, so the first
    // reading waits until it is visible.
    Show("", "<img id=\"image\" src=\"a.png\" width=\"9\" height=\"9\" style=\"visibility: hidden;\" />");
    EXPECT_TRUE(album.names.empty());
    Find("image")->SetProperty("visibility", "visible");
    EXPECT_EQ(Draw(), Names{"a.png"});
}

// Decorators

TEST_F(Images, PseudoClassesAndOrderChooseDecorators)
{
    Show("#box { width: 10px; height: 10px;"
         "a-decorator: image; a-image: a.png; b-decorator: image; b-image: b.png; c-decorator: image; c-image: c.png;"
         "c-z-index: -1; }"
         "#box:hover { a-image: hover.png; a-z-index: 2; } #box:active { b-decorator: none; }",
         "<div id=\"box\" />");
    // The one with -1 is drawn first and so lies at the bottom.
    EXPECT_EQ(Draw(), (Names{"c.png", "b.png", "a.png"})) << "of equals, the first name lies on top";
    Find("box")->SetPseudoClass("hover", true);
    EXPECT_EQ(Draw(), (Names{"c.png", "b.png", "hover.png"}));
    // The rule for "active" takes b away altogether, while the picture from "hover" remains.
    Find("box")->SetPseudoClass("active", true);
    EXPECT_EQ(Draw(), (Names{"c.png", "hover.png"}));
    Find("box")->SetPseudoClass("hover", false);
    EXPECT_EQ(Draw(), (Names{"c.png", "a.png"}));
}

TEST_F(Images, TilesOfOnePictureAreDrawnTogether)
{
    // At 100 pixels of width the picture would be 50 high. Top and bottom, which takes the top's
    // picture, would need 100 but get 50, so each shrinks to 25 and nothing is left between them.
    Show("#box { width: 100px; height: 50px; a-decorator: tiled-vertical; a-top-image: a.png; a-center-image: a.png; }",
         "<div id=\"box\" />");
    EXPECT_EQ(Draw(), Names{"a.png"});
    ASSERT_EQ(album.quads.size(), 2u) << "there is no room for the centre";
    EXPECT_EQ(album.quads[0].size, Vector2f(100, 25));
    EXPECT_EQ(album.quads[1].position, Vector2f(0, 25));
}

TEST_F(Images, AVerticalFrameScrollsWithTheContentAndABoxStays)
{
    Show("#box { width: 64px; height: 100px; overflow: hidden;"
         "a-decorator: tiled-vertical; a-top-image: a.png; a-center-image: a.png; b-decorator: image; b-image: b.png; }"
         "p { display: block; height: 300px; }",
         "<div id=\"box\"><p /></div>");
    // The tiled frame spans the 300 pixels of content and moves up by 20, while the plain image
    // keeps to the box. Quads 1 to 3 are the frame's top, centre and bottom.
    Find("box")->SetScrollTop(20);
    EXPECT_EQ(Draw(), (Names{"b.png", "a.png"}));
    ASSERT_EQ(album.quads.size(), 4u);
    EXPECT_EQ(album.quads[0].position, Vector2f(0, 0));
    EXPECT_EQ(album.quads[1].position, Vector2f(0, -20));
    EXPECT_EQ(album.quads[3].position, Vector2f(0, 300 - 32 - 20)) << "the bottom of the content";
}

// The shares of nothing are no numbers, and the rest of the page was not drawn any more.
TEST_F(Images, AFrameWithoutRoomIsNotDrawn)
{
    Show("#box, #strip { height: 10px; max-width: -1px; a-left-image: a.png 0px 0px 0px 32px;"
         "               a-top-image: a.png 0px 0px 0px 0px; a-center-image: a.png repeat-stretch; }"
         "#box { a-decorator: tiled-box; } #strip { a-decorator: tiled-horizontal; }"
         "#image { width: 10px; height: 10px; b-decorator: image; b-image: b.png; }",
         "<div id=\"box\" /><div id=\"strip\" /><div id=\"image\" />");
    // The image that comes last shows that drawing goes on behind the two frames.
    EXPECT_EQ(Draw(), Names{"b.png"});
}

TEST_F(Images, UselessTilesDoNoHarm)
{
    // For #tiny, the tile of 32 texels is stretched to a height of 1000, a factor of 31.25, which
    // makes the centre of 0.001 texels 0.03125 pixels wide. Repeating it across the box would take
    // tens of thousands of quads.
    Show("div { width: 1000px; height: 1000px; }"
         "#missing { a-decorator: image; a-image: missing.png; }"
         "#tiny { a-decorator: tiled-horizontal; a-left-image: a.png 0px 0px 1px 32px;"
         "        a-center-image: a.png repeat-stretch 0px 0px 0.001px 32px; }"
         "#speck { width: 0.01px; height: 32px; a-decorator: tiled-horizontal; a-left-image: a.png 0px 0px 0px 32px;"
         "         a-center-image: a.png repeat-stretch 0px 0px 0.001px 32px; }"
         "#incomplete { a-decorator: tiled-box; a-center-image: a.png; }",
         "<div id=\"missing\" /><div id=\"tiny\" /><div id=\"speck\" /><div id=\"incomplete\" />");
    // One name means one call: the pieces that are left share a texture and are drawn together.
    EXPECT_EQ(Draw(), Names{"a.png"});
    EXPECT_EQ(album.quads.size(), 3u);
    expected_log = "Failed to instance decorator 'a' of type 'tiled-box'.\nFailed to load texture from missing.png.\n"
                   "A tile of 0.03125 x 1000 pixels is too small to be repeated, and stretched instead: div#tiny < "
                   "body#page:focus < #root#book\n";
}

} // namespace
} // namespace Folio::Core
