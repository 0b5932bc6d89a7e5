/*
 * Checks where layout puts boxes and lines of text by writing the page out as a single string.
 * Show() loads the markup, Boxes() walks the elements into that string, and LayOutAnew() marks
 * each element as changed and lays out again, so that nothing kept from earlier layouts can help.
 * The table of cases is checked after both; the tests behind it change a page that has been laid
 * out already. The last one makes random changes and compares the updated page with the same page
 * laid out anew.
 */
#include "ShownPage.h"
#include "Words.h"

#include "document/elements/ElementInstancer.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/Factory.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontFaceHandle.h"
#include "support/Fonts.h"

#include <functional>
#include <random>
#include <sstream>

namespace Folio::Core {
namespace {

/// An element with a size of its own, like a picture.
class Tile : public Element {
public:
    using Element::Element;

    // The attributes are read at each call, so a new value counts as soon as layout asks again. A
    // missing one counts as 0.
    bool GetIntrinsicDimensions(Vector2f& dimensions) override
    {
        dimensions = {GetAttribute("width", 0.0f), GetAttribute("height", 0.0f)};
        return true;
    }
};

/// The border areas of all elements with an id, and the lines of all texts, as they lie on the screen.
void DumpBoxes(std::ostream& dump, Element* element)
{
    // The separator depends on whether anything has been written yet, so the dump has to start
    // with an empty stream. The stream is returned for the caller to add a size, which boxes have
    // and texts don't.
    const auto put = [&](const std::string& name, const Vector2f& position) -> std::ostream& {
        return dump << (dump.tellp() > 0 ? "; " : "") << name << " " << position.x << "," << position.y;
    };

    if (auto* text = dynamic_cast<Words*>(element)) {
        // The letters stand in the middle of the line, whatever the font.
        const int leading = ElementUtilities::GetLineHeight(text) - text->GetFontFaceHandle()->GetLineHeight();
        // Takes half of the space that the line has beyond the font off again, so the dump shows
        // the top of the line and not that of the letters. With a font 14 pixels high in a line of
        // 20, the letters would stand 3 pixels lower than the number given here.
        for (const auto& [position, line] : text->lines)
            put("'" + line + "'", text->GetAbsoluteOffset() + position - Vector2f(0, Math::Round(leading * 0.5f)));
    } else if (!element->GetId().Empty()) {
        // An inline element has a box for each line it touches. The first carries the id and the
        // others a "+", so the boxes of one element can be told from those of the next.
        for (int i = 0; i < element->GetNumBoxes(); ++i) {
            const Box& box = element->GetBox(i);
            const Vector2f size = box.GetSize(Box::BORDER);
            put(i ? "+" : element->GetId().CString(), element->GetAbsoluteOffset(Box::BORDER) + box.GetOffset())
                << " " << size.x << "x" << size.y;
        }
    }
    // Children come right after their parent, in the order of the tree and not of the screen.
    // Elements without an id are left out themselves, but what is inside them is not.
    for (int i = 0; i < element->GetNumChildren(); ++i)
        DumpBoxes(dump, element->GetChild(i));
}

class Layout : public ShownPage {
protected:
    void SetUp() override
    {
        ShownPage::SetUp();
        // Where lines break depends on this font.
        ASSERT_TRUE(
            FontDatabase::LoadFontFace(support::fonts::sans, "letters", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL));
        Factory::RegisterElementInstancer("#text", new ElementInstancerGeneric<Words>)->RemoveReference();
        Factory::RegisterElementInstancer("tile", new ElementInstancerGeneric<Tile>)->RemoveReference();
    }

    /// With nothing remembered.
    void LayOutAnew()
    {
        // A std::function, because the lambda has to call itself by name.
        const std::function<void(Element*)> note_all = [&](Element* element) {
            // Each element is noted by itself, so that no part of the page can fall back on an
            // earlier result, however deep it lies.
            LayoutMemory::NoteChange(element);
            for (int i = 0; i < element->GetNumChildren(); ++i)
                note_all(element->GetChild(i));
        };
        note_all(context->GetDocument(0));
        // Makes sure that the update has a layout to do, even if no property changed.
        context->GetDocument(0)->DirtyLayout();
        context->Update();
    }

