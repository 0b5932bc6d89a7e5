/*
 * Checks when elements, pages and contexts end, now that Python and the engine can both hold them.
 * HeldObject::count tells how many such objects exist, and sys.getrefcount how many holders one
 * has. The tests drop the holders one by one, let a frame pass where the engine needs it, and
 * compare the counts. The later ones do so with reference circles and over many pages.
 */
#include "scripting/HeldObject.h"
#include "scripting/ScriptedPage.h"

#include <malloc.h>

using namespace Folio::Core;
using tessel::python::HeldObject;

namespace {

class ScriptedLife : public ScriptedPage {};

// Whoever holds an element last, the engine or a script, decides.
TEST_F(ScriptedLife, EndsWithTheLastHolder)
{
    Load("<div/>");
    const int before = HeldObject::count();
    // getrefcount counts its own argument too, so the value for a lamp held by one variable is
    // kept as the base for later differences.
    EXPECT_EQ(run("import sys\nlamp = page.CreateElement('div')\nalone = sys.getrefcount(lamp)\n"
                  "page.AppendChild(lamp)"),
              "");
    // The parent adds a single reference, however many children or names there are.
    EXPECT_EQ(value("sys.getrefcount(lamp) - alone"), "1");
    EXPECT_EQ(run("lamp.id = 'lamp'\ndel lamp"), "");
    // The variable is gone, but the page still holds the lamp.
    EXPECT_EQ(HeldObject::count(), before + 1);
    EXPECT_EQ(run("lamp = page.GetElementById('lamp')\npage.RemoveChild(lamp)"), "");
    NextFrame();
    // Finding the element again gave the same object. Once it is removed from the page the
    // variable is its one holder, so the difference is back to 0.
    EXPECT_EQ(value("lamp.id, lamp.parent_node, sys.getrefcount(lamp) - alone"), "('lamp', None, 0)");
    EXPECT_EQ(run("del lamp"), "");
    EXPECT_EQ(HeldObject::count(), before);
}

// Proxies, lists and events keep what they show.
TEST_F(ScriptedLife, LastsAsLongAsAnythingShowsIt)
{
    Load("<div id=\"lamp\" size=\"3\"><p>text</p></div>");
    // Takes a style, attributes, lists and an event from the page and then drops the page and the
    // lamp, so that these are what remains to keep the elements alive.
    EXPECT_EQ(run(R"(
def keep():
    global kept
    kept = event
lamp = page.first_child
lamp.AddEventListener('ring', keep)
lamp.DispatchEvent('ring', {}, False)
style, attributes, children = lamp.style, lamp.attributes, lamp.child_nodes
found, documents = page.GetElementsByTagName('p'), context.documents
page.Close()
del page, lamp
)"),
              "");
    NextFrame();
    // The script's variable and the fixture each hold the context. The member is cleared along
    // with its reference so that it is not used again.
    run("del context");
    context->RemoveReference();
    context = nullptr;
    EXPECT_EQ(value("style.width, [a.value for a in attributes if a.name == 'size'], children[0].first_child.text"),
              "('100.0000px', ['3'], 'text')");
    EXPECT_EQ(value("kept.target_element.id, found[0].tag_name, len(documents)"), "('lamp', 'p', 0)");
}

// Functions of a page that a script still holds may run after its end.
TEST_F(ScriptedLife, ShowsAnEndedPageTheMainModuleOfToday)
{
    EXPECT_EQ(run("__main__.lit, __main__.dark = 1, 2"), "");
    Load("<div/>", "<script>import __main__\n"
                   "def look(): note((lit, 'dark' in globals(), document))\n"
                   "__main__.look = look</script>");
    // Changes one value and deletes the other after the page has loaded, so a copy made at load
    // time would show up as 1 and True.
    EXPECT_EQ(run("__main__.lit = 5\ndel __main__.dark\npage.Close()"), "");
    NextFrame();
    // The function still runs, sees the main module as it is now, and finds None for the document
    // that has ended.
    EXPECT_EQ(run("__main__.look()\ndel __main__.look"), "");
    EXPECT_EQ(TakeNotes(), "[(5, False, None)]");
}

// A book is read for hours, and its scripts hold on to elements, events and listeners, mostly in circles.
TEST_F(ScriptedLife, LeavesNothingOfAThousandPages)
{
    // Ties elements, events, listeners and functions into circles, some of them on an element
    // already removed or never added. The variable kept in the main module also holds on to one
    // page, but each new page overwrites it, so no more than the last one may remain.
    const std::string script = R"(<script>
def start():
    global lamp
    lamp = document.GetElementById('lamp')
    lamp.partner = document.GetElementById('partner')
    lamp.partner.partner = lamp
    lamp.last_event = event
    lamp.AddEventListener('click', lambda: lamp.partner.SetClass('lit', True))

    gone = document.GetElementById('gone')
    gone.AddEventListener('click', lambda: gone.Click())
    gone.parent_node.RemoveChild(gone)
    own = document.CreateElement('div')
    own.AddEventListener('click', own.Click)
    own.AppendChild(document.CreateElement('p'))
    import __main__
    __main__.kept = event, document, lamp.style, document.child_nodes, start

document.AddEventListener('load', start)
</script>)";
    std::string body = "<div id=\"lamp\" onclick=\"note(self)\"/><div id=\"partner\"/><div id=\"gone\"/>";
    for (int i = 0; i < 20; ++i)
        body += "<p class=\"line\">Twenty lines of text</p>";

    const auto read_pages = [&](int count) {
        while (count--) {
            Load(body, script);
            Tap(50, 50);
            // The notes are emptied because the click put the element itself into them.
            run("notes[:] = []\npage.Close()\npage = None");
            NextFrame();
        }
        // Gives the bytes that malloc has handed out and not got back.
        return mallinfo2().uordblks;
    };
    // The first hundred pages fill caches and tables, so memory and objects are measured after
    // them.
    const size_t memory = read_pages(100);
    const int objects = HeldObject::count();
    // Allows a twentieth more: from 10,000,000 bytes up to 10,500,000, or about 555 bytes for each
    // of the 900 pages.
    EXPECT_LE(read_pages(900), memory + memory / 20); // the interpreter's tables still settle
    // Objects get no such allowance. Both counts include what the last page left in kept.
    EXPECT_EQ(HeldObject::count(), objects);
    // Releases that last page, which would otherwise live on in the main module.
    run("__main__.kept = None");
}

// The context holds its root, the root the listener, and the listener's page the context.
TEST_F(ScriptedLife, EndsForAPageThatListensToTheRootOfAnEndedContext)
{
    Load("<div/>", "<script>def listen(root): root.AddEventListener('click', lambda: context)\n"
                   "context = document.context\nimport __main__\n__main__.listen = listen</script>");
    // After this the script reaches the page through the function listen alone, whose globals are
    // the page's namespace.
    EXPECT_EQ(run("root = context.root_element\n__main__.listen(root)\ndel page, context"), "");
    // The member is emptied before the release, so nothing can use the context through it
    // afterwards.
    ReleaseContext(std::exchange(context, nullptr));
    // Listens once more after the context has ended, then drops the last names. The collector has
    // to find the circles that remain.
    EXPECT_EQ(run("__main__.listen(root)\ndel root, __main__.listen\nimport gc\ngc.collect()"), "");
    // The count must be zero outright, not merely equal to an earlier one.
    EXPECT_EQ(HeldObject::count(), 0);
}

} // namespace
