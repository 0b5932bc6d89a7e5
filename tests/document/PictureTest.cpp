/*
 * Draws pages of the test data through OpenGL and compares single pixels with expected colours.
 * Picture sends the context's drawing to its own renderer instead of the frame that ShownPage
 * keeps. Open loads a page and Draw renders it, takes a picture and saves it. Colours are read
 * from the picture taken last, so a test that changes the page must draw again before it looks.
 * Fingers adds listeners to one page and plays gestures on it, with a new picture after each step.
 */
#include "GlesRenderer.h"
#include "ShownPage.h"

#include "document/text/FontDatabase.h"
#include "document/values/WString.h"
#include "support/Fonts.h"

#include <cmath>

namespace Folio::Core {
namespace {

/// Pages of the test data, drawn with OpenGL. The pictures stay in the output folder, to be looked at.
class Picture : public ShownPage {
protected:
    ~Picture() noexcept override {}

    struct Point {
        const char* what;
        int x, y;
        int colour; // 0xRRGGBB
    };

    // The base must come first, since it creates the context that is given the renderer here. The
    // font has to be loaded before a page with text is laid out.
    void SetUp() override
    {
        ShownPage::SetUp();
        ASSERT_TRUE(FontDatabase::LoadFontFace(support::fonts::sans, "Sans", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL));
        context->SetRenderInterface(&renderer);
    }

    void Open(const std::string& name)
    {
        ElementDocument* document = context->LoadDocument((std::string(BOOK_TEST_DATA "/") + name + ".rml").c_str());
        document->Show();
        // Gives up the reference that came with loading. The context holds its own, so the page
        // stays open.
        document->RemoveReference();
        Draw(name);
    }

    void Draw(const std::string& name)
    {
        // Clearing comes before the frame, or the new drawing would mix with the last one.
        // TakePicture comes after it, since the points are read from what it took.
        renderer.Clear();
        NextFrame();
        renderer.TakePicture();
        renderer.Save(BOOK_TEST_OUTPUT "/" + name + ".png");
    }

    // Each channel may be off by 4, which leaves room for rounding in blending and filtering. The
    // shift binds tighter than the mask: for 0xc83c3c, green is 0xc83c & 255 = 0x3c. Red needs no
    // mask, because the colours have only 24 bits.
    bool Shows(int x, int y, int colour) const
    {
        const Colourb found = renderer.GetColour(x, y);
        const auto is_near = [](int a, int b) { return std::abs(a - b) <= 4; };
        return is_near(found.red, colour >> 16) && is_near(found.green, colour >> 8 & 255) &&
               is_near(found.blue, colour & 255);
    }

    void Expect(const std::vector<Point>& points) const
    {
        // A failed point doesn't end the loop, so one run reports all wrong points of a picture,
        // each with the colour that was found.
        for (const Point& point : points) {
            const Colourb found = renderer.GetColour(point.x, point.y);
            // Room for six hexadecimal digits and the closing zero.
            char text[8];
            std::snprintf(text, sizeof text, "%02x%02x%02x", found.red, found.green, found.blue);
            EXPECT_TRUE(Shows(point.x, point.y, point.colour)) << point.what << " is " << text;
        }
    }

