/*
 * Sends fingers, text and focus changes through the context and checks which elements hear which
 * events, and in what order. Each test shows a page, names the events to record and then acts with
 * Down(), Move(), Up() or Tap(); TakeRecord() gives the events since the last look as "event id"
 * and starts over. Positions are pixels of the page, so the points in the tests depend on the
 * boxes in the styles. Further tests check scrolling, dragging, turned elements and pages that are
 * torn down by their own handlers.
 */
#include "PlainText.h"
#include "ShownPage.h"

#include "document/elements/ElementInstancer.h"
#include "document/elements/Factory.h"

#include <gmock/gmock.h>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::UnorderedElementsAre;

// Inside the panel the button covers 150 to 250 by 150 to 190, so 160, 160 hits it. Placed
// directly on the page it covers 50 to 150 by 50 to 90, and 60, 60 hits it.
const char BOXES[] = "#panel { left: 100px; top: 100px; width: 300px; height: 200px; }"
                     "#button { left: 50px; top: 50px; width: 100px; height: 40px; }";

class Input : public ShownPage {
protected:
    void SetUp() override
    {
        ShownPage::SetUp();
        // The factory holds the instancer from here on, so the reference that came with new is
        // given up.
        Factory::RegisterElementInstancer("#text", new ElementInstancerGeneric<PlainText>)->RemoveReference();
    }
};

TEST_F(Input, ATapReachesTheElementAndEachAroundItAndThenClicks)
{
    Show(BOXES, "<div id=\"panel\"><div id=\"button\"/></div>");
    Record({"mousedown", "touchbegan", "touchended", "mouseup", "click"});
    std::vector<std::string> positions;
    // The coordinates are measured from the element the event was sent to, not from the one that
    // listens: 160 - 150 = 10 for the button's event passing through the panel, and 160 - 100 = 60
    // for the panel's own.
    On(Find("panel"), "touchbegan", [&](Event& event) {
        positions.push_back(std::to_string(int(event.GetParameter<float>("touch_x", 0))) + "," +
                            std::to_string(int(event.GetParameter<float>("touch_y", 0))));
    });

    Tap(160, 160);

    // The touch events are sent to the button and to each element around it separately, whereas
    // the mouse events and the click name the button alone.
    EXPECT_THAT(TakeRecord(), ElementsAre("mousedown button", "touchbegan button", "touchbegan panel",
                                          "touchbegan page", "mouseup button", "click button", "touchended button",
                                          "touchended panel", "touchended page"));
    // Seen once on its way up from the button, and once as a receiver of its own.
    EXPECT_THAT(positions, ElementsAre("10,10", "60,60"));
}

TEST_F(Input, AFingerThatScrollsTakesTheTouchFromTheChildAndClicksNothing)
{
    Show("#list { left: 0; top: 0; width: 200px; height: 200px; overflow: hidden; overflow-y: auto; }"
         "#text { width: 100px; height: 1000px; position: static; } scrollbarvertical, slidertrack { width: 10px; }",
         "<div id=\"list\"><div id=\"text\"/></div>");
    Element* list = Find("list");
    Down(50, 190);
    Record({"touchmoved", "touchcanceled", "click"});

    // The finger has moved 50 pixels from 190, which is not yet enough to scroll.
    Move(50, 140);
    EXPECT_EQ(list->GetScrollTop(), 0);
    EXPECT_THAT(TakeRecord(), ElementsAre("touchmoved text", "touchmoved list", "touchmoved page"));
    EXPECT_TRUE(Find("text")->IsPseudoClassSet("active"));

    Move(50, 139);
    // One pixel more starts the scrolling, and the list catches up with the whole way at once: 190
    // - 139 = 51.
    EXPECT_EQ(list->GetScrollTop(), 51);
    // The child still hears this move before the list takes the touch over. From then on the text
    // and the page are out, and the list, which now owns the touch, gets no cancellation.
    EXPECT_THAT(TakeRecord(), ElementsAre("touchmoved text", "touchcanceled text", "touchcanceled page"));
    EXPECT_FALSE(Find("text")->IsPseudoClassSet("active"));

    Move(50, 129);
    EXPECT_EQ(list->GetScrollTop(), 61);
    Up(50, 129);
    // Lifting the finger after scrolling makes no click, and the moves since then reached nobody
    // in the record.
    EXPECT_THAT(TakeRecord(), IsEmpty());

    // The scrolling must not spoil the next tap.
    Tap(50, 100);
    EXPECT_THAT(TakeRecord(), ElementsAre("click text"));
    // A finger that came from elsewhere has no start to measure from.
    context->ProcessTouchEvent("touchmoved", 50, 10, 0);
    EXPECT_EQ(list->GetScrollTop(), 61);
}

