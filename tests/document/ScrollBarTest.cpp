/*
 * Plays wheel, mouse and finger on a scrolling list and compares its scroll position and the place
 * of its bars. The vertical track runs from 10 to 90, and the list can scroll by 400 - 100 = 300
 * pixels. The bar takes the visible share of the track, 80 * 100 / 400 = 20, which leaves it 60
 * pixels to travel, so one pixel of the bar stands for 5 of the content. Most expected numbers
 * follow from this.
 */
#include "ShownPage.h"

#include "document/layout/ElementScroll.h"
#include "document/text/FontDatabase.h"
#include "support/Fonts.h"

namespace Folio::Core {
namespace {

/// A list of 100 by 100 pixels at (0, 0) with 400 pixels of content. Its bars are 10 pixels thick, with an arrow of 10
/// pixels at each end, and its lines are 12 pixels high.
class ScrollBars : public ShownPage {
protected:
    void SetUp() override
    {
        ShownPage::SetUp();
        ASSERT_TRUE(
            FontDatabase::LoadFontFace(support::fonts::sans, "letters", Font::STYLE_NORMAL, Font::WEIGHT_NORMAL));
        Show("#list { width: 100px; height: 100px; overflow: auto; font-family: letters; line-height: 12px; }"
             "#item { position: static; height: 400px; }"
             "scrollbarvertical { width: 10px; } scrollbarhorizontal { height: 10px; } sliderbar { width: 10px; }"
             "sliderarrowdec, sliderarrowinc { width: 10px; height: 10px; }",
             "<div id='list'><div id='item'/></div>");
        list = Find("list");
    }

    // The press itself carries no position, so the mouse has to be moved there first.
    void Press(int x, int y)
    {
        context->ProcessMouseMove(x, y, 0);
        context->ProcessMouseButtonDown(0, 0);
    }
    void Release() { context->ProcessMouseButtonUp(0, 0); }
    void Click(int x, int y)
    {
        Press(x, y);
        Release();
    }

    /// Where a part of the vertical bar lies: the track, the bar on it, the arrows.
    std::string Place(int part)
    {
        Element* element = list->GetElementScroll()->GetScrollbar(ElementScroll::VERTICAL)->GetChild(part);
        return Place(element);
    }
    // Gives left, top, width and height as one text, such as "{ 90, 10, 10, 80 }" for the track,
    // so that one comparison covers them all.
    static std::string Place(Element* element)
    {
        const Vector2f offset = element->GetAbsoluteOffset(Box::BORDER);
        return ::testing::PrintToString(
            std::vector<float>{offset.x, offset.y, element->GetOffsetWidth(), element->GetOffsetHeight()});
    }