    // As large as the context, so a point of the page is a pixel of the picture. As a member it
    // outlives TearDown, in which the context is still released.
    GlesRenderer renderer{800, 600, BOOK_TEST_DATA};
};

constexpr int PAGE = 0xf4f4f4, MARK = 0x000000, RED = 0xc83c3c, ORANGE = 0xf0a03c, GREEN = 0x46a050, CYAN = 0x50b4c8,
              CREAM = 0xfaf0c8, PURPLE = 0x965ab4, BLUE = 0x3c5abe, PINK = 0xf096b4, GREY = 0x6e6e6e;

// The tiles of frame.png are 16 pixels wide, each of one colour with a mark near its top left corner.
TEST_F(Picture, FramesFillTheirElements)
{
    Open("frames-page");
    // The sums show where in a tile a point lies. 67 is 4 * 16 + 3, three pixels into a fifth
    // tile: a truncated tile still has its mark there, while a squeezed one has moved it aside and
    // shows CREAM. With 48 = 3 * 16 the repeated tile is met again at the same spot, three tiles
    // on.
    Expect({
        {"top left corner", 12, 20, RED},
        {"its mark", 13, 13, MARK},
        {"top right corner", 108, 20, GREEN},
        {"bottom left corner", 12, 88, BLUE},
        {"bottom right corner", 108, 88, GREY},
        {"left edge", 12, 65, CYAN},
        {"right edge", 108, 65, PURPLE},
        {"top edge", 80, 12, ORANGE},
        {"bottom edge", 80, 88, PINK},
        {"centre", 80, 60, CREAM},
        {"stretched mark of the centre", 42, 38, MARK},

        {"clamped centre begins with the tile", 139, 29, MARK},
        {"and goes on with its last texels", 170, 60, CREAM},
        {"also at the top", 190, 13, ORANGE},
        {"repeated tile", 249 + 48, 29 + 16, MARK},
        {"squeezed last tile", 246 + 67, 29, CREAM},
        {"truncated last tile", 356 + 67, 29, MARK},
        {"squeezed single tile", 466 + 5, 29, CREAM},
        {"truncated single tile", 516 + 5, 29, MARK},
        {"corners shrink to a narrow element", 568, 20, RED},
        {"from both sides", 571, 20, GREEN},
        {"and the edges with them", 571, 65, PURPLE},
        {"corners shrink to a low element", 604, 18, RED},
        {"from below, too", 604, 28, BLUE},

        {"left end of a bar", 12, 112, RED},
        {"its middle, in the bar's height", 50, 118, MARK},
        {"which is cut off", 177, 118, MARK},
        {"mirrored right end", 200, 118, MARK},
        {"ends without room for a middle", 28, 175, RED},
        {"mirrored bottom end", 238, 252, MARK},
    });
}

TEST_F(Picture, ImagesShowTheirPart)
{
    Open("frames-page");
    // The colour 0x9dcaa2 is GREEN mixed in equal parts with PAGE: (0x46 + 0xf4) / 2 = 0x9d, (0xa0
    // + 0xf4) / 2 = 0xca and (0x50 + 0xf4) / 2 = 0xa2.
    Expect({
        {"decorator over the element", 370, 200, GREY},
        {"half clear", 480, 200, 0x959595},
        {"image in its own size", 546, 156, GREY},
        {"beside it", 550, 156, PAGE},
        {"part of an image, half clear", 590, 123, 0x9dcaa2},
        {"below that part", 590, 128, PAGE},
        {"stretched image", 714, 156, GREY},
    });
}

TEST_F(Picture, BoxesTurnAndScroll)
{
    Open("frames-page");
    Expect({
        {"top border", 80, 291, 0xc04040},
        {"right border", 140, 320, 0x40a040},
        {"bottom border", 80, 358, 0x4040c0},
        {"left border", 25, 320, 0xc0a000},
        {"mitre", 23, 360, 0x4040c0},
        {"turned box", 264, 326, 0xffe0a0},
        {"page beside it", 203, 295, PAGE},
        {"its top border", 281, 296, 0xc04040},
        {"far side of a box in depth", 491, 290, 0xe0e8ff},
        {"near side", 412, 290, 0xc0a000},
        {"turned and enlarged frame", 713, 350, GREY},

        {"arrow", 275, 427, 0xa04060},
        {"bar at the top of its track", 275, 440, 0x4060a0},
        {"track below it", 275, 530, 0xbbbbbb},
        {"corner between the bars", 275, 565, 0x333333},
        {"content is cut at the bar", 100, 562, 0x4060a0},
    });

    // The target lies past the end on purpose, so the list stops at its end and the bar at the
    // bottom of its track. Bar and track then swap colours at nearly the same points as before.
    Find("scroll")->SetScrollTop(1000);
    Draw("frames-page-scrolled");
    Expect({{"track above the bar", 275, 445, 0xbbbbbb},
            {"bar at the end", 275, 535, 0x4060a0},
            {"box that came into sight", 200, 542, 0xffc000}});
}

TEST_F(Picture, TextsKeepToTheirSide)
{
    Open("text-page");

    enum Side { LEFT_SIDE, RIGHT_SIDE, MIDDLE };
    const struct {
        const char* what;
        int top, left, right; // a line of text, and where to look for letters
        Side side;
        int place;
    } lines[] = {
        {"left, beside a float", 12, 75, 400, LEFT_SIDE, 78},
        {"left, below the float", 81, 0, 400, LEFT_SIDE, 10},
        {"right, beside a float", 160, 0, 305, RIGHT_SIDE, 302},
        {"right, below the float", 229, 0, 400, RIGHT_SIDE, 370},
        {"centre", 262, 0, 400, MIDDLE, 190},
        {"Arabic, beside a float", 12, 400, 705, RIGHT_SIDE, 702},
        {"Arabic, below the float", 81, 400, 800, RIGHT_SIDE, 770},
        {"Hebrew", 114, 480, 800, RIGHT_SIDE, 770},
    };
    // Finds the outermost columns that hold anything but the background, within 18 rows. Both
    // start at the opposite end of the range, so a line without letters fails as well: for the
    // centred one, (400 + 0) / 2 = 200 is still too far from 190.
    for (const auto& line : lines) {
        int first = line.right, last = line.left;
        for (int x = line.left; x < line.right; ++x) {
            for (int y = line.top; y < line.top + 18; ++y) {
                if (!Shows(x, y, 0xfffdf5)) {
                    first = std::min(first, x);
                    // No maximum is needed, as x only grows.
                    last = x;
                }
            }
        }
        EXPECT_NEAR(line.side == LEFT_SIDE    ? first
                    : line.side == RIGHT_SIDE ? last
                                              : (first + last) / 2,
                    line.place, 2)
            << line.what;
    }
}

TEST_F(Picture, TextsCarryTheirEffects)
{
    Open("text-page");
    // Letter and effect are probed in the same row, a few pixels apart, so a shadow or outline
    // that is missing or shifted shows the wrong colour.
    Expect({
        {"letter", 432, 205, 0xb03030},
        {"its shadow", 435, 205, 0xa0c0a0},
        {"outlined letter", 468, 265, 0xffffff},
        {"its outline", 466, 265, 0x3050a0},
        {"line under a blank", 574, 328, 0xb03030},
    });
}

/// A page with something for every gesture. Its listeners do what a script would.
class Fingers : public Picture {
protected:
    ~Fingers() noexcept override {}