TEST_F(Input, ASecondFingerNeitherClicksNorScrollsNorRevivesTheFirstOnesClick)
{
    Show(BOXES, "<div id=\"panel\"/><div id=\"button\"/>");
    Record({"click", "touchmoved"});
    // Taking the touch of the first finger for the panel alone ends its way to a click.
    On(Find("panel"), "touchmoved", [](Event& event) { event.Steal(); });

    Down(200, 200, 0);
    Down(60, 60, 1);
    Move(70, 60, 1);
    // The second finger has receivers of its own, and the panel's handler is not among them.
    EXPECT_THAT(TakeRecord(), ElementsAre("touchmoved button", "touchmoved page"));
    Move(210, 200, 0);
    EXPECT_THAT(TakeRecord(), IsEmpty());
    // Lifting the second finger first must not hand a click to the first one, which goes up after
    // it.
    Up(70, 60, 1);
    Up(210, 200, 0);
    EXPECT_THAT(TakeRecord(), IsEmpty());
}

TEST_F(Input, ADragShowsACloneUnderTheFingerAndDropsOnWhatLiesBelow)
{
    // The clone takes nothing of the page's own box along.
    Show("body { border-width: 0 0 0 5px; overflow: hidden; background-color: blue; }"
         "#toy { left: 5px; top: 10px; width: 50px; height: 50px; drag: clone; background-color: red; }"
         "#box { left: 300px; top: 300px; width: 100px; height: 100px; }",
         "<div id=\"box\"/><div id=\"toy\"/>");
    Record({"dragstart", "dragover", "dragout", "dragdrop", "dragend"});

    // The toy lies at 10, 10, because the border of 5 pixels adds to its left of 5. The finger
    // thus holds it 10 pixels from its left and 15 from its top, and at 320, 330 the clone has to
    // lie at 310, 315.
    Down(20, 25);
    Move(320, 330);
    NextFrame();
    // The border, the background, the toy and its clone, which is drawn last. After the drop the
    // clone is gone and three are left.
    ASSERT_EQ(frame.quads.size(), 4u);
    EXPECT_EQ(frame.quads[3].position, Vector2f(310, 315));
    Up(320, 330);
    NextFrame();

    // Compared without regard to order, so this test promises nothing about how the events follow
    // each other.
    EXPECT_THAT(TakeRecord(), UnorderedElementsAre("dragstart toy", "dragover box", "dragover page", "dragover book",
                                                   "dragdrop box", "dragout box", "dragend toy"));
    EXPECT_EQ(frame.quads.size(), 3u);
}

