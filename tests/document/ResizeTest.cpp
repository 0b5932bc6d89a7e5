/*
 * Checks what happens when a "resize" listener changes the layout that is just being worked out.
 * The listeners are attached after Show, so they hear only the changes made by the test. A change
 * may wait for the next frame, or be laid out at once if the listener calls Update itself, but it
 * must not keep one frame going forever.
 */
#include "tests/document/ShownPage.h"

#include <gmock/gmock.h>

namespace Folio::Core {
namespace {

using Resizes = ShownPage;

TEST_F(Resizes, AreAnsweredInTheNextLayout)
{
    Show("#inner { width: 100%; height: 10px; }", "<div id=\"outer\"><div id=\"inner\" /></div>");
    Element* const outer = Find("outer");
    Element* const inner = Find("inner");
    On(inner, "resize", [&](Event&) { inner->SetProperty("height", "30px"); });

    outer->SetProperty("width", "200px");
    // The first frame widens the inner element and calls the listener. The second shows the height
    // that the listener set.
    NextFrame();
    NextFrame();
    EXPECT_EQ(inner->GetOffsetWidth(), 200);
    EXPECT_EQ(inner->GetOffsetHeight(), 30);
}

TEST_F(Resizes, AreLaidOutAtOnceForAHandlerThatUpdates)
{
    Show("#inner { width: 100%; height: 10px; }", "<div id=\"outer\"><div id=\"inner\" /></div>");
    Element* const inner = Find("inner");
    float height = 0;
    On(inner, "resize", [&](Event&) {
        inner->SetProperty("height", "30px");
        context->Update();
        // Read inside the listener, so it proves that the nested Update has already laid out the
        // new height.
        height = inner->GetOffsetHeight();
    });

    Find("outer")->SetProperty("width", "200px");
    NextFrame();
    EXPECT_EQ(height, 30);
}

// Each of these handlers asks for yet another layout, and must get it in a later frame.
TEST_F(Resizes, ThatNeverSettleDontHoldAFrameUp)
{
    Show("#box { width: 10px; height: 10px; }", "<div id=\"box\" />");
    Element* const box = Find("box");
    int calls = 0;
    On(box, "resize", [&](Event&) {
        ++calls;
        // The height differs in each call, 11, then 12, then 13, so the element is resized every
        // time. Still there may be just one call per frame.
        box->SetProperty("height", Property(10.0f + calls, Property::PX));
        context->Update();
    });

    box->SetProperty("width", "20px");
    for (int frame = 1; frame <= 3; ++frame) {
        NextFrame();
        EXPECT_EQ(calls, frame);
    }
}

TEST_F(Resizes, GoOnAfterOneUnlockTooMany)
{
    Show("#box { width: 10px; height: 10px; }", "<div id=\"box\" />");
    Element* const box = Find("box");
    box->LockLayout(false);
    // Takes the expected warning out of the log, which TearDown would otherwise report.
    EXPECT_THAT(std::exchange(host.log, ""), testing::HasSubstr("unlocked once too often"));

    box->SetProperty("width", "20px");
    NextFrame();
    EXPECT_EQ(box->GetOffsetWidth(), 20);
}

} // namespace
} // namespace Folio::Core