    // The listeners can only be attached once the page is open, because Find looks in the loaded
    // document.
    void SetUp() override
    {
        Picture::SetUp();
        Open("finger-page");
        for (const char* id : {"lamp", "list", "sign"})
            On(Find(id), "click", [](Event& event) { event.GetCurrentElement()->SetClass("lit", true); });
        for (const char* id : {"duck0", "duck1"})
            On(Find(id), "touchmoved", FollowFinger);
        // Leaving the chest undoes what entering it did, so its colour tells whether something is
        // being held over it.
        On(Find("chest"), "dragover", [this](Event&) { Find("chest")->SetClass("lit", true); });
        On(Find("chest"), "dragout", [this](Event&) { Find("chest")->SetClass("lit", false); });
        On(Find("chest"), "dragdrop", [this](Event&) { Find("toy")->SetClass("away", true); });
        // Each event brings one character in "data". It is appended to the text read just before,
        // so the content grows in the order of typing.
        On(Find("slate"), "textinput", [this](Event& event) {
            String text = Find("slate")->GetInnerRML();
            Find("slate")->SetInnerRML(WString(1, event.GetParameter<word>("data", 0)).ToUTF8(text, true));
        });
    }

    // Puts the middle of the duck under the finger, with touch_y counted from the duck's own top.
    // For a duck at 100 with a height of 40 and a touch_y of -30, the new top is 100 - 30 - 20 =
    // 50 and its middle is at 70, where the finger is.
    static void FollowFinger(Event& event)
    {
        Element* duck = event.GetCurrentElement();
        const float top = duck->GetOffsetTop() + event.GetParameter<float>("touch_y", 0) - duck->GetOffsetHeight() / 2;
        duck->SetProperty("top", Property(top, Property::PX));
    }