TEST_F(Input, AHandleMovesAndResizesButNeverBelowNothing)
{
    Show("#frame { left: 100px; top: 100px; width: 200px; height: 100px; }"
         "handle { display: block; position: absolute; width: 20px; height: 20px; }"
         "#corner { right: 0; bottom: 0; } #bar { left: 0; top: 0; }",
         "<div id=\"frame\"><handle id=\"corner\" size_target=\"#parent\"/>"
         "<handle id=\"bar\" move_target=\"frame\"/></div>");
    Element* target = Find("frame");

    // Each drag starts from where the last one left the frame. The corner first grows it by 40 and
    // 10, then the bar moves it by -20 and 30. Its lower right corner is now at 320, 240, so 310,
    // 230 hits the corner handle again. Pulling that by -300 would make the width -60, and it
    // stops at 0, while the height still grows by 10.
    const struct {
        Vector2i from, to;
        Vector2f position, size;
    } drags[] = {
        {{290, 190}, {330, 200}, {100, 100}, {240, 110}},
        {{110, 110}, {90, 140}, {80, 130}, {240, 110}},
        {{310, 230}, {10, 240}, {80, 130}, {0, 120}},
    };
    for (const auto& drag : drags) {
        Down(drag.from.x, drag.from.y);
        Move(drag.to.x, drag.to.y);
        Up(drag.to.x, drag.to.y);
        // Brings the handles to their new places before the next finger looks for them.
        NextFrame();
        EXPECT_EQ(target->GetAbsoluteOffset(Box::BORDER), drag.position);
        EXPECT_EQ(target->GetBox().GetSize(), drag.size);
    }
}

TEST_F(Input, TypedTextArrivesLetterByLetterAtTheFocusedElement)
{
    Show(BOXES, "<div id=\"panel\"/>");
    std::vector<int> letters;
    On(Find("panel"), "textinput", [&](Event& event) { letters.push_back(event.GetParameter<word>("data", 0)); });
    // The tap gives the panel the focus, without which the text would not go there.
    Tap(200, 200);
    // The second and the third letter take two bytes each in UTF-8, yet each arrives as one event
    // with its whole code.
    context->ProcessTextInput(String("a\u00e9\u0436"));
    EXPECT_THAT(letters, ElementsAre('a', 0xe9, 0x436));
}

// The focus was still at the first one, which heard "blur" again and again until the stack was full.
TEST_F(Input, FieldsThatPassTheFocusToEachOtherSettle)
{
    Show("", "<div id=\"first\"/><div id=\"second\"/>");
    Record({"blur", "focus"});
    Element *first = Find("first"), *second = Find("second");
    first->Focus();
    // Throws away what the first focus left in the record.
    TakeRecord();
    On(first, "blur", [&](Event&) { second->Focus(); });
    On(second, "focus", [&](Event&) { first->Focus(); });
    // Both handlers ask for the focus again while it is changing hands. These inner requests must
    // neither send further events nor alter the outcome.
    second->Focus();
    EXPECT_EQ(context->GetFocusElement(), second);
    EXPECT_THAT(TakeRecord(), ElementsAre("blur first", "focus second"));
}

TEST_F(Input, ATurnedElementIsHitWhereItShows)
{
    // A bar of 200 by 20 stands upright after a quarter turn about its middle, which is at 300, 210.
    Show("#sheet { left: 0; top: 0; width: 400px; height: 400px; overflow: auto; }"
         "#long { position: static; width: 10px; height: 1000px; }"
         "scrollbarvertical, slidertrack { width: 10px; }"
         "#bar { left: 200px; top: 200px; width: 200px; height: 20px; transform: rotate(90deg); }",
         "<div id=\"sheet\"><div id=\"long\"/><div id=\"bar\"/></div>");

    const auto hit = [this](int x, int y) {
        return std::string(context->GetElementAtPoint(Vector2f(x, y))->GetId().CString());
    };
    // Upright, the bar covers 290 to 310 by 110 to 310. The first two points lie inside it, the
    // third misses it by 2 pixels.
    EXPECT_EQ(hit(300, 120), "bar");
    EXPECT_EQ(hit(308, 300), "bar");
    EXPECT_EQ(hit(312, 210), "sheet");
    // This point lies in the bar as it was before the turn, and must not hit it any more.
    EXPECT_EQ(hit(220, 210), "sheet");

    // It keeps turning about its own middle when the sheet below it moves.
    Find("sheet")->SetScrollTop(50);
    NextFrame();
    EXPECT_EQ(hit(300, 70), "bar");
    // The middle is now at 300, 160 and the bar ends at 260. If it still turned about the old
    // middle, it would reach down to 310 and be hit here.
    EXPECT_EQ(hit(300, 265), "sheet");
}

