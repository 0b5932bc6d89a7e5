/*
 * Checks where the layout puts elements, how far they scroll and which of them a point hits. Each
 * test shows a small page, changes properties or calls the engine, and compares positions. No
 * picture is needed: Where turns an element's offset into a short text that can be compared and
 * read in a failure. The numbers expected follow from the sizes in each test's style.
 */
#include "ShownPage.h"

#include "document/elements/ElementUtilities.h"

#include <cmath>

namespace Folio::Core {
namespace {

class Placement : public ShownPage {
protected:
    // The corner of the border box, inside the margin. The conversion cuts fractions off towards
    // zero, so -40.6 would read as -40.
    std::string Where(const char* id)
    {
        const Vector2f offset = Find(id)->GetAbsoluteOffset(Box::BORDER);
        return std::to_string(int(offset.x)) + "," + std::to_string(int(offset.y));
    }
};

TEST_F(Placement, OfTwoSidesTheRightAndTheTopDecide)
{
    // The padding box of the room starts at 105 and is 220 by 120. Absolute sides count from it:
    // left 10 gives 105 + 10 + 1 = 116, and right 10 gives 325 - 10 - 1 - 20 = 294. Relative ones
    // start from the normal place, 100 + 5 + 10 + 1 = 116, and take percentages of the content
    // box: 10% of 200 leads to 136. There left wins over right, unlike in the absolute case.
    Show("#room { left: 100px; top: 100px; width: 200px; height: 100px; padding: 10px; border-width: 5px; }"
         "#box { width: 20px; height: 20px; margin: 1px; }",
         "<div id=\"room\"><div id=\"box\"/></div>");
    const struct {
        const char* style;
        const char* place;
    } cases[] = {
        {"position: absolute; left: 10px; top: 20px;", "116,126"},
        {"position: absolute; left: 10px; right: 10px; top: 20px; bottom: 20px;", "294,126"},
        {"position: absolute; left: 50%; bottom: 0;", "216,204"},
        {"position: relative; right: 10px;", "106,116"},
        {"position: relative; left: 10%; top: 10%; right: 3px;", "136,126"},
        {"position: static; left: 10px;", "116,116"},
    };
    for (const auto& expected : cases) {
        // Takes away the sides of the case before, so that only those in the new style count.
        for (const char* side : {"left", "right", "top", "bottom"})
            Find("box")->RemoveProperty(side);
        Find("box")->SetAttribute("style", expected.style);
        NextFrame();
        EXPECT_EQ(Where("box"), expected.place) << expected.style;
    }
}

TEST_F(Placement, AnElementIsPutBesideAnySideOfItsParent)
{
    Show("#room { left: 100px; top: 100px; width: 200px; height: 100px; padding: 10px; }"
         "#box { width: 20px; height: 30px; margin: 2px; }",
         "<div id=\"room\"><div id=\"box\"/></div>");
    // Offsets count from the content box, and the margin is added: 110 + 5 + 2 = 117 and 110 + 6 +
    // 2 = 118. From the bottom right it is 310 - 5 - 2 - 20 = 283 and 210 - 6 - 2 - 30 = 172.
    EXPECT_TRUE(ElementUtilities::PositionElement(Find("box"), Vector2f(5, 6)));
    EXPECT_EQ(Where("box"), "117,118");
    ElementUtilities::PositionElement(Find("box"), Vector2f(5, 6), ElementUtilities::BOTTOM_RIGHT);
    EXPECT_EQ(Where("box"), "283,172");
    // The root has no parent to be put beside.
    EXPECT_FALSE(ElementUtilities::PositionElement(context->GetRootElement(), Vector2f(0, 0)));
}

TEST_F(Placement, TurnedElementsTurnAboutTheirPresentMiddle)
{
    // No frame is drawn between a change and this call, so the transform has to be brought up to
    // date on request.
    const auto corner = [this] { return ElementUtilities::TransformPoint(*Find("inner"), Vector2f(0, 0)); };
    const std::string style = "div { position: static; } .turned { transform: rotate(90deg); }";
    const std::string body =
        "<div id=\"above\"/><div class=\"turned\"><div><div id=\"inner\" class=\"turned\"/></div></div>";
    Show(style + "#above { height: 20px; } #inner { height: 60px; }", body);
    const Vector2f expected = corner();
    // Find looks in the first document, so the old page must go before the new one is shown.
    context->UnloadAllDocuments();
    Show(style + "#above { height: 20px; } #inner { height: 10px; }", body);
    // Reaching 60 pixels by a change must give the same corner as starting with them. The middle
    // about which the element turns moves with its height.
    Find("inner")->SetProperty("height", "60px");
    EXPECT_EQ(corner(), expected);
    Find("above")->SetProperty("height", "50px");
    // The result isn't needed, but asking makes the engine work out the transform for this passing
    // state, which the next change must then replace.
    corner();
    Find("above")->SetProperty("height", "20px");
    EXPECT_EQ(corner(), expected);
}

TEST_F(Placement, AnElementThatNobodyPlacedAnewForgetsTheParentThatItLeft)
{
    Show("#closet { display: none; }", "<div id=\"room\"><p><b id=\"toy\"/></p></div><div id=\"closet\"/>");
    EXPECT_EQ(Find("toy")->GetOffsetParent(), Find("room"));
    // The toy moves along inside its paragraph. The closet isn't displayed, so no layout gives the
    // toy a new place, and it must not go on naming the removed room as its parent.
    Find("closet")->AppendChild(Find("toy")->GetParentNode());
    Find("page")->RemoveChild(Find("room"));
    NextFrame();
    EXPECT_EQ(Find("toy")->GetOffsetParent(), nullptr);
    EXPECT_EQ(Where("toy"), "0,0");
}

TEST_F(Placement, ScrollingStopsAtTheEndsUnlessItIsForced)
{
    Show("#list { left: 0; top: 0; width: 100px; height: 100px; overflow: hidden; }"
         "#item { position: static; height: 250px; }",
         "<div id=\"list\"><div id=\"item\"/></div>");
    Element* list = Find("list");
    int events = 0;
    On(list, "scroll", [&](Event&) { ++events; });

    // The content is 250 high in a list of 100, so the end is at 150. 40.6 is rounded to 41.
    // Forcing passes the end without an event, and a forced NAN changes nothing. An unforced NAN
    // leaves the place as it is, yet an event is counted.
    const struct {
        float target;
        bool forced;
        const char* item;
        int events;
    } steps[] = {{40.6f, false, "0,-41", 1}, {500, false, "0,-150", 2},      {500, true, "0,-500", 2},
                 {NAN, true, "0,-500", 2},   {INFINITY, false, "0,-150", 3}, {NAN, false, "0,-150", 4},
                 {-3, false, "0,0", 5}};
    for (const auto& step : steps) {
        step.forced ? list->ForceScrollTop(step.target) : list->SetScrollTop(step.target);
        EXPECT_EQ(Where("item"), step.item);
        EXPECT_EQ(events, step.events);
    }

    // Asks for the bottom of the item to be lined up, which needs the full 250 - 100 = 150.
    Find("item")->ScrollIntoView(false);
    EXPECT_EQ(list->GetScrollTop(), 150);
}

TEST_F(Placement, AHitStopsAtTheClipAndAtAModalPage)
{
    Show("#list { left: 0; top: 0; width: 100px; height: 100px; overflow: hidden; }"
         "#item { position: static; width: 300px; height: 250px; }",
         "<div id=\"list\"><div id=\"item\"/></div>");
    const auto hit = [this](int x, int y) {
        return std::string(context->GetElementAtPoint(Vector2f(x, y))->GetId().CString());
    };
    EXPECT_EQ(hit(50, 50), "item");
    // The item is 300 wide, but the list cuts it off at 100, so the page is hit here.
    EXPECT_EQ(hit(150, 50), "page");

    ElementDocument* question = context->LoadDocumentFromMemory(
        "<rml><body id=\"question\" style=\"display: block; width: 10px; height: 10px;\"/></rml>");
    question->Show(ElementDocument::MODAL);
    question->RemoveReference();
    EXPECT_EQ(hit(5, 5), "question");
    // Beside the modal page nothing is hit, not even the page below. The lambda would read the id
    // of a null element here, so the context is asked directly.
    EXPECT_EQ(context->GetElementAtPoint(Vector2f(50, 50)), nullptr);
    EXPECT_FALSE(Find("item")->Focus());
}

} // namespace
} // namespace Folio::Core
