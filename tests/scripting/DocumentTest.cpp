/*
 * Loads small pages and drives their elements from Python, then compares what comes back as
 * printed text. A test builds a page with Load or Open and acts on it with run, which returns an
 * empty string on success and the error's text otherwise. It reads results with value, which
 * prints an expression or the error it raised. Remarks of scripts arrive through TakeNotes and
 * messages of the engine through TakeLog. The variable page names the document loaded last, and
 * several tests also rely on a frame passing before a closed page is gone.
 */
#include "document/elements/ElementInstancer.h"
#include "document/elements/Factory.h"
#include "document/values/SharedReference.h"
#include "scripting/ScriptedPage.h"
#include "scripting/document/ElementDocumentWrapper.h"
#include "scripting/document/ElementInterface.h"

using namespace Folio::Core;

namespace {

class ScriptedDocuments : public ScriptedPage {
protected:
    // Shows a page from the test data folder and returns its document. The path travels as a
    // script variable, so it needs no quoting inside the Python text. Documents are numbered from
    // zero in the order they were added, so the new one is at the count less one. The script
    // variable page is left pointing to the same document.
    ElementDocument* Open(const char* name)
    {
        names["path"] = BOOK_TEST_DATA "/" + std::string(name);
        EXPECT_EQ(run("page = context.LoadDocument(path)\npage.Show()"), "");
        return context->GetDocument(context->GetNumDocuments() - 1);
    }
};

TEST_F(ScriptedDocuments, HostNodesOfTheScene)
{
    Load("<pelio id=\"sky\"/>");
    EXPECT_EQ(run("import pelio2d\nsky = page.first_child\nlayer = pelio2d.Layer.create()\nsky.SetNode(layer)"), "");
    // The type names are compared because the node must come back as the Layer that was put in,
    // not as some more general node.
    EXPECT_EQ(value("type(sky).__name__, type(sky.GetNode()).__name__"), "('Pelio', 'Layer')");
    // None is the way to take the node off again, after which GetNode answers None too.
    EXPECT_EQ(run("sky.SetNode(None)"), "");
    EXPECT_EQ(value("sky.GetNode()"), "None");
}

// Scripts would get None for such an element.
TEST_F(ScriptedDocuments, TellWhichTagHasNoScriptClass)
{
    class Lamp : public Element {
    public:
        using Element::Element;
    };
    Factory::RegisterElementInstancer("lamp", Adopt(new ElementInstancerGeneric<Lamp>).Get());
    // The tag has to be registered before this call, as the message about it is expected in the
    // log afterwards.
    Python::ElementInterface::InitialiseFolioInterface();
    // find returns the position of the match, so zero demands that the log begins with this
    // message.
    EXPECT_EQ(TakeLog().find("lamp has no script class"), 0u);
}

// Files first, each in a module of its own, then the inline scripts in the page's namespace.
TEST_F(ScriptedDocuments, RunTheirScripts)
{
    // The 'main' at the end of the expected notes is this value, so it must be set before the page
    // opens and its scripts run.
    EXPECT_EQ(run("__main__.owner = 'main'"), "");
    Open("scripts.rml");
    EXPECT_EQ(TakeNotes(), "['shelf', 'inline from page', ('inline', 'shelf', 'main')]");
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(ScriptedDocuments, NameTheFileAndLineOfAnError)
{
    Open("errors.rml");
    const std::string log = TakeLog();
    for (const char* expected :
         {"/wrong.py\", line 4, in <module>\n", "IndexError: list index out of range\n", "/broken.py\", line 2\n",
          "SyntaxError", "Can't compile script:\n", "File \"code://", "errors.rml\", line"})
        EXPECT_NE(log.find(expected), std::string::npos) << expected << " in\n" << log;
    // The note comes from a script that still ran although others on the page failed.
    EXPECT_EQ(TakeNotes(), "['still here']");
    // An error left pending would surface later in some unrelated call to Python.
    EXPECT_EQ(PyErr_Occurred(), nullptr);
}

TEST_F(ScriptedDocuments, KeepTheTextOfCodeWithoutAFile)
{
    Load("<div/>", "<script>names = 1</script>");
    auto* document = dynamic_cast<Python::ElementDocumentWrapper*>(context->GetDocument(0));
    ASSERT_NE(document, nullptr);
    const int next = atoi(document->NewSource().CString() + strlen("code://"));
    const String name(32, "code://%d", next - 1);
    EXPECT_EQ(Python::ElementDocumentWrapper::GetSource(name), "names = 1");
    // The variable page holds the document as well, so closing alone would not end it. The text of
    // the code is expected to go with the document once the next frame has passed.
    run("page.Close()\ndel page");
    NextFrame();
    EXPECT_EQ(Python::ElementDocumentWrapper::GetSource(name), "");
}

TEST_F(ScriptedDocuments, MakeElementsOfScriptClasses)
{
    // Lamp works, while the others fail in different ways: Broken raises an ordinary error, Last
    // raises SystemExit, which does not derive from Exception and must not end the program, and
    // Odd makes objects that are no elements.
    EXPECT_EQ(run(R"(
class Lamp(Element):
    def __init__(self, tag):
        Element.__init__(self, tag)
        note('new ' + tag)
    def light(self):
        self.SetClass('lit', True)
class Broken(Element):
    def __init__(self, tag):
        raise ValueError(tag)
class Last(Element):
    def __init__(self, tag):
        raise SystemExit('the end')
class Odd(object):
    def __init__(self, tag): pass
RegisterTag('lamp', Lamp)
RegisterTag('broken', Broken)
RegisterTag('last', Last)
RegisterTag('odd', Odd)
)"),
              "");
    // Elements are made while the markup is parsed, so the capture has to begin before Load.
    testing::internal::CaptureStderr();
    Load("<lamp id=\"a\" onclick=\"self.light()\"/><broken/><odd/><last/><lamp id=\"b\"/>");
    const std::string printed = testing::internal::GetCapturedStderr();
    EXPECT_NE(printed.find("ValueError: broken"), std::string::npos) << printed;
    const std::string log = TakeLog();
    for (const char* expected :
         {"for tag broken, instancer returned NULL.\n", "for tag odd, ", "SystemExit: the end\n"})
        EXPECT_NE(log.find(expected), std::string::npos) << expected << " in\n" << log;
    // The click runs the onclick code, whose self must be the Lamp object itself, or light would
    // not be found.
    EXPECT_EQ(run("a = page.GetElementById('a')\na.Click()"), "");
    // Of the five tags in the markup just the two lamps became children. A clone is made by the
    // script class too.
    EXPECT_EQ(value("type(a).__name__, a.IsClassSet('lit'), len(page.child_nodes), type(a.Clone()).__name__"),
              "('Lamp', True, 2, 'Lamp')");
}

TEST_F(ScriptedDocuments, AnswerQuestions)
{
    Load("<div id=\"a\" class=\"x y\" size=\"3\"/><div id=\"b\">text</div>");
    ASSERT_EQ(run("a, b = page.child_nodes\nmissing = page.GetElementsByTagName('p')"), "");
    // Each row is evaluated by itself, and an expected error is written as its type and message.
    // Boost.Python continues an ArgumentError with the signatures on further lines, so those rows
    // hold its first line.
    const struct {
        const char* expression;
        const char* expected;
    } cases[] = {
        {"a is page.GetElementById('a') and a.next_sibling is b and b.parent_node is page", "True"},
        {"a.GetAttribute('size'), a.GetAttribute('none'), a.HasAttribute('size')", "('3', '', True)"},
        {"sorted((attribute.name, attribute.value) for attribute in a.attributes)",
         "[('class', 'x y'), ('id', 'a'), ('size', '3')]"},
        {"a.attributes[3]", "IndexError: Index out of range"},
        {"page.child_nodes[-1] is b, len(page.child_nodes)", "(True, 2)"},
        {"page.child_nodes[-3]", "IndexError: Index out of range"},
        {"a.class_name, a.address, a.tag_name", "('x y', 'div#a.x.y < body#page:focus < #root#book', 'div')"},
        {"a.style.width, a.style.font_size == a.style.__getattr__('font-size')", "('100.0000px', True)"},
        {"a.style.foo_bar", "KeyError: 'Invalid style property foo_bar'"},
        {"setattr(a.style, 'width', 5)", "ArgumentError: Python argument types in"},
        {"b.first_child.text, b.first_child.__class__.__name__", "('text', 'Text')"},
        {"[element.id for element in page.GetElementsByClassName('y')], len(missing)", "(['a'], 0)"},
        {"b.absolute_top, b.client_width, b.offset_parent is page", "(100.0, 100.0, True)"},
        {"page.owner_document is page, page.context is context, page.CreateElement('p').parent_node",
         "(True, True, None)"},
        {"a.RemoveChild(b), a.AppendChild(a)", "(False, None)"},
        {"Element(None)", "ArgumentError: Python argument types in"},
        {"Element('p').tag_name, focus.MODAL, int(focus.FOCUS)", "('p', _foliocore.focus.MODAL, 2)"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(value(expression), expected) << expression;
    // Appending a to itself is the one question that also leaves a message; the rest must be
    // silent.
    EXPECT_EQ(TakeLog(), "Element div#a.x.y < body#page:focus < #root#book can't be put into itself.\n");

    // Assigning past the end makes the list grow: index 3 in an empty list gives four entries, the
    // first three of them None.
    EXPECT_EQ(run("found = ElementList()\nfound[3] = a"), "");
    EXPECT_EQ(value("len(found), found[0], found[-1] is a, a in found, b in found"), "(4, None, True, True, False)");
    // The length is added to a negative index before the check, so -5 in a list of four is
    // reported as -1.
    EXPECT_EQ(value("found[-5]"), "IndexError: Invalid index -1");
}

TEST_F(ScriptedDocuments, AreFoundThroughTheirContext)
{
    Load("<div/>");
    const struct {
        const char* expression;
        const char* expected;
    } cases[] = {
        {"context is contexts['book'] and context is contexts[-1], len(contexts)", "(True, 1)"},
        {"contexts['no'], contexts[1.5]", "KeyError: 'Invalid key.'"},
        {"contexts[1]", "IndexError: Index out of range."},
        {"context.documents['page'] is page, context.documents['no'], len(context.documents)", "(True, None, 1)"},
        {"context.name, context.dimensions.x, context.root_element.id", "('book', 800, 'book')"},
        {"context.UnloadDocument(None)", "ArgumentError: Python argument types in"},
        {"context.AddEventListener('a', len, False)", "ArgumentError: Python argument types in"},
        {"CreateContext('book', Vector2i(1, 1))", "None"},
    };
    for (const auto& [expression, expected] : cases)
        EXPECT_EQ(value(expression), expected) << expression;
    // CreateContext with a name already in use returns None and tells why in the log.
    EXPECT_EQ(TakeLog(), "Failed to create context 'book', context already exists.\n");

    // Setting dimensions.x raises nothing but changes a copy, which is why the next check still
    // reads 10.
    EXPECT_EQ(run("own = CreateContext('own', Vector2i(10, 20))\ndocuments = own.documents\nown.dimensions.x = 5"), "");
    EXPECT_EQ(value("len(contexts), own.dimensions.x"), "(2, 10)");
    // From here the list in documents is what keeps the new context alive, and the document can
    // still be reached through it.
    EXPECT_EQ(run("made = own.CreateDocument('body')\nown = None"), "");
    EXPECT_EQ(value("len(documents), documents[0] is made"), "(1, True)");
    // With the list gone the context ends, so the number of contexts falls from 2 to 1. The
    // document outlives it because made holds it, but has no context any more.
    EXPECT_EQ(run("del documents"), "");
    EXPECT_EQ(value("len(contexts), made.context"), "(1, None)");
}

} // namespace