TEST_F(Input, TwoQuickPressesMakeOneDoubleClick)
{
    Show(BOXES, "<div id=\"panel\"/>");
    Record({"dblclick"});
    const struct {
        float pause;
        size_t double_clicks;
    } presses[] = {{0, 0}, {0.4f, 1}, {0.1f, 0}, {0.6f, 0}, {0.4f, 1}};
    // The second press is 0.4 seconds after the first and completes a pair. The third comes after
    // only 0.1 but finds its predecessor used up, so three quick presses don't make two double
    // clicks. The fourth is too late at 0.6, yet it can start a pair, which the fifth completes.
    for (const auto& press : presses) {
        host.time += press.pause;
        Tap(200, 200);
        EXPECT_EQ(TakeRecord().size(), press.double_clicks);
    }
}

TEST_F(Input, ADisabledElementHearsNothing)
{
    Show(BOXES, "<div id=\"panel\"><div id=\"button\"/></div>");
    // Disabling the panel silences the button inside it as well; only the page around them still
    // hears the touch.
    Find("panel")->SetPseudoClass("disabled", true);
    Record({"mousedown", "touchbegan", "click"});
    Tap(160, 160);
    EXPECT_THAT(TakeRecord(), ElementsAre("touchbegan page"));
}

/// What scripts do inside handlers: each takes away something that the running input still walks over.
TEST_F(Input, ElementsMayVanishInsideAnyHandler)
{
    const char* const events[] = {"mouseover",  "mousemove", "mousedown", "focus",      "touchbegan", "dragstart",
                                  "drag",       "dragover",  "dragmove",  "touchmoved", "mouseup",    "click",
                                  "touchended", "dragdrop",  "dragout",   "dragend",    "mouseout",   "blur"};
    const std::function<void()> damages[] = {
        [this] {
            // The panel may be gone already.
            if (Element* panel = Find("panel"))
                panel->GetParentNode()->RemoveChild(panel);
        },
        [this] { Find("page")->SetInnerRML("<div id=\"panel\"/>"); },
        [this] { context->UnloadDocument(context->GetDocument(0)); },
        [this] { context->UnloadAllDocuments(); },
    };

    for (const char* event : events) {
        for (const auto& damage : damages) {
            SCOPED_TRACE(event);
            Show(std::string(BOXES) + "#button { drag: clone; } #other { left: 500px; width: 100px; height: 100px; }",
                 "<div id=\"other\"/><div id=\"panel\"><div id=\"button\"/></div>");
            bool done = false;
            On(Find("button"), event, [&](Event&) {
                // The flag is set before the damage is done, since the damage can send events such
                // as "blur" or "mouseout" itself and would otherwise come back here.
                if (!std::exchange(done, true))
                    damage();
            });
            On(Find("other"), event, [&](Event&) {
                if (!std::exchange(done, true))
                    damage();
            });

            // This sequence has to send every event of the list at least once: a drag from the
            // button to the other box with a second finger coming down on the way, then taps on
            // both places. After the damage the same input goes on over whatever is left.
            Down(160, 160);
            Move(170, 170);
            Down(165, 165, 1);
            context->Update();
            Move(550, 50);
            Up(550, 50);
            Tap(160, 160);
            Tap(550, 50);
            Up(165, 165, 1);
            // Without this, an event that no longer occurs would let its round pass untested.
            EXPECT_TRUE(done);
            // The handlers refer to the flag of this round, so their page has to go before it
            // does.
            context->UnloadAllDocuments();
            NextFrame();
        }
    }
}

} // namespace
} // namespace Folio::Core
