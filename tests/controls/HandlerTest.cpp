/*
 * Tests handlers that move, remove or restyle elements while the engine is laying out, drawing,
 * focusing or moving them. Handlers::Play opens the page of a case, gives the script the helpers
 * `remove` and `on`, runs the steps with a frame after each, and compares a final expression with
 * its expected text; the test then closes the page. The tests at the end stand apart from the
 * table and check that no element ends up inside itself and that a surplus unlock does no harm.
 */
#include "controls/ControlsPage.h"

#include <algorithm>

namespace Folio::Core {
namespace {

/// A small page, and steps of its script that take away what the engine is working with. A frame follows each step.
struct SmallPage {
    const char* name;
    std::string body;
    // Steps share one interpreter, so names such as `kept` carry over to later steps and to the
    // question. An empty step just lets another frame pass.
    std::vector<std::string> steps;
    const char* question;
    const char* answer;
};

void PrintTo(const SmallPage& page, std::ostream* stream)
{
    *stream << page.body;
}

/// Nothing but the page holds the elements, unless a step keeps one.
class Handlers : public ControlsPage, public testing::WithParamInterface<SmallPage> {
protected:
    void Play(const SmallPage& page)
    {
        Open(page.body);
        // The script gives up `it` so that the page alone holds the element. A handler made by
        // `on` acts once: `ready` is cleared before the action, because an action that updates the
        // context can raise the same event again inside itself. With `tag`, events that bubble up
        // from other inner elements are passed over.
        Run("del it\n"
            "def remove(name): find(name).parent_node.RemoveChild(find(name))\n"
            "def on(event_type, name, action, tag=None):\n"
            "    def hear():\n"
            "        if tag in (None, event.target_element.tag_name) and hear.ready:\n"
            "            hear.ready = False\n"
            "            action()\n"
            "    hear.ready = True\n"
            "    find(name).AddEventListener(event_type, hear)\n");
        for (const std::string& step : page.steps) {
            Run(step);
            NextFrame();
        }
        EXPECT_EQ(value(page.question), page.answer);
    }
};

TEST_P(Handlers, LeaveASoundPage)
{
    Play(GetParam());
    // What is still held by mistake shows at the latest when the page goes.
    Run("page.Close()\ndel page, find");
    NextFrame();
}

// The box is positioned and so is the offset parent of "it". A script that keeps "it" while the
// box goes must not find the old parent there.
const char* const HELD =
    "<div id='box' style='position: relative;'><div id='it' style='position: absolute; left: 1px;'/></div>";
const char* const FOCUSED = "<div id='box'><div id='it'/></div>";
const char* const SCROLLED = "<div id='box' style='overflow: scroll;'><div style='height: 500px;'/></div>";
// `other` is loaded without being shown. A focus handler registered ahead of this runs inside
// Focus(), so "it" can vanish while it is being focused.
const std::string FOCUS_IT = "other = context.LoadDocumentFromMemory('<rml><body/></rml>')\n"
                             "find('it').Focus()";
// When `other` has taken the focus and is closed later, the focus goes back to the page and must
// land on an element that is still there.
const std::string FOCUS_OTHER = "other.Show()\nother.Focus()";
// The new width leads to a resize event during the next layout, and the handler moves "it" to
// another parent in the middle of that.
const std::string MOVE_ON_RESIZE = "on('resize', 'it', lambda: find('new').AppendChild(find('it')))\n"
                                   "find('it').style.width = '60px'";
const std::string REMOVE_OLD_PLACE = "kept = find('it')\nremove('old')";

const char* const MOVED = "<div id='it'/><div id='a'><div id='next'/></div><div id='b'/>";
// Moving a focused element blurs it, so a blur handler runs in the middle of AppendChild or
// InsertBefore. It can put the element elsewhere, and that move stands: a keeps its one child. If
// it removes the reference element instead, the insertion still ends in a.
const std::string FOCUS_BEFORE_MOVE = "it = find('it')\nit.Focus()\n";

/// Nobody lays out the new place.
std::string inOldPlace(const char* style)
{
    // #new is not displayed, so no later layout sets the offset parent of "it" afresh; a pointer
    // to the removed #old would stay.
    return std::string("<div id='new' style='display: none;'/><div id='old' style='position: relative;'>"
                       "<div id='it' style='") +
           style + ";'/></div>";
}

// clang-format off
const SmallPage pages[] = {
    {"StyleOfAKeptElement", HELD,
     {"kept = find('it')\nremove('box')", "kept.style.left = '9px'"}, "kept.offset_parent", "None"},
    {"PlaceOfAKeptElement", HELD,
     {"kept = find('it')\nremove('box')", "page.AppendChild(kept)"}, "kept.absolute_left", "1.0"},
    {"PositionOfAKeptElement", HELD,
     {"kept = find('it')\nremove('box')", "note(kept.absolute_left)"}, "kept.offset_parent", "None"},

    {"FocusOfARemovedElement", FOCUSED,
     {"on('focus', 'it', lambda: remove('it'))\n" + FOCUS_IT, FOCUS_OTHER, "other.Close()"},
     "context.focus_element.id in ('page', 'box')", "True"},
    {"FocusInARemovedElement", FOCUSED,
     {"on('focus', 'it', lambda: remove('box'))\n" + FOCUS_IT, FOCUS_OTHER, "other.Close()"},
     "context.focus_element.id", "page"},

    {"FloatThatMoves", inOldPlace("float: left"),
     {MOVE_ON_RESIZE, REMOVE_OLD_PLACE}, "kept.offset_parent", "None"},
    {"InlineBlockThatMoves", inOldPlace("display: inline-block"),
     {MOVE_ON_RESIZE, REMOVE_OLD_PLACE}, "kept.offset_parent", "None"},
    {"AbsoluteElementThatMoves", inOldPlace("position: absolute"),
     {MOVE_ON_RESIZE, REMOVE_OLD_PLACE}, "kept.offset_parent", "None"},

    {"ScrollBarThatIsFormatted", SCROLLED,
     {"on('resize', 'page', lambda: (remove('box'), context.Update()), 'sliderbar')\n"
      "find('box').style.height = '80px'"}, "find('box')", "None"},

    {"DocumentInALooseElement", "",
     {"loose = page.CreateElement('div')\n"
      "own = CreateContext('own', Vector2i(100, 100))\n"
      "kept = own.LoadDocumentFromMemory('<rml><body><p/></body></rml>')\n"
      "loose.AppendChild(kept)\n"
      "del own", "kept.first_child.Focus()"}, "kept.context", "None"},

    {"ElementThatMovesWhileItIsMoved", MOVED,
     {FOCUS_BEFORE_MOVE + "on('blur', 'it', lambda: find('b').AppendChild(it))\nfind('a').AppendChild(it)"},
     "len(find('a').child_nodes), it.parent_node.id", "(1, 'b')"},
    {"PlaceThatGoesWhileAnElementIsMovedThere", MOVED,
     {FOCUS_BEFORE_MOVE + "on('blur', 'it', lambda: remove('next'))\nfind('a').InsertBefore(it, find('next'))"},
     "find('a').first_child.id", "it"},

    {"ForcedLayoutOfAnElementThatLeaves", "<div id='it'/><div id='other'/>",
     {"loose, kept = page.CreateElement('div'), find('it')\n"
      "on('resize', 'it', lambda: loose.AppendChild(kept))\n"
      "kept.style.width = '60px'\n"
      "kept.ForceLayout()", "find('other').style.width = '70px'"}, "find('other').offset_width", "70.0"},
    {"DrawnSelectThatLeaves", "<select id='it'><option>a</option></select><div id='other'/>",
     {"loose = page.CreateElement('div')\n"
      "find('it').Add('long', 'b')\n"
      "context.Update()\n"
      "on('resize', 'it', lambda: loose.AppendChild(find('it')))", "find('other').style.width = '70px'"},
     "find('other').offset_width", "70.0"},

    {"InputThatChangesItsType", "<input id='it' type='range'/>",
     {"on('resize', 'it', lambda: (find('it').SetAttribute('type', 'text'), context.Update()), 'sliderbar')\n"
      "find('it').style.width = '90px'"}, "find('it').class_name", "text"},
    {"SelectThatIsRemovedWhileItIsLaidOut", "<select id='it'><option>a</option></select>",
     {"on('resize', 'it', lambda: (remove('it'), context.Update()), 'selectbox')\n"
      "find('it').Add('long', 'b')"}, "find('it')", "None"},
    {"SelectThatIsRemovedWhileItIsDrawn", "<select id='it'><option>a</option></select>",
     {"find('it').Add('long', 'b')\n"
      "context.Update()\n"
      "on('resize', 'it', lambda: (remove('it'), context.Update()))", ""}, "find('it')", "None"},

    {"TagThatIsRegisteredByItsOwnElement", "<div id='it'/>",
     {"class Lamp(Element):\n"
      "    def __init__(self, tag):\n"
      "        RegisterTag('lamp', Lamp)\n"
      "        Element.__init__(self, tag)\n"
      "RegisterTag('lamp', Lamp)\n"
      "find('it').inner_rml = '<lamp/><lamp/>'"}, "len(find('it').child_nodes)", "2"},

    {"StyleSetWhileItIsLaidOut", "<div id='it'/>",
     {"on('resize', 'it', lambda: setattr(find('it').style, 'height', '70px'))\n"
      "find('it').style.width = '60px'", ""}, "find('it').offset_height", "70.0"},
    {"SizeThatNeverSettles", "<div id='it'/>",
     {"def grow():\n"
      "    width = find('it').offset_width\n"
      "    find('it').style.width = '%dpx' % (width % 300 + 1)\n"
      "find('it').AddEventListener('resize', grow)\n"
      "grow()", "", ""}, "find('it').offset_height", "100.0"},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(Pages, Handlers, testing::ValuesIn(pages), [](const auto& info) { return info.param.name; });

TEST_F(ControlsPage, AnElementStaysOutOfOneThatAHandlerPutIntoIt)
{
    Open("<div id='it'/><div id='a'/>");
    // Appending blurs "it", and the handler then puts a into "it". Going on would make each the
    // parent of the other, so the outer AppendChild is refused and a stays empty.
    Run("a = find('a')\n"
        "it.Focus()\n"
        "it.AddEventListener('blur', lambda: it.AppendChild(a))\n"
        "a.AppendChild(it)");
    NextFrame();
    EXPECT_EQ(value("a.parent_node.id, len(a.child_nodes)"), "('it', 0)");
    EXPECT_THAT(TakeLog(), testing::HasSubstr("can't be put into itself"));
}

// A control holds the elements that it has made for itself. Inside one of them, also deep inside, it would never end.
TEST_F(ControlsPage, AControlStaysOutOfAPartThatWasTakenOutOfIt)
{
    const std::string controls[] = {
        "<select id='it'><option>a</option></select>", "<textarea id='it'/>", "<input id='it' type='range'/>",
        "<datagrid id='it'><col fields='name'/></datagrid>", "<div id='it' style='overflow: scroll;'/>"};
    for (const std::string& control : controls) {
        // The number of parts is known only after the control exists, so 1 is a start value that
        // lets the first round run. The page is built anew for each part because the round takes
        // it apart.
        int parts = 1;
        for (int i = 0; i < parts; ++i) {
            Open("<div id='around'>" + control + "</div><div id='other'/>");
            Element *it = Find("it"), *around = Find("around");
            parts = it->GetNumChildren(true);
            ASSERT_GT(parts, 0) << control;
            // The reference keeps the part alive when RemoveChild takes it from the control.
            const ElementReference part = it->GetChild(i);
            it->RemoveChild(*part);
            NextFrame();
            // First the part is loose, then it lies in #other. The cast gives both entries of the
            // list one type, which deduction needs.
            for (Element* place : {static_cast<Element*>(nullptr), Find("other")}) {
                if (place)
                    place->AppendChild(*part);
                part->AppendChild(around);
                EXPECT_EQ(around->GetParentNode(), Find("page")) << part->GetTagName().CString();
                EXPECT_THAT(TakeLog(), testing::HasSubstr("can't be put into itself"));
            }
            // The control must not place it there either: the part would point to it for ever.
            it->SetProperty("width", "70px");
            NextFrame();
            EXPECT_NE(part->GetOffsetParent(), it);
        }
    }
}

TEST_F(ControlsPage, OneUnlockTooManyIsIgnoredWithAWarning)
{
    for (const char* unlock : {"it.UnlockLayout()", "it.UnlockDirty()"}) {
        Open("<div id='it'/>");
        // No lock precedes the unlock. A lock count gone wrong could hold back later work, so the
        // script adds an element and changes a width, and both must show in the next frame.
        Run(std::string(unlock) + "\nnew = page.CreateElement('div')\npage.AppendChild(new)\nit.style.width = '70px'");
        NextFrame();
        EXPECT_EQ(value("it.offset_width, new.offset_width"), "(70.0, 100.0)") << unlock;
        const std::string log = TakeLog();
        EXPECT_EQ(std::count(log.begin(), log.end(), '\n'), 1) << log;
    }
}

} // namespace
} // namespace Folio::Core
