/*
 * Runs pages whose scripts remove, refocus or update things while the node is still using them,
 * and checks that nothing is left over and no error is logged. The parameterised test turns a list
 * of Python one-liners into event listeners and fires them in turn, typing a letter and drawing a
 * frame after each. The later tests deal with objects that outlive their page: names kept in the
 * interpreter's main module, pages placed inside other pages, and pages that show each other in a
 * circle.
 */
#include "PageFixture.h"
#include "document/media/ElementPelio.h"
#include "platform/engine/input/Keyboard.h"
#include "scripting/GILGuard.h"

#include <filesystem>
#include <gmock/gmock.h>

namespace {

/// A small page whose script takes away what the node is working with.
struct SmallPage {
    const char* name;
    const char* script;
    /// After each, a letter is typed and a frame is drawn.
    std::vector<std::string> steps;
};

// The test framework finds this by argument lookup and prints the name when a case fails, instead
// of the raw bytes of the struct.
void PrintTo(const SmallPage& page, std::ostream* stream)
{
    *stream << page.name;
}

class PageHandlers : public PageFixture, public testing::WithParamInterface<SmallPage> {
protected:
    // The names of these tests, and so those of their pages, have a slash.
    PageHandlers() { std::filesystem::create_directory(BOOK_TEST_OUTPUT "/LeaveASoundNode"); }
};

// Passes when the steps leave no context behind and log no error. A crash on the way would end the
// whole test program, so reaching the end is part of the check.
TEST_P(PageHandlers, LeaveASoundNode)
{
    const SmallPage& small = GetParam();
    std::string script = "def find(id): return document.GetElementById(id)\n" + std::string(small.script) + "\n";
    // Step 0 becomes a function step0 that listens for an event also called step0, and so on. A
    // step must fit on one line, with its statements parted by semicolons, because only its start
    // is indented.
    for (size_t i = 0; i < small.steps.size(); ++i) {
        const std::string name = "step" + std::to_string(i);
        script += "def " + name + "():\n    " + small.steps[i] + "\n" + "document.AddEventListener('" + name + "', " +
                  name + ")\n";
    }
    RML* page = open("<script>\n" + script + "</script>", "<input id='it'/>");
    host.frames(1);
    for (size_t i = 0; i < small.steps.size(); ++i) {
        page->sendEvent("step" + std::to_string(i));
        // Typing right after the step reaches whatever the node still takes for the focused field,
        // even if the step has just removed it.
        pelio2d::Keyboard::type("a");
        host.frames(1);
    }
    scene->removeAllChildren();
    host.frames(1);
    EXPECT_EQ(Folio::Core::GetNumContexts(), 0);
    // The missing first letter lets this match both Error and error.
    EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("rror")));
}

