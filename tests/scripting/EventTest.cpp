/*
 * Sends events to listeners written in Python and checks what they note, log and change. Clicks
 * come from Tap at a point of the page, other events from DispatchEvent. While a listener runs,
 * the names self, event and document are lent to its code, and several tests depend on when they
 * are given back. The last test needs no page: it checks how the text of an attribute is split
 * into the lines of a function.
 */
#include "scripting/ScriptedPage.h"
#include "scripting/document/InlineCode.h"

using namespace Folio::Core;

namespace {

class ScriptedEvents : public ScriptedPage {};

TEST_F(ScriptedEvents, RunTheCodeOfTheirAttribute)
{
    Load("<div id=\"lamp\" onclick=\"self.SetClass('lit', True); note(self.id); note(event.type); "
         "note(document.title)\"/>",
         "<title>Night</title>");
    Tap(50, 50);
    EXPECT_EQ(TakeNotes(), "['lamp', 'click', 'Night']");
    EXPECT_TRUE(Find("lamp")->IsClassSet("lit"));
}

TEST_F(ScriptedEvents, ChangeThePage)
{
    // The element is looked up in a load listener because the script runs before the body's
    // elements can be found.
    Load("<div id=\"lamp\"><p>dark</p></div>", R"(<script>
def light():
    lamp = event.target_element
    lamp.style.width = '200px'
    lamp.SetAttribute('state', 'lit')
    lamp.inner_rml = '<p>light</p>'
    lamp.AppendChild(document.CreateTextNode('<b>'))
    lamp.parent_node.RemoveChild(lamp.next_sibling)

document.AddEventListener('load', lambda: document.GetElementById('lamp').AddEventListener('click', light))
</script>)");
    // Adds the sibling that light removes again, so that next_sibling is not None there.
    EXPECT_EQ(run("page.AppendChild(page.CreateElement('div'))"), "");
    Tap(50, 50);
    // The text node shows up as a bare <b>, since its text is written without escaping, and the
    // added sibling is gone.
    EXPECT_EQ(value("page.inner_rml"), "<div id=\"lamp\" state=\"lit\"><p>light</p><b></div>");
    EXPECT_EQ(value("page.first_child.offset_width"), "200.0");
}

TEST_F(ScriptedEvents, PutBackTheNamesThatTheyBorrow)
{
    // The outer listener sends a second ring while it handles the first, then notes its own id and
    // number, which must not be those of the inner event. The inner listener stops the
    // propagation; otherwise its ring would reach the outer one, which would send another without
    // end.
    Load("<div id=\"outer\" onring=\"page_self = self; inner = document.GetElementById('inner'); "
         "inner.DispatchEvent('ring', {'n': 2}, True); note(self.id); note(event.parameters['n'])\">"
         "<div id=\"inner\" onring=\"note(self.id); note(event.parameters['n']); event.StopPropagation()\"/></div>");
    // The function's namespace already has a self of its own, which is covered while ring runs and
    // must reappear afterwards.
    EXPECT_EQ(run("self = 'mine'\n"
                  "def ring(): note((self.id, event.type))\n"
                  "page.AddEventListener('ring', ring)\n"
                  "page.first_child.DispatchEvent('ring', {'n': 1}, False)"),
              "");
    EXPECT_EQ(TakeNotes(), "['inner', 2, 'outer', 1, ('page', 'ring')]");
    EXPECT_EQ(value("self, event.__name__"), "('mine', 'event')");
}

TEST_F(ScriptedEvents, SurviveListenersThatEndThemselves)
{
    // Both listeners go on to use self after removing their own registration or their own element,
    // so the engine must keep code and element until they return.
    Load("<div id=\"a\" onclick=\"self.RemoveAllEventListeners('click'); note(self.id)\"/>"
         "<div id=\"b\" onclick=\"self.parent_node.inner_rml = ''; note(self.id)\"/>");
    Tap(50, 50);
    // The listener removed itself at the first tap, so this one adds no second 'a' to the notes.
    Tap(50, 50);
    // The second block starts 100 pixels down, so this point lies in it.
    Tap(50, 150);
    EXPECT_EQ(TakeNotes(), "['a', 'b']");
    Load("<div onclick=\"document.Close(); note(self.tag_name)\"/>");
    Tap(50, 50);
    NextFrame();
    EXPECT_EQ(TakeNotes(), "['div']");
    // The one document left is the page loaded first, which was never closed. The closed page is
    // still held by the variable page but belongs to no context.
    EXPECT_EQ(value("len(context.documents), page.context"), "(1, None)");
}

TEST_F(ScriptedEvents, ReportErrorsAndGoOn)
{
    Load("<div onclick=\"fail()\"/>", "<script>\ndef fail():\n    return 1 / 0\n</script>");
    // This listener sits further up the tree and must still hear the click after the one below it
    // failed.
    EXPECT_EQ(run("page.AddEventListener('click', lambda: note('heard'))"), "");
    Tap(50, 50);
    EXPECT_EQ(TakeNotes(), "['heard']");
    const std::string log = TakeLog();
    EXPECT_NE(log.find("line 3, in fail\n"), std::string::npos) << log;
    EXPECT_NE(log.find("ZeroDivisionError: integer division or modulo by zero\n"), std::string::npos) << log;
    EXPECT_EQ(PyErr_Occurred(), nullptr);

    // Broken code is compiled, and reported, once.
    Load("<div onclick=\"if:\"/>");
    Tap(50, 50);
    EXPECT_NE(TakeLog().find("SyntaxError"), std::string::npos);
    Tap(50, 50);
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(ScriptedEvents, TellWhatIsNoHandler)
{
    Load("<div/>");
    // The refusal raises no error in the script; it is told in the log alone.
    EXPECT_EQ(run("page.AddEventListener('click', 5)"), "");
    EXPECT_EQ(TakeLog(), "Failed to initialise python based event listener. Unknown python object type, should be a "
                         "callable or a string.\n");
}

TEST_F(ScriptedEvents, RunAContextsInlineCodeInTheMainModule)
{
    // Code given to a context belongs to no page, so rings is looked up in the main module, not in
    // the namespace of this script.
    EXPECT_EQ(run("import __main__\n"
                  "__main__.rings = []\n"
                  "context.AddEventListener('ring', 'rings.append(event.type)', False)\n"
                  "context.root_element.DispatchEvent('ring', {}, False)\n"
                  "assert __main__.rings == ['ring']"),
              "");
}

TEST_F(ScriptedEvents, CarryWhatScriptsSend)
{
    Load("<div/>");
    // The listener keeps the event beyond its dispatch and tries to change a parameter. Text
    // checks that a subclass of str is taken as a string.
    EXPECT_EQ(run(R"(
class Text(str): pass
def keep():
    global kept
    kept = event
    event.parameters['text'] = 'changed'
page.AddEventListener('ring', keep, True)
page.first_child.DispatchEvent('ring', {'text': Text('a'), 'flag': True, 'half': 0.5}, False)
)"),
              "");
    // The text is still 'a', because parameters gives out a copy. True comes back as the number 1.
    EXPECT_EQ(value("[kept.parameters[name] for name in ('text', 'flag', 'half')]"), "['a', 1, 0.5]");
    EXPECT_EQ(value("kept.target_element == page.first_child"), "True");
    EXPECT_EQ(run("page.DispatchEvent('ring', {1: 2}, False)"), "KeyError: 'Only string keys supported.'");
    EXPECT_EQ(run("page.DispatchEvent('ring', {'a': None}, False)"), "ValueError: Unable to convert parameter value.");
}

TEST(InlineCode, IsSplitBetweenStatements)
{
    // The function's lines are compared with a bar for each line break and tab. Empty statements
    // stay as empty lines: " a();;b(); " becomes "a()||b()|". Semicolons inside quotes or after a
    // # do not split, and neither does a quote within a comment open a string.
    const struct {
        const char* code;
        const char* function;
    } cases[] = {
        {"a(); b()", "a()|b()"},
        {" a();;b(); ", "a()||b()|"},
        {"a(';'); b(\"x;'\")", "a(';')|b(\"x;'\")"},
        {"'a;b'.count(';'); c()", "'a;b'.count(';')|c()"},
        {R"(a('\';'); b)", R"(a('\';')|b)"},
        {"a('''it's; here'''); b", "a('''it's; here''')|b"},
        {"a('') ; b('')", "a('')|b('')"},
        {"a() # it's late; b()", "a() # it's late|b()"},
        {"a(\r); b", "a()|b"},
        {";", ""},
    };
    for (const auto& [code, expected] : cases)
        EXPECT_STREQ(Python::WriteEventFunction("f", code).Replace("\n\t", "|").CString(),
                     (std::string("def f():|") + expected).c_str());
    // A long text must come through uncut: 5000 characters plus the 10 of the header, its line
    // break and its tab.
    const std::string longest(5000, 'x');
    EXPECT_EQ(Python::WriteEventFunction("f", longest.c_str()).Length(), 5000 + strlen("def f():\n\t"));
}

} // namespace
