/*
 * Puts small pages through one fixed course: open the page with a shared style sheet, lead a
 * finger along a path, run a script, let a frame pass, and compare a value read from the page with
 * the expected text. The pages differ in their data alone, so a new case is a new entry in the
 * table at the end. Among the things asked are what a finger, a wheel or an arrow scrolls, and
 * when a touch still counts as a click.
 */
#include "controls/ControlsPage.h"

namespace Folio::Core {
namespace {

/// What a reader's finger and a few lines of script do to a small page.
struct SmallPage {
    // Becomes the last part of the test's name, so it must be unique in the table and made of
    // letters, digits and underscores.
    const char* name;
    std::string body;
    /// The finger goes down at the first point, and up at the last.
    std::vector<Vector2i> path;
    const char* script;
    const char* question;
    // Compared as text, so it is written as the script language prints it: 70.0 for a float,
    // brackets around several values.
    const char* answer;
};

// GoogleTest calls this when a case fails, and then shows the markup instead of the bytes of the
// struct.
void PrintTo(const SmallPage& page, std::ostream* stream)
{
    *stream << page.body;
}

class SmallPages : public ControlsPage, public testing::WithParamInterface<SmallPage> {};

TEST_P(SmallPages, AnswerAsTheirAuthorsExpect)
{
    const SmallPage& page = GetParam();
    Open(page.body,
         "#list { overflow: auto; height: 200px; } input { width: 100px; height: 20px; } .tall { height: 900px; } "
         "scrollbarvertical { width: 20px; } scrollbarvertical sliderarrowinc { width: 20px; height: 20px; } "
         "sliderbar { width: 20px; } .large { width: 400px; height: 400px; } #no_font { font-family: none; }");
    // Pages that are tested by script alone have an empty path, on which front() and back() would
    // be undefined.
    if (!page.path.empty()) {
        Down(page.path.front().x, page.path.front().y);
        // The first point is visited again without any distance, which is no drag yet. A path from
        // y 90 to y 20 pulls the content up by 70, hence a scroll_top of 70.0.
        for (const Vector2i& point : page.path)
            Move(point.x, point.y);
        Up(page.path.back().x, page.path.back().y);
    }
    Run(page.script);
    NextFrame();
    EXPECT_EQ(value(page.question), page.answer);
}

// 900 high in a list of 200, so a list that holds it has something to scroll. It stands before the
// constants built from it, as they are initialised in this order.
const std::string TALL = "<div class='tall'/>";
const std::string SLIDER_IN_A_LIST = "<div id='list'><div/><input id='it' type='range'/>" + TALL + "</div>";
const std::string LIST_WITHOUT_FONT = "<div id='no_font'><div id='list'>" + TALL + "</div></div>";
const std::string CLICKED = "<div onclick=\"note('clicked')\"/>";
// Leaves the list open: whoever uses it adds the closing tag, with or without TALL before it.
const std::string ENTRY = "<div id='list' style='width: 120px;'>" + CLICKED;
// Two expressions, so the answer is a pair. The second one shows that the list stayed at 0.0 while
// the slider took the finger.
const char* const VALUE_AND_PLACE = "int(float(it.value)), find('list').scroll_top";

// clang-format off
const SmallPage pages[] = {
    {"SliderThatIsDraggedInAList", SLIDER_IN_A_LIST,
     {{10, 110}, {30, 40}, {50, 40}}, "", VALUE_AND_PLACE, "(50, 0.0)"},
    {"SliderThatIsPressedBesideItsKnobInAList", SLIDER_IN_A_LIST,
     {{70, 110}, {70, 40}, {70, 110}}, "", VALUE_AND_PLACE, "(70, 0.0)"},
    {"ListAroundABoxWhoseContentFits", "<div id='list'><div id='it' style='overflow: auto;'/>" + TALL + "</div>",
     {{50, 90}, {50, 20}}, "", "find('list').scroll_top", "70.0"},
    {"ListAroundABoxThatScrollsSideways",
     "<div id='list'><div id='it' style='overflow: auto;'><div style='width: 300px; height: 10px;'/></div>" + TALL + "</div>",
     {{50, 70}, {50, 10}}, "", "find('list').scroll_top, it.scroll_left", "(60.0, 0.0)"},
    {"SidewaysSwipeOverAnEntry", ENTRY + TALL + "</div>",
     {{10, 10}, {70, 10}}, "", "notes", "[]"},
    {"SwipeInAListThatFits", ENTRY + "</div>",
     {{10, 90}, {10, 30}, {10, 80}}, "", "notes", "[]"},
    {"ShortWayOverAnEntry", ENTRY + TALL + "</div>",
     {{10, 10}, {60, 10}}, "", "notes", "['clicked']"},
    {"SidewaysSwipeInAListThatScrollsOnlyDownwards",
     "<div style='overflow-x: hidden; overflow-y: auto; height: 200px;'>" + CLICKED + TALL + "</div>",
     {{10, 10}, {70, 10}}, "", "notes", "['clicked']"},
    {"SidewaysSwipeOverAListInAStrip",
     "<div id='strip' style='overflow-x: auto; overflow-y: hidden;'><div class='large'>" + ENTRY + "</div></div></div>",
     {{80, 10}, {10, 10}}, "", "find('strip').scroll_left, notes", "(70.0, [])"},
    {"WheelWithoutAFont", LIST_WITHOUT_FONT,
     {}, "find('list').DispatchEvent('mousescroll', {'wheel_delta': 2}, True)", "find('list').scroll_top > 10", "True"},
    {"ScrollArrowWithoutAFont", LIST_WITHOUT_FONT,
     {{90, 190}, {90, 190}}, "", "find('list').scroll_top > 10", "True"},
    {"ElementScrolledIntoViewBelowABorder",
     "<div id='list' style='border-width: 10px;'>" + TALL + "<div id='it'/>" + TALL + "</div>",
     {}, "it.ScrollIntoView(True)", "it.absolute_top", "10.0"},
    {"CloneWithItsOwnAnswer", "<div id='it' onclick='note(self.id)'/>",
     {}, "copy = it.Clone()\ncopy.id = 'copy'\npage.AppendChild(copy)\ncopy.Click()", "notes", "['copy']"},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(Pages, SmallPages, testing::ValuesIn(pages), [](const auto& info) { return info.param.name; });

} // namespace
} // namespace Folio::Core
