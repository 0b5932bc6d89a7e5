/*
 * Loads pages from files and from strings and checks what became of them: styles, inner markup,
 * number of elements and messages. Whole pages are compared as text with stored dumps, smaller
 * ones by single values. Style changes show up after a context update, so the tests update before
 * they look. Messages a test expects are taken out of the host's log as they are checked.
 */
#include "PageDump.h"
#include "ShownPage.h"

#include "document/elements/XMLParser.h"
#include "document/style/StyleNames.h"
#include "document/values/StreamMemory.h"

#include <gmock/gmock.h>

#include <fstream>
#include <iterator>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

// A file that can't be opened reads as an empty string, so the comparison fails and shows the
// whole dump.
std::string ReadFile(const std::string& name)
{
    std::ifstream file(std::string(BOOK_TEST_DATA) + "/" + name);
    return std::string(std::istreambuf_iterator<char>(file), {});
}

class Page : public ShownPage {
protected:
    ElementDocument* Load(const std::string& name)
    {
        ElementDocument* document = context->LoadDocument((std::string(BOOK_TEST_DATA) + "/" + name).c_str());
        if (document) {
            // Gives up the caller's reference at once. The context keeps the document alive, so
            // the pointer returned is good only while the document stays loaded there.
            document->RemoveReference();
            context->Update();
        }
        return document;
    }

    /// Keeps the dump beside the program, so that a difference can be looked at.
    static std::string Dump(Element* element, const std::string& name)
    {
        const std::string dump = DumpPage(element);
        // The temporary stream is closed at the end of the statement. If writing fails, the
        // returned text is still right.
        std::ofstream(std::string(BOOK_TEST_OUTPUT) + "/" + name) << dump;
        return dump;
    }
};

TEST_F(Page, KnowsTheStyleOfEveryElement)
{
    ElementDocument* document = Load("story.rml");
    ASSERT_NE(document, nullptr);
    EXPECT_STREQ(document->GetTitle().CString(), "The lamp lighter");
    EXPECT_EQ(userDefinedEntities["dusk"], "getting dark");
    EXPECT_EQ(Dump(document, "story.txt"), ReadFile("story.txt"));

    // Only the lamp and what shines in it look different under a finger.
    Find("lamp")->SetPseudoClass("hover", true);
    context->Update();
    EXPECT_EQ(Dump(document, "story-hover.txt"), ReadFile("story-hover.txt"));
    Find("lamp")->SetPseudoClass("hover", false);
    context->Update();
    // Taking the finger away must restore the first state exactly. DumpPage is used directly, so
    // the file written for story.txt isn't replaced.
    EXPECT_EQ(DumpPage(document), ReadFile("story.txt"));
}

TEST_F(Page, StylesAnewWhatDependsOnPlaces)
{
    Show("p:last-child span { color: #010000; }", "<div id=\"list\"><p><span/></p><p id=\"second\"><span/></p></div>");
    // Collects the red of each span in page order: 1 where the last-child rule applies, 255 where
    // it doesn't.
    const auto reds = [this] {
        context->Update();
        std::vector<int> reds;
        ElementList spans;
        Find("list")->GetElementsByTagName(spans, "span");
        for (const Element* span : spans)
            reds.push_back(span->GetProperty<Colourb>(COLOR).red);
        return reds;
    };
    EXPECT_THAT(reds(), ElementsAre(255, 1));
    Find("list")->AppendRML("<p id=\"third\"><span/></p>");
    EXPECT_THAT(reds(), ElementsAre(255, 255, 1));
    Find("third")->SetProperty("display", "none");
    // A hidden paragraph no longer counts as one that follows, so the second becomes last as well,
    // while the third still matches the rule itself.
    EXPECT_THAT(reds(), ElementsAre(255, 1, 1));
    Find("list")->RemoveChild(Find("third"));
    EXPECT_THAT(reds(), ElementsAre(255, 1));
}

