/*
 * Tests form controls from the side of the user and of scripts: which values a form submits, how
 * inputs change type, how sliders, selects and tab sets take clicks and keys, and how controls
 * fare when their own handlers take them away. A test opens a page, acts on it by pointer, keys or
 * script, and compares the noted events with the state read back. Part reaches the inner elements
 * that a control keeps out of the document's tree.
 */
#include "controls/ControlsPage.h"
#include "controls/ElementTabSet.h"

namespace Folio::Core {
namespace {

using Forms = ControlsPage;

// The arrows take 10 pixels at either end of 140 and the bar another 10, so its left edge travels
// from 10 to 120. With max='110' one pixel is one unit.
const char* const SLIDER_STYLE =
    "input { width: 140px; height: 20px; } sliderbar, sliderarrowinc, sliderarrowdec { width: 10px; height: 20px; }";

TEST_F(Forms, SubmitsTheNamedEnabledControls)
{
    Open("<form id='it'><select name='a'><option value='s' selected/></select><textarea name='a'>t</textarea>"
         "<div><input name='a' value='deep'/></div><input name='a' value='i'/><input value='nameless'/>"
         "<input name='off' disabled='false'/><input type='checkbox' name='box' value='1'/><input type='button' "
         "name='b'/>"
         "<input type='radio' name='r' value='1' checked/><input type='radio' name='r' value='2' checked/>"
         "<input type='range' name='n' value='7'/><input id='go' type='submit' name='a' value='go'/></form>"
         "<form><input id='other' type='radio' name='r' checked/></form>");
    Run("listen('submit', lambda p: [(key, p[key]) for key in ('a', 'off', 'box', 'b', 'r', 'n', 'submit') if key in "
        "p])\n"
        "find('go').Click()\n"
        "it.Submit()");
    // Values of one name are joined, the last control first. disabled='false' still disables,
    // since the attribute's presence counts; of two checked radios the later wins. Submit() from
    // the script names no button, so 'go' is missing and 'submit' is empty.
    EXPECT_EQ(TakeNotes(), "[[('a', 'go, i, deep, t, s'), ('r', '2'), ('n', '7.000000')], "
                           "[('a', 'i, deep, t, s'), ('r', '2'), ('n', '7.000000'), ('submit', '')]]");
    EXPECT_EQ(value("find('other').checked"), "True");
}

TEST_F(Forms, AnInputFollowsItsType)
{
    Open("<input id='it' class='own' value='30' max='20'/>");
    EXPECT_EQ(value("type(it).__name__, it.class_name, it.maxlength, it.size"),
              "('ElementFormControlInput', 'own text', -1, 20)");
    Run("it.SetAttribute('type', 'range')");
    // The range clamps 30 to its max of 20, yet the checkbox that follows reports 30 again.
    EXPECT_EQ(value("it.class_name, it.value"), "('own range', '20.000000')");
    EXPECT_FALSE(Part("text"));

    Run("it.SetAttribute('type', 'checkbox')\n"
        "listen('change', lambda p: p['value'])\n"
        "it.Click(); it.Click(); it.disabled = True; it.Click(); it.checked = True");
    EXPECT_EQ(TakeNotes(), "['30', '', '30']");

    Run("it.SetAttribute('type', 'button')\n"
        "it.AddEventListener('click', lambda: note('click'))\n"
        "it.Click(); it.disabled = False; it.Click()");
    EXPECT_EQ(TakeNotes(), "['click']");
}

TEST_F(Forms, ASliderKeepsItsValueOnTheGrid)
{
    // The grid starts at min: 9 with min 1 and step 5 is 1.6 steps up, rounded to 2, hence 11. A
    // step of 0 works like 1 here, a max below min yields min, and nan gives 0.
    const std::pair<const char*, const char*> cases[] = {
        {"value='42.4'", "42.000000"},
        {"min='1' step='5' value='9'", "11.000000"},
        {"step='0' value='2.6'", "3.000000"},
        {"min='10' max='2' value='40'", "10.000000"},
        {"min='5' max='5' value='9'", "5.000000"},
        {"value='nan'", "0.000000"},
    };
    for (const auto& [attributes, expected] : cases) {
        Open(std::string("<input id='it' type='range' ") + attributes + "/>");
        EXPECT_EQ(value("it.value"), expected) << attributes;
    }
}

TEST_F(Forms, ASliderFollowsBarTrackArrowsAndKeys)
{
    Open("<input id='it' type='range' max='110'/>", SLIDER_STYLE);
    Run("listen('change', lambda p: round(p['value'], 2))");
    Down(15, 10);
    Move(40, 10);
    Up(70, 10);
    // The bar started at 10 and followed the finger by 55 pixels, so the value is 55; the event's
    // parameter is the fraction 55 / 110.
    EXPECT_EQ(value("it.value, notes[-1]"), "('55.000000', 0.5)");
    EXPECT_EQ(Part("sliderbar")->GetAbsoluteLeft(), 65);

    host.time += 1;
    Tap(22, 10);
    Press(Input::KI_LEFT);
    Press(Input::KI_UP);
    EXPECT_EQ(value("it.value"), "10.000000");

    Down(135, 10);
    host.time += 0.95f;
    NextFrame();
    Run("it.disabled = True");
    Up(135, 10);
    EXPECT_TRUE(Part("sliderbar")->IsPseudoClassSet("disabled"));
    Tap(100, 10);
    Run("it.disabled = False");
    host.time += 1;
    NextFrame();
    // Six steps came from the press and its repeats before the slider was disabled. The tap on the
    // track was ignored, and the arrow doesn't go on repeating once the slider is enabled again.
    EXPECT_EQ(value("it.value"), "16.000000");
    EXPECT_FALSE(Part("sliderbar")->IsPseudoClassSet("disabled"));
}

TEST_F(Forms, ASelectIsChosenByClicksKeysAndScripts)
{
    Open("<select id='it'> <option value='a'>A</option> <p value='b' unselectable>B</p> <option value='c' "
         "selected>C</option> </select>");
    EXPECT_EQ(value("[option.value for option in it.options], it.selection, len(it.child_nodes)"),
              "(['a', 'b', 'c'], 2, 0)");
    Run("listen('change', lambda p: p['value'])");
    Element* box = Part("selectbox");
    TapOn(Find("it"));
    TapOn(box->GetChild(1));
    EXPECT_TRUE(box->IsVisible());
    TapOn(box->GetChild(0));
    EXPECT_FALSE(box->IsVisible());
    EXPECT_EQ(Part("selectvalue")->GetInnerRML(), "A");

    for (const auto key : {Input::KI_DOWN, Input::KI_UP, Input::KI_UP})
        Press(key);
    Run("it.value = 'c'; it.selection = 9");
    // The key Down does reach b, which a tap could not choose; the second Up, already at the first
    // option, raises no event. The index 9 doesn't exist and clears the selection, thus ''.
    EXPECT_EQ(TakeNotes(), "['a', 'b', 'a', 'c', '']");

    Run("it.value = '<div onload=\"note(1)\"/>'");
    // A value that matches no option is shown as plain text, so markup in it is not parsed.
    EXPECT_TRUE(Part("selectvalue")->GetFirstChild()->AsText());
    EXPECT_EQ(value("it.Add('Z', 'z', 0, True), it.Add('Y', 'y'), it.options[-1].value"), "(0, 4, 'y')");
    EXPECT_THAT(value("it.options[-6]"), testing::HasSubstr("Index out of range."));

    Run("kept, options = it.options[0], it.options\nit.Remove(0)\npage.RemoveChild(it)\ndel it");
    NextFrame();
    EXPECT_EQ(value("kept.element.inner_rml, len(options)"), "('Z', 4)");
}

TEST_F(Forms, ATabSetShowsThePanelOfItsActiveTab)
{
    Open("<tabset id='it'><tabs><tab>a</tab><tab>b</tab><tab><b id='third'>c</b></tab></tabs>"
         "<panels><panel>A</panel><panel>B</panel><panel>C</panel></panels></tabset>",
         "tab { width: 50px; }");
    Run("listen('tabchange', lambda p: p['tab_index'])\n"
        "def shown():\n"
        "    return ([tab.inner_rml[-1] for tab in it.child_nodes[0].child_nodes if "
        "tab.IsPseudoClassSet('selected')],\n"
        "            [panel.inner_rml for panel in it.child_nodes[1].child_nodes if panel.style.display != 'none'])");
    EXPECT_EQ(value("shown()"), "(['a'], ['A'])");
    TapOn(Find("third"));
    TapOn(Find("third"));
    EXPECT_EQ(TakeNotes(), "[2]");
    Run("it.SetTab(2, 'x'); it.SetPanel(2, 'X'); it.SetTab(7, 'd'); it.SetPanel(7, 'D')");
    EXPECT_EQ(value("it.num_tabs, shown()"), "(4, (['x'], ['X']))");

    auto* tab_set = static_cast<Controls::ElementTabSet*>(Find("it"));
    tab_set->RemoveTab(0);
    // Removal keeps the active index: 2 now means d. When d, the last tab, goes as well, the index
    // falls back to 1.
    EXPECT_EQ(value("shown()"), "(['d'], ['D'])");
    tab_set->RemoveTab(2);
    EXPECT_EQ(value("it.active_tab, shown()"), "(1, (['x'], ['X']))");

    Run("import weakref\nwatch = weakref.ref(it)\npage.RemoveChild(it)\ndel it");
    Tap(700, 500);
    NextFrame();
    EXPECT_EQ(value("watch()"), "None");
}

TEST_F(Forms, HandlersMayRemoveOrRetypeTheirOwnControl)
{
    for (const char* control :
         {"<input id='it'/>", "<textarea id='it'/>", "<input id='it' type='range'/>", "<input id='it' type='radio'/>",
          "<input id='it' type='submit'/>", "<select id='it'><option/><option/></select>"}) {
        for (const char* action : {"page.inner_rml = ''", "it.SetAttribute('type', 'password')",
                                   "it.inner_rml = ''; it.Blur()", "page.Close()"}) {
            SCOPED_TRACE(std::string(control) + action);
            Open(std::string("<form>") + control + "</form>", SLIDER_STYLE);
            // The action runs at the first event only, while the control is still handling it. The
            // tap, text and key below are there so that each kind of control raises change or
            // submit at least once.
            Run(std::string("def act():\n    note(1)\n    if len(notes) == 1: ") + action +
                "\nfor name in 'change', 'submit': page.AddEventListener(name, act)");
            Tap(100, 10);
            Type("ab");
            Press(Input::KI_DOWN);
            NextFrame();
            EXPECT_NE(TakeNotes(), "[]");
        }
    }
}

} // namespace
} // namespace Folio::Core