    Element* list = nullptr;
};

TEST_F(ScrollBars, TheWheelScrollsByLinesAndPassesOnWhatItCannotUse)
{
    context->ProcessMouseMove(40, 40, 0);
    // False means that the wheel was used. Three steps of 12 pixels make 36. Five steps back stop
    // at 0 and still count as used, while one more at the top has no effect and is passed on.
    EXPECT_FALSE(context->ProcessMouseWheel(3, 0));
    EXPECT_EQ(list->GetScrollTop(), 36);
    EXPECT_FALSE(context->ProcessMouseWheel(-5, 0));
    EXPECT_EQ(list->GetScrollTop(), 0);
    EXPECT_TRUE(context->ProcessMouseWheel(-1, 0));
}

TEST_F(ScrollBars, AnArrowScrollsALineAndRepeatsWhileItIsHeld)
{
    Press(95, 95);
    EXPECT_EQ(list->GetScrollTop(), 12);
    // The clock advances by 0.75 seconds in 15 frames, and the list by three more lines, from 12
    // to 48. Thus the arrow doesn't repeat in every frame.
    for (int i = 0; i < 15; ++i) {
        host.time += 0.05f;
        NextFrame();
    }
    EXPECT_EQ(list->GetScrollTop(), 48);

    Release();
    // A full second would be enough to repeat if the arrow were still held.
    host.time += 1;
    NextFrame();
    EXPECT_EQ(list->GetScrollTop(), 48);
    Click(95, 5);
    EXPECT_EQ(list->GetScrollTop(), 36);
}

TEST_F(ScrollBars, TheTrackScrollsAPageAndTheBarAnyWay)
{
    EXPECT_EQ(Place(0), "{ 90, 10, 10, 80 }");
    EXPECT_EQ(Place(1), "{ 90, 10, 10, 20 }");
    // A click on the track below the bar scrolls by the height of the list, 100 pixels. The bar
    // moves to 10 + 60 * 100 / 300 = 30.
    Click(95, 80);
    EXPECT_EQ(list->GetScrollTop(), 100);
    EXPECT_EQ(Place(1), "{ 90, 30, 10, 20 }");

    // The bar is held at 35 and dragged to 65. These 30 pixels mean 150 of content, so 100 becomes
    // 250 and the bar lies at 10 + 60 * 250 / 300 = 60.
    Press(95, 35);
    context->ProcessMouseMove(95, 50, 0);
    context->ProcessMouseMove(95, 65, 0);
    Release();
    EXPECT_EQ(list->GetScrollTop(), 250);
    EXPECT_EQ(Place(1), "{ 90, 60, 10, 20 }");
}

// The content would follow the finger the other way.
TEST_F(ScrollBars, AFingerOnABarDragsNoContent)
{
    Down(95, 20);
    Move(95, 75);
    Up(95, 75);
    // The finger moved the bar by 55 pixels, and 55 * 5 = 275.
    EXPECT_EQ(list->GetScrollTop(), 275);
}

TEST_F(ScrollBars, AScrolledPageMovesTheBarAndSettles)
{
    int events = 0;
    On(list, "scroll", [&](Event&) { ++events; });
    list->SetScrollTop(100);
    EXPECT_EQ(Place(1), "{ 90, 30, 10, 20 }");
    // The bar follows the list and may set the scroll position once more, but the two must not
    // keep calling each other.
    EXPECT_LE(events, 2);
    list->SetScrollTop(1000);
    EXPECT_EQ(list->GetScrollTop(), 300);

    // With content of 200 only 100 pixels are left to scroll, so the position falls back from 300.
    // The bar grows to 80 * 100 / 200 = 40 and ends at the bottom of the track.
    Find("item")->SetProperty("height", "200px");
    NextFrame();
    EXPECT_EQ(list->GetScrollTop(), 100);
    EXPECT_EQ(Place(1), "{ 90, 50, 10, 40 }");
}

// The sum was infinite, and the bar looked for its place until the stack was full.
TEST_F(ScrollBars, FindTheirPlaceBesideContentOfAnyLength)
{
    // Each height fits into a float, but both together exceed its largest value of about 3.4e38.
    list->SetInnerRML(
        "<div style='position: static; height: 3e38px;'/><div style='position: static; height: 3e38px;'/>");
    NextFrame();
    list->SetScrollTop(1e6f);
    EXPECT_EQ(list->GetScrollTop(), 1e6f);
}

TEST_F(ScrollBars, TwoBarsLeaveACorner)
{
    Find("item")->SetProperty("width", "300px");
    NextFrame();
    // The corner is the last child. Passing true counts the engine's own children too, without
    // which it wouldn't be reached.
    Element* corner = list->GetChild(list->GetNumChildren(true) - 1);
    ASSERT_EQ(corner->GetTagName(), "scrollbarcorner");
    EXPECT_EQ(Place(corner), "{ 90, 90, 10, 10 }");
    EXPECT_TRUE(corner->IsVisible());
    EXPECT_EQ(list->GetClientHeight(), 90);

    Find("item")->SetProperty("width", "50px");
    NextFrame();
    EXPECT_FALSE(corner->IsVisible());
}

TEST_F(ScrollBars, WhatHasNothingMoreToScrollIsBackAtItsStart)
{
    list->SetProperty("position", "static");
    Find("item")->SetProperty("width", "50px");
    // A height of 500 holds all 400 pixels of content, and an inline element doesn't scroll. Each
    // property is removed at the end of its round, so that the next can scroll to 100 again.
    for (const auto& [property, value] : {std::pair("height", "500px"), std::pair("display", "inline")}) {
        SCOPED_TRACE(property);
        list->SetScrollTop(100);
        ASSERT_EQ(list->GetScrollTop(), 100);
        list->SetProperty(property, value);
        NextFrame();
        EXPECT_EQ(list->GetScrollTop(), 0);
        EXPECT_FALSE(list->GetElementScroll()->GetScrollbar(ElementScroll::VERTICAL)->IsVisible());
        list->RemoveProperty(property);
    }
}

TEST_F(ScrollBars, AScriptMayTakeAnyPartAway)
{
    // The tags of the bars and the corner begin with "s", unlike the div of the content.
    const auto is_part = [](Element* element) { return element->GetTagName().Find("s") == 0; };
    const auto list_parts = [&] {
        ElementList parts;
        for (int i = 0; i < list->GetNumChildren(true); ++i) {
            Element* child = list->GetChild(i);
            if (!is_part(child))
                continue;
            parts.push_back(child);
            for (int part = 0; part < child->GetNumChildren(true); ++part)
                parts.push_back(child->GetChild(part));
        }
        return parts;
    };

    // There are 11 parts: two bars with four children each, and the corner. Each round builds the
    // page anew and takes away another part, so the pointer to the list has to be fetched again.
    for (size_t i = 0; i < 11; ++i) {
        context->GetDocument(0)->SetInnerRML("<div id='list'><div id='item' style='width: 300px;'/></div>");
        list = Find("list");
        NextFrame();
        const ElementList parts = list_parts();
        ASSERT_EQ(parts.size(), 11u);
        SCOPED_TRACE(parts[i]->GetAddress().CString());

        // Counted before the removal, as a bar takes its children along: 11 - 1 - 4 = 6 are left
        // then, and 10 in the other cases.
        const size_t num_left = parts.size() - 1 - parts[i]->GetNumChildren(true);
        // The horizontal bar makes the vertical one end at 90, so this holds its lower arrow down
        // while a part disappears.
        Press(95, 85);
        parts[i]->GetParentNode()->RemoveChild(parts[i]);
        // The content is too long, then fits, then is too long again, so the bars must come and go
        // without the missing part. The clock moves on for the arrow that is still held.
        for (int height : {500, 50, 600}) {
            host.time += 1;
            NextFrame();
            list->SetScrollTop(30);
            Find("item")->SetProperty("height", (std::to_string(height) + "px").c_str());
        }
        Release();
        NextFrame();
        EXPECT_EQ(list_parts().size(), num_left);
    }
}

} // namespace
} // namespace Folio::Core