    std::string Boxes()
    {
        std::ostringstream dump;
        Element* document = context->GetDocument(0);
        // Starts below the document, whose own box would otherwise open each string.
        for (int i = 0; i < document->GetNumChildren(); ++i)
            DumpBoxes(dump, document->GetChild(i));
        return dump.str();
    }
};

// The expected numbers count on these rules: lines of 20 pixels, blocks that follow one another in
// the flow, and scroll bars that take 10 pixels from their box.
const char* const STYLE = "body { line-height: 20px; font-family: letters; } div { position: static; } "
                          "scrollbarvertical { width: 10px; } scrollbarhorizontal { height: 10px; }";

struct Case {
    // Becomes part of the test's name, so it must be unique and consist of letters and digits.
    const char* name;
    const char* body;
    // Written as Boxes() gives it: "a 0,0 100x40" is the border area with position and size, "+
    // 10,25 110x20" a further box of the element before it, and "'one two' 0,0" a line of text
    // with the place of its top left corner. In the first case, a is 30 pixels high and the larger
    // of the margins 20 and 10 counts, so b starts at 50. It ends at 60, and a margin of 15 puts c
    // at 75.
    const char* boxes;
};

// Runs the same check for each page in the table. Most numbers can be worked out from the widths
// of letters. In a line of 100 pixels, "one two" takes 70, so an x behind a padding of 20 still
// fits exactly. With a padding of 30 it would end at 110, and since no space parts it from "two",
// that word goes to the next line with it, where the x stands at 30 + 30 = 60.
class LayoutOf : public Layout, public ::testing::WithParamInterface<Case> {};

// Letters are 10 pixels wide, lines 20 pixels high; the page is 800 by 600.
const Case CASES[] = {
    {"MarginsThatMeetCountOnce",
     "<div id='a' style='height: 30px; margin-bottom: 20px;'/><div id='b' style='height: 10px; margin-top: 10px;'/>"
     "<div id='c' style='height: 10px; margin-top: 15px;'/>",
     "a 0,0 800x30; b 0,50 800x10; c 0,75 800x10"},
    {"AutoMarginsShareWhatTheClampedWidthLeaves",
     "<div style='width: 300px;'><div id='a' style='width: 100px; height: 5px; margin: 0 auto;'/>"
     "<div id='b' style='width: 100px; max-width: 80px; height: 5px; margin: 0 auto;'/>"
     "<div id='c' style='max-width: 80px; height: 5px; margin-left: auto;'/></div>",
     "a 100,0 100x5; b 110,5 80x5; c 220,10 80x5"},
    {"HeightsFollowTheContentWithinLimits",
     "<div id='a' style='padding: 5px; border-width: 2px;'><div style='height: 10px;'/></div>"
     "<div id='b' style='min-height: 30px;'><div style='height: 10px;'/></div>"
     "<div id='c' style='max-height: 8px;'><div style='height: 10px;'/></div>",
     "a 0,0 800x24; b 0,24 800x30; c 0,54 800x8"},
    {"PercentagesTakeTheContainingBlock",
     "<div style='width: 200px; height: 100px;'><div id='a' style='width: 50%; height: 50%; padding-top: 10%;'/></div>",
     "a 0,0 100x70"},
    {"AShiftInPercentHoldsFromTheFirstLayout",
     "<div id='a' style='position: relative; left: 10%; top: 5%; height: 10px;'/>", "a 80,30 800x10"},
    {"BlocksStandOnWholePixels", "<div id='a' style='height: 10.5px;'/><div id='b' style='height: 5px;'/>",
     "a 0,0 800x10.5; b 0,11 800x5"},

    {"TextWrapsBetweenWords", "<div id='a' style='width: 100px;'>one two three four</div>",
     "a 0,0 100x40; 'one two' 0,0; 'three four' 0,20"},
    {"AWordStaysWithWhatHangsOnToIt",
     "<div style='width: 100px;'>one two<b style='padding-left: 20px;'>x</b></div>"
     "<div style='width: 100px;'>one two<b style='padding-left: 30px;'>x</b></div>",
     "'one two' 0,0; 'x' 90,0; 'one' 0,20; 'two' 0,40; 'x' 60,40"},
    {"NothingHangsOnBehindASpace", "<div style='width: 110px;'>one <b>two</b>, x <b>four</b>, z</div>",
     "'one ' 0,0; 'two' 40,0; ', x ' 70,0; 'four' 0,20; ', z' 40,20"},
    {"AnElementOpensBesideItsFirstWord",
     "<div style='width: 100px;'>one two <b id='a' style='padding-left: 10px;'>three</b></div>",
     "'one two ' 0,0; a 0,20 60x20; 'three' 10,20"},
    {"TextWrapsBehindAnEdgeWiderThanTheLine",
     "<div style='width: 60px;'><b style='padding-left: 70px;'>one two three</b></div>",
     "'one' 70,0; 'two' 0,20; 'three' 0,40"},
    {"NoWrapLetsTheLineGrow", "<div id='a' style='width: 100px; white-space: nowrap;'>one two three</div>",
     "a 0,0 100x20; 'one two three' 0,0"},
    {"SpaceBetweenBlocksTakesNoLine",
     "<div id='a' style='height: 5px;'/> \n <div id='b'><b id='c'>one</b> <b id='d'>two</b></div>",
     "a 0,0 800x5; b 0,5 800x20; c 0,5 30x20; 'one' 0,5; ' ' 30,5; d 40,5 30x20; 'two' 40,5"},
    {"LinesAlign",
     "<div style='width: 100px; text-align: right;'>one</div><div style='width: 100px; text-align: center;'>one</div>"
     "<div style='width: 100px; text-align: justify;'>one</div>",
     "'one' 70,0; 'one' 35,20; 'one' 0,40"},
    {"RightToLeftMirrorsTheLine",
     "<div style='width: 300px; direction: rtl;'><b id='a'>one</b><i id='b'>three</i></div>"
     "<div style='width: 300px; direction: rtl; text-align: right;'><b id='c'>one</b><i id='d'>three</i></div>",
     "a 270,0 30x20; 'one' 270,0; b 220,0 50x20; 'three' 220,0; "
     "c 50,20 30x20; 'one' 50,20; d 0,20 50x20; 'three' 0,20"},
    {"AnInlineElementHasABoxForEachLine",
     "<div style='width: 110px; position: relative; left: 10px; top: 5px;'>ab <b id='a' style='padding: 0 10px;'>one "
     "two three "
     "four</b> cd</div>",
     "'ab ' 10,5; a 40,5 80x20; + 10,25 110x20; 'one two' 50,5; 'three four' 10,25; 'cd' 10,45"},
    {"TheBoxesOfAnInlineElementMoveTogether",
     "<div style='width: 60px;'><b id='a' style='position: relative; left: 5px;'>one two</b></div>",
     "a 5,0 30x20; + 5,20 30x20; 'one' 0,0; 'two' 0,20"},
    {"ABreakEndsTheLineOrLeavesOneFree", "<div id='a'>one<br/>two<br/><br/>three</div><div id='b'><br/></div>",
     "a 0,0 800x80; 'one' 0,0; 'two' 0,20; 'three' 0,60; b 0,80 800x20"},
    {"ABlockInterruptsAnInlineElement",
     "<div><b id='a'>one<div id='b' style='height: 7px;'/>two</b>three</div>"
     "<div><b id='c'>one<div id='d' style='height: 7px;'/></b>three</div>",
     "a 0,0 30x20; + 0,27 30x20; 'one' 0,0; b 0,20 800x7; 'two' 0,27; 'three' 30,27; "
     "c 0,47 30x20; 'one' 0,47; d 0,67 800x7; 'three' 0,74"},

    {"LinesRunBesideFloats",
     "<div id='a' style='width: 100px;'><div id='b' style='float: left; width: 40px; height: 30px;'/>"
     "<div id='c' style='float: right; width: 20px; height: 10px;'/>one two three four</div>",
     "a 0,0 100x60; b 0,0 40x30; c 80,0 20x10; 'one' 40,0; 'two' 40,20; 'three four' 0,40"},
    {"AFloatInsideALineWaitsForItsEnd",
     "<div style='width: 100px;'>one <div id='a' style='float: left; width: 40px; height: 30px;'/>two three</div>",
     "'one ' 0,0; a 0,20 40x30; 'two' 40,0; 'three' 40,20"},
    {"FloatsThatDontFitGoBelow",
     "<div id='a' style='width: 100px;'><div id='b' style='float: left; width: 60px; height: 30px;'/>"
     "<div id='c' style='float: left; width: 50px; height: 10px;'/>"
     "<div id='d' style='float: left; width: 10px; height: 10px;'/></div>",
     "a 0,0 100x40.01; b 0,0 60x30; c 0,30 50x10; d 50,30 10x10"},
    {"ClearedBlocksGoBelowFloats",
     "<div id='a' style='float: left; width: 60px; height: 30px;'/><div id='b' style='float: right; width: 60px; "
     "height: 50px;'/><div id='c' style='clear: left; height: 5px;'/><div id='d' style='clear: both; height: 5px;'/>",
     "a 0,0 60x30; b 740,0 60x50; c 0,30 800x5; d 0,50 800x5"},
    {"ACollapsedMarginStaysBelowTheFloat",
     "<div style='height: 10px; margin-bottom: 20px;'/><div id='a' style='float: left; width: 9px; height: 15px;'/>"
     "<div id='b' style='clear: both; margin-top: 20px; height: 5px;'/>",
     "a 0,30 9x15; b 0,45 800x5"},

    {"AbsoluteElementsTakeTheNearestPositionedBox",
     "<div style='position: relative; height: 90px; width: 200px; margin: 10px; border-width: 1px; padding: 2px;'><div>"
     "one<div id='a' style='position: absolute; right: 5px; bottom: 5px; width: 50%; height: 10px;'/>"
     "<div id='b' style='position: absolute; width: 10px; height: 10px;'/></div></div>",
     "'one' 13,13; a 108,90 102x10; b 13,33 10x10"},
    {"ReplacedElementsKeepTheirProportions",
     "<tile id='a' width='200' height='100' style='width: 50px;'/><tile id='b' width='200' height='100' style='height: "
     "10px; padding: 1px;'/><tile id='c' width='20' height='30' style='display: block;'/>",
     "a 0,0 50x25; b 50,16 20x10; c 0,26 20x30"},
    {"InlineBoxesAlignWithTheLine",
     "<tile width='10' height='50'/><tile id='a' width='10' height='20' style='vertical-align: top;'/>"
     "<tile id='b' width='10' height='20' style='vertical-align: bottom;'/>"
     "<tile id='c' width='10' height='20'/><tile id='d' width='10' height='20' style='vertical-align: 5px;'/>",
     "a 10,0 10x20; b 20,30 10x20; c 30,30 10x20; d 40,25 10x20"},
    {"AnInlineBlockStandsInTheLine",
     "<div style='width: 100px;'>one <div id='a' style='display: inline-block; width: 50px; vertical-align: top;'>two "
     "two</div> three</div>",
     "'one ' 0,0; a 40,0 50x40; 'two' 40,0; 'two' 40,20; 'three' 0,40"},

    // Scroll bars are 10 pixels thick.
    {"AnAutomaticScrollBarTakesItsRoom",
     "<div style='width: 100px; height: 50px; overflow: auto;'><div id='a' style='height: 40px;'/>"
     "<div id='b' style='height: 20px;'/></div>"
     "<div style='width: 100px; height: 50px; overflow: auto;'><div id='c' style='height: 40px;'/></div>"
     "<div style='width: 100px; height: 50px; overflow: scroll;'><div id='d' style='height: 100%;'/></div>",
     "a 0,0 90x40; b 0,40 90x20; c 0,50 100x40; d 0,100 90x40"},
    {"ALineOfBrokenWidthNeedsNoScrollBar",
     "<div style='margin-left: 3px; width: 126.54px; height: 25px; overflow: auto;'>one two<div id='a'/></div>",
     "'one two' 3,0; a 3,20 126.54x0"},
    {"ScrollBarsAppearInsideOneAnother",
     "<div id='a' style='width: 100px; height: 50px; overflow: auto;'>"
     "<div id='b' style='height: 30px; overflow: auto;'>one two three</div><div id='c' style='height: 30px;'/></div>",
     "a 0,0 100x50; b 0,0 90x30; 'one two' 0,0; 'three' 0,20; c 0,30 90x30"},
    {"TextAloneScrollsInEveryKindOfBox",
     "<div style='position: absolute; width: 100px; height: 30px; overflow: auto;'>one two three four</div>"
     "<div style='float: right; width: 100px; height: 30px; overflow: auto;'>one two three four</div>"
     "<div style='display: inline-block; width: 100px; height: 30px; overflow: auto;'>one two three four</div>",
     "'one two' 0,0; 'three' 0,20; 'four' 0,40; 'one two' 700,0; 'three' 700,20; 'four' 700,40; 'one two' 0,0; 'three' "
     "0,20; 'four' 0,40"},
    {"AbsoluteElementsOutliveARestart",
     "<div style='width: 100px; height: 30px; overflow: auto;'>"
     "<div id='a' style='position: absolute; width: 5px; height: 5px;'/><div id='b' style='height: 40px;'/></div>",
     "a 0,0 5x5; b 0,0 90x40"},
};

// A scroll bar shows why both passes matter. Blocks of 40 and 20 pixels in a box 50 high need one,
// which is known only after they have been laid out, and the content then starts over with 90
// pixels of width instead of 100. A single block of 40 fits and keeps the 100. Nothing of a first
// attempt may remain in either pass.
TEST_P(LayoutOf, Page)
{
    Show(STYLE, GetParam().body);
    EXPECT_EQ(Boxes(), GetParam().boxes);
    // The first result may have used what was remembered on the way. This one may not, and has to
    // be the same.
    LayOutAnew();
    EXPECT_EQ(Boxes(), GetParam().boxes) << "the second time";
}

INSTANTIATE_TEST_SUITE_P(Pages, LayoutOf, ::testing::ValuesIn(CASES), [](const auto& info) { return info.param.name; });

TEST_F(Layout, ALockedElementWaitsForItsRelease)
{
    Show(STYLE, "<div id='a'><div id='b' style='height: 10px;'/></div><div id='c' style='height: 5px;'/>");
    // While it is locked, changes inside the element wait, but the page around it is still laid
    // out.
    Find("a")->LockFormat();
    Find("b")->SetProperty("height", "30px");
    Find("c")->SetProperty("height", "6px");
    context->Update();
    // The locked element and its child keep their 10 pixels, while c gets its new height at once.
    // The page leaves no room for a locked element, so c starts at 0 as well.
    EXPECT_EQ(Boxes(), "a 0,0 800x10; b 0,0 800x10; c 0,0 800x6");

    Find("a")->UnlockFormat();
    // Calls for another layout of the page, in which a gets the 30 pixels that its child has been
    // waiting for and c moves down behind it.
    Find("c")->SetProperty("height", "7px");
    context->Update();
    EXPECT_EQ(Boxes(), "a 0,0 800x30; b 0,0 800x30; c 0,30 800x7");
}

TEST_F(Layout, ASizeThatChangedSilentlyShowsWithTheNextLayout)
{
    Show(STYLE, "<div><tile id='a' width='10' height='20'/></div><div id='b' style='height: 5px;'/>");
    // Nothing is laid out for this attribute alone. The change to b brings on the layout, which
    // must not take the tile's old height of 20 from memory.
    Find("a")->SetAttribute("height", 30);
    Find("b")->SetProperty("height", "6px");
    context->Update();
    EXPECT_EQ(Boxes(), "a 0,0 10x30; b 0,30 800x6");
}

TEST_F(Layout, ANewElementHasItsStyleWhenAnotherMovesAtTheSameTime)
{
    Show(std::string(STYLE) + ".aside { position: relative; left: 5px; } p { display: block; height: 10px; }",
         "<div><div id='a'/></div>");
    // The class moves an element that is laid out already, while its new neighbours have had no
    // layout at all. Both have to be dealt with in one update.
    Find("a")->SetClass("aside", true);
    Find("a")->GetParentNode()->AppendRML("<p id='b'/><p id='c'/>");
    context->Update();
    // The height of 10 shows that the new paragraphs had the rule for p when they were laid out.
    // The shift of a by 5 pixels moves nothing but itself.
    EXPECT_EQ(Boxes(), "a 5,0 800x0; b 0,0 800x10; c 0,10 800x10");
}

TEST_F(Layout, ASpaceLeavesItsLineWithItsNeighbour)
{
    Show(STYLE, "<div><b>one</b> <b id='a'>two</b></div>");
    // As a block, the second word leaves the line for one of its own. The space that stood between
    // the two has nothing to part any more and must vanish from the first line, though its own
    // text did not change.
    Find("a")->SetProperty("display", "block");
    context->Update();
    EXPECT_EQ(Boxes(), "'one' 0,0; a 0,20 800x20; 'two' 0,20");
}

TEST_F(Layout, AScrollBarWithoutARuleTakesNoRoom)
{
    Show("body { line-height: 20px; font-family: letters; }",
         "<div id='a' style='width: 100px; height: 20px; overflow: auto;'>one two three four</div>");
    // The text is higher than the box, so there is a scroll bar, but it has no width. "three four"
    // needs all 100 pixels; a bar of any width would break it in two.
    EXPECT_EQ(Boxes(), "a 0,0 100x20; 'one two' 0,0; 'three four' 0,20");
}

/// Only the forced element takes its new shape; the page around it follows with its next layout.
TEST_F(Layout, AForcedLayoutIsUndoneWhereThePageHasAnotherPlaceForTheElement)
{
    Show(STYLE, "<div style='width: 100px;'>one <b id='a'>two three four</b></div>");
    const std::string boxes = Boxes();
    // Laid out by itself, the element knows nothing of the word before it on the line, so its own
    // words break elsewhere.
    Find("a")->ForceLayout();
    EXPECT_NE(Boxes(), boxes);
    context->GetDocument(0)->DirtyLayout();
    // There is no update in between: asking for the positions has to bring the pending layout
    // about.
    EXPECT_EQ(Boxes(), boxes);
}

/// Whatever changes, the page must look as if all of it had been laid out anew.
TEST_F(Layout, ASmallChangeLeavesThePageAsAFullLayoutWould)
{
    // The classes cover what makes one element depend on others: floats and clearing, margins that
    // meet, positioned boxes, scroll bars, and changes between block, inline and hidden.
    const std::string style = std::string(STYLE) +
                              ".wide { width: 300px; } .tall { height: 50px; } .side { float: left; width: 90px; } "
                              ".free { position: absolute; } .open { position: relative; } .gone { display: none; } "
                              ".up { margin-top: -15px; } .clear { clear: both; } .line { display: inline; } "
                              ".roll { height: 45px; overflow: auto; } .end { text-align: right; } .pad { padding: 2px "
                              "15px; border-width: 1px; }";
    const char* const classes[] = {"wide", "tall",  "side", "free", "open", "gone",
                                   "up",   "clear", "line", "roll", "end",  "pad"};
    std::string body;
    // The ids occur twelve times over, which is harmless here because they only label the dump and
    // no element is looked up by them.
    for (int i = 0; i < 12; ++i)
        body += "<div id='e'>one <b id='b'>two <i>three</i></b><div id='f'>four five</div> six<div id='g'/></div>";
    Element* document = Show(style, body);

    // The seed is fixed and the C++ standard lays down the numbers of this generator, so a failing
    // round comes back with each run. A distribution of the library could give different picks on
    // another platform, which is why the remainder is taken by hand.
    std::mt19937 random(1);
    // Gives 0 to count - 1. The count must not be 0, as that would divide by zero.
    const auto pick = [&](int count) { return int(random() % count); };
    for (int round = 0; round < 300; ++round) {
        Element* element = document->GetChild(pick(document->GetNumChildren()));
        // Goes a level deeper with a chance of two in three, so whole blocks are changed as well
        // as words deep inside. The test for children comes first because pick() can't choose
        // among none.
        while (element->HasChildNodes() && pick(3))
            element = element->GetChild(pick(element->GetNumChildren()));

        if (auto* text = dynamic_cast<Words*>(element)) {
            // Either 20 letters, which are 200 pixels and wrap in a narrow box, or a short text
            // that opens with a space and so depends on what stands before it.
            text->SetText(WString(pick(2) ? "seven eight nine ten" : " x"));
        } else if (const int action = pick(12); action > 1) {
            // Ten of the twelve actions come here. The class is switched over and not just added,
            // so the page doesn't pile up all classes in the end, and each change is undone at
            // some later time or other.
            const char* name = classes[pick(std::size(classes))];
            element->SetClass(name, !element->IsClassSet(name));
        } else if (action == 1) {
            element->GetParentNode()->InsertBefore(element, document->GetChild(0));
        } else {
            // By itself this asks for no layout, but the next one must see it.
            element->SetProperty("left", pick(2) ? "20px" : "auto");
            document->DirtyLayout();
        }

        context->Update();
        // Has to be taken before everything is laid out anew, which would wipe out the traces of a
        // wrong shortcut.
        const std::string boxes = Boxes();
        LayOutAnew();
        // No numbers are written down here; the full layout is the measure for the quick one. The
        // test stops at the first difference, as later rounds build on the same page and would
        // only repeat it.
        ASSERT_EQ(boxes, Boxes()) << "in round " << round;
    }
}

} // namespace
} // namespace Folio::Core