// clang-format off
const SmallPage pages[] = {
    {"FocusedFieldInASecondDocument", "",
     {"other = document.context.LoadDocumentFromMemory('<rml><body><input id=\"it\"/></body></rml>'); "
      "other.Show(); other.GetElementById('it').Focus(); document.Focus(); other.PullToFront()"}},
    {"FocusedFieldInADocumentThatWasTakenOut", "",
     {"context = document.context; "
      "other = context.LoadDocumentFromMemory('<rml><body><input id=\"it\"/></body></rml>'); "
      "other.Show(); other.GetElementById('it').Focus(); context.root_element.RemoveChild(other)",
      "node.removeFromParent()"}},
    {"FieldThatLosesTheFocusWhileTheKeyboardOpens", "",
     {"it = find('it'); it.AddEventListener('resize', it.Blur); it.style.width = '60px'; it.Focus()"}},
    {"HiddenEditBoxThatIsRemoved", "", {"find('it').Focus()", "node.removeAllChildren()", "find('it').Focus()"}},
    {"UpdateWhileThePageLoads", "document.AddEventListener('load', lambda: node.update(0))", {}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(Pages, PageHandlers, testing::ValuesIn(pages),
                         [](const auto& info) { return info.param.name; });

using PagesLeft = PageFixture;

// Python may hold a context, one it created itself or a whole node when the engine stops. Stopping
// must not throw, and dropping the object afterwards must work too.
TEST_F(PagesLeft, LetTheEngineStopWhileAScriptKeepsContextsAndNodes)
{
    const std::string inner = write("", "<div/>");
    const std::string kept[] = {
        "document.context",
        "_foliocore.CreateContext('own', _foliocore.Vector2i(100, 100))",
        "kavo.RML.create('" + inner + "', node.getContentSize())",
    };
    for (const std::string& what : kept) {
        // The main module belongs to the interpreter and not to the page, so what is kept there
        // survives the removal of the page.
        open("<script>\nimport __main__, _foliocore, kavo\ndef keep(): __main__.kept = " + what +
                 "\ndocument.AddEventListener('show', keep)\n</script>",
             "<div/>");
        host.frames(1);
        scene->removeAllChildren();
        host.frames(1);
        EXPECT_NO_THROW(FolioGlue::end()) << what;
        {
            const GILGuard guard;
            // This drops the last name for the kept object while the engine is stopped, so its
            // destructor runs without an engine.
            EXPECT_EQ(PyRun_SimpleString("import __main__\ndel __main__.kept"), 0) << what;
        }
        // The next round needs a running engine with a font, as does whatever follows this test.
        FolioGlue::instance();
        Folio::Core::FontDatabase::LoadFontFace(support::fonts::sans, "Sans", Folio::Core::Font::STYLE_NORMAL,
                                                Folio::Core::Font::WEIGHT_NORMAL);
    }
    EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("rror")));
}

TEST_F(PagesLeft, MayBeRemovedByTheirOwnDocumentsEnd)
{
    // The inner page closes itself in its first update, and its unload handler then takes it out
    // of the element that shows it. So the node loses its place in the middle of its own update.
    const std::string inner = write("<script>\nimport __main__\n"
                                    "document.AddEventListener('unload', lambda: __main__.place.SetNode(None))\n"
                                    "document.AddEventListener('update', document.Close)\n</script>",
                                    "<div/>");
    open("<script>\nimport __main__, kavo\n"
         "def show():\n"
         "    __main__.place = document.GetElementById('place')\n"
         "    __main__.place.SetNode(kavo.RML.create('" +
             inner +
             "', node.getContentSize()))\n"
             "document.AddEventListener('show', show)\n</script>",
         "<pelio id='place'/>");
    host.frames(3);
    scene->removeAllChildren();
    host.frames(1);
    EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("rror")));
    const GILGuard guard;
    // The name would otherwise keep the element of a removed page for the tests that follow.
    PyRun_SimpleString("import __main__\ndel __main__.place");
}

TEST_F(PagesLeft, MayShowEachOther)
{
    // Each shows the next one, and the last one the first.
    RML* const page = show("", "<pelio id='guest'/>");
    // These references hold the two inner pages, which have no parent in the scene when they are
    // made.
    std::vector<Ref> circle;
    for (int i = 0; i < 2; ++i)
        circle.emplace_back(RML::create(write("", "<pelio id='guest'/>"), {200, 100}));
    const auto lend = [](RML* to, pelio2d::Node* node) {
        dynamic_cast<Folio::Core::ElementPelio&>(*find(to, "guest")).SetNode(node);
    };
    lend(page, circle[0]);
    lend(circle[0], circle[1]);
    // This closes the circle: page shows the first, the first shows the second, and the second
    // shows the first again. Drawing must come to an end all the same.
    lend(circle[1], circle[0]);
    host.frames(2);
    {
        // The change is made as if the first inner page were at work, so it replaces its guest
        // while being the current node.
        const CurrentNode current(circle[0]);
        lend(circle[0], pelio2d::Node::create());
    }
    // Emptying the last place takes away the remaining link between the two, so neither holds the
    // other when the references go.
    lend(circle[1], nullptr);
}

} // namespace