    void Look(const std::string& step, const std::vector<Point>& points)
    {
        // Names the step in each failure, since all steps check through the same lines.
        SCOPED_TRACE(step);
        Draw("finger-" + step);
        Expect(points);
    }
};

// One page goes through all the steps, so each begins with what the earlier ones left behind.
// Fingers must be lifted before the next gesture starts.
TEST_F(Fingers, LeaveTheirMarksOnThePage)
{
    Tap(100, 40);
    Down(240, 200);
    Look("1-tap-and-press", {{"lamp", 30, 30, ORANGE}, {"pressed row", 240, 200, ORANGE}});

    Move(240, 80);
    Look("2-scroll",
         {{"row that lost the touch", 240, 90, CREAM}, {"last row", 240, 200, GREEN}, {"bar", 414, 215, BLUE}});
    Up(240, 80);
    // The finger went down on the list and came up on it, but it scrolled in between, so this must
    // not count as a click.
    EXPECT_FALSE(Find("list")->IsClassSet("lit"));

    // Two fingers are held at once, and each duck must follow its own. Only finger 0 moves the
    // mouse as well.
    Down(560, 120, 0);
    Down(680, 120, 1);
    Move(560, 70, 0);
    Move(680, 190, 1);
    Look("3-two-fingers", {{"first duck", 560, 70, PURPLE}, {"second duck", 680, 190, PURPLE}});
    Up(560, 70, 0);
    Up(680, 190, 1);

    // The finger travels 210 to the right and 30 down, and the clone keeps its distance from it:
    // the point at (25, 285) on the toy is found at (235, 315) on the clone. The toy itself stays
    // until the drop.
    Down(50, 310);
    Move(260, 340);
    Look("4-drag", {{"toy", 25, 285, RED}, {"its clone", 235, 315, PINK}, {"chest", 370, 270, ORANGE}});
    Up(260, 340);
    Look("5-drop",
         {{"where the toy was", 25, 285, PAGE}, {"where the clone was", 235, 315, CYAN}, {"toy", 305, 315, RED}});

    Down(610, 370);
    Move(730, 400);
    Up(730, 400);
    Look("6-handle", {{"wider frame", 700, 270, CYAN}, {"handle", 735, 405, BLUE}, {"beside it", 745, 405, PAGE}});

    // This is inside the sign as it would lie unturned, and three pixels beside it as it shows.
    Tap(720, 490);
    Look("7-beside-the-sign", {{"sign", 715, 470, CYAN}});
    Tap(717, 485);
    Look("8-on-the-sign", {{"sign", 715, 470, ORANGE}});

    // Some letters take more than one byte in UTF-8, so handing the text on byte by byte would
    // spoil it.
    const String typed = "Zo\u00eb fa\u00e7ade \u0141\u00f3d\u017a";
    // Typed text goes to the element with the focus, so the slate has to be tapped first.
    Tap(200, 500);
    context->ProcessTextInput(typed);
    Look("9-typed", {{"slate with the focus", 21, 500, ORANGE}});
    EXPECT_STREQ(Find("slate")->GetInnerRML().CString(), typed.CString());
}

} // namespace
} // namespace Folio::Core