TEST_F(Page, ReadsWhatIsLeftOfABrokenPage)
{
    // An unfinished tag or text is dropped, and what was complete before it stays. A closing tag
    // ends the innermost open element whatever its name: in the fifth case </p> closes the b, so
    // "two" lands in the p. A null message means that the log must not mention XML.
    struct {
        const char* page;
        const char* content;
        const char* message;
    } const cases[] = {
        {"<rml><body><p>one</p><p>tw", "<p>one</p><p />", "XML parse error on line 1"},
        {"<rml><body><p>one</p><p class=\"a", "<p>one</p>", "XML parse error on line 1"},
        {"<rml><body>\n<p>one</p><!-- never closed", "\n<p>one</p>", "XML parse error on line 2"},
        {"<rml><body><p>one</p><><p>two</p></body></rml>", "<p>one</p>", "XML parse error on line 1"},
        {"<rml><body><p><b>one</p>two</b></body></rml>", "<p><b>one</b>two</p>", "Closing tag 'p' mismatched"},
        {"</rml></p><rml><body>one</body></rml>", "one", "Closing tag 'rml' mismatched"},
        {"<rml><body><!-- dashes ---><p>one</p></body></rml>", "<p>one</p>", nullptr},
        {"<rml><body><![CDATA[[one]]]>, two</body></rml>", "[one], two", nullptr},
        {"<rml><body><p say='\"one\"'/></body></rml>", "<p say='\"one\"' />", nullptr},
    };
    for (const auto& [page, content, message] : cases) {
        SCOPED_TRACE(page);
        ElementDocument* document = context->LoadDocumentFromMemory(page);
        ASSERT_NE(document, nullptr);
        EXPECT_STREQ(document->GetInnerRML().CString(), content);
        // Empties the log too, so a message can't satisfy the next case.
        const std::string log = std::exchange(host.log, "");
        if (message)
            EXPECT_THAT(log, HasSubstr(message));
        else
            EXPECT_THAT(log, ::testing::Not(HasSubstr("XML")));
        // Close leaves the caller's own reference standing, so it has to be given up separately
        // before the update.
        document->Close();
        document->RemoveReference();
        context->Update();
    }
}

TEST_F(Page, StaysFlatBelowAHundredLevels)
{
    std::string page = "<rml><body>";
    // None of these tags is closed, so each would lie inside the one before it.
    for (int i = 0; i < 10000; ++i)
        page += "<div>";
    ElementDocument* document = context->LoadDocumentFromMemory((page + "deep").c_str());
    document->Show();
    context->Update();
    context->Render();
    ElementList elements;
    document->GetElementsByTagName(elements, "div");
    // The limit on nesting must not lose elements: every div is still found, and updating and
    // rendering have got through them.
    EXPECT_EQ(elements.size(), 10000);
    document->RemoveReference();
    EXPECT_THAT(std::exchange(host.log, ""), HasSubstr("nested too deeply"));
}

TEST_F(Page, UsesATemplateOnceWithinItself)
{
    ElementDocument* document = Load("looping.rml");
    ElementList paragraphs;
    document->GetElementsByTagName(paragraphs, "p");
    // The count shows that the template doesn't go on repeating. The further use ends in the
    // message below, as if no such template existed.
    ASSERT_EQ(paragraphs.size(), 2);
    EXPECT_STREQ(paragraphs[0]->GetInnerRML().CString(), "inner");
    EXPECT_STREQ(paragraphs[1]->GetInnerRML().CString(), "outer");
    EXPECT_THAT(std::exchange(host.log, ""), HasSubstr("Failed to find template 'loop'."));
}

TEST_F(Page, ReadsTheHeadOfATemplateWithContentInIt)
{
    // The body, the paragraph and the template tag stand inside the head, where they must not keep
    // the style after them from being read.
    const String text = "<head><title>Frame</title><body>a<p/></body><template src=\"a\"/><style>p {}</style></head>";
    auto* stream = new StreamMemory(text.CString(), text.Length());
    // There is no element to build into. Only the header the parser collects is looked at.
    XMLParser parser(nullptr);
    parser.Parse(stream);
    stream->RemoveReference();
    EXPECT_STREQ(parser.GetDocumentHeader()->title.CString(), "Frame");
    EXPECT_THAT(parser.GetDocumentHeader()->inline_styles, ElementsAre("p {}"));
}

} // namespace
} // namespace Folio::Core
