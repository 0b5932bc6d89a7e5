/*
 * Checks the style sheet parser from text to rules. The helper Read parses a sheet into a tree of
 * selector nodes, lets the tree write itself out again and tidies the result to one rule per line.
 * A test then compares the rules, the weights in brackets and the messages kept in the log. The
 * specification has to be ready before the factory, and both before the parser.
 */
#include "document/style/StyleNames.h"
#include "document/style/StyleSheetFactory.h"
#include "document/style/StyleSheetNode.h"
#include "document/style/StyleSheetParser.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/values/StreamMemory.h"

#include "Host.h"

#include <gmock/gmock.h>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

class StyleSheetText : public ::testing::Test {
protected:
    ~StyleSheetText() noexcept override {}

    void SetUp() override
    {
        StyleSheetSpecification::Initialise();
        StyleSheetFactory::Initialise();
    }
    void TearDown() override
    {
        // Shut down in the reverse order of SetUp.
        StyleSheetFactory::Shutdown();
        StyleSheetSpecification::Shutdown();
    }

    /// The rules that were understood, a line each, with weights in brackets.
    std::string Read(const std::string& text)
    {
        // The stream reads the bytes of the text in place, so the text has to live until parsing
        // is done.
        const auto stream = Adopt(new StreamMemory(text.data(), text.size()));
        StyleSheetNode root("", StyleSheetNode::ROOT, nullptr);
        StyleSheetParser parser;
        rule_count = parser.Parse(&root, stream.Get());

        const auto written = Adopt(new StreamMemory);
        root.Write(written.Get());
        const String rules(written->RawStream(), written->RawStream() + written->Length());
        // An empty line parts two rules, so it is turned into '|' first. Replaced later, it would
        // be lost among the single line ends, which become blanks. A sheet given to Read therefore
        // can't contain a '|' of its own.
        return rules.Replace("/* specificity: ", "[")
            .Replace(" */", "]")
            .Replace("\n\n", "|")
            .Replace("\n", " ")
            .Replace("\t", "")
            .Replace("|", "\n")
            .CString();
    }

    LogKeeper log;
    int rule_count = 0;
};

TEST_F(StyleSheetText, BecomesATreeOfSelectorsWithWeights)
{
    // A tag weighs 10000, a class or pseudo-class 100000 and an id 1000000, so "div.menu
    // p:first-child:hover" has 2 * 10000 + 3 * 100000 = 320000. A property adds the index of its
    // rule, counted from 0. The order of classes doesn't matter: ".b.a" and ".a.b" share a node,
    // where the width of rule 2 replaces that of rule 0.
    EXPECT_EQ(Read("p, .b.a { width: 1; }\n"
                   "div.menu  \n   p:hover:first-child { width: 2; }\n"
                   ".a.b { width: 3; height: 1; }\n"
                   "#x { width: 4; }  @media { width: 5; }"),
              ".a.b [200000] { height: 1.0000; [200002] width: 3.0000; [200002] }\n"
              "#x [1000000] { width: 4.0000; [1000003] }\n"
              "@media [10000] { width: 5.0000; [10004] }\n"
              "div.menu p:first-child:hover [320000] { width: 2.0000; [320001] }\n"
              "p [10000] { width: 1.0000; [10000] }\n");
    EXPECT_EQ(rule_count, 5);
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(StyleSheetText, SurvivesItsFaultsWithAWarningEach)
{
    // A comment ends at the first end mark, whatever was opened inside it. Within quotes, ';' and
    // '}' are plain text. A fault costs the one declaration, and the rest of its rule is kept, but
    // the block without a selector and the unfinished "d" leave no rule behind.
    EXPECT_EQ(Read("/* a { } /* */ a { width; height: 1; width: 2 }\n"
                   "b { width: none; font-family: \";}/\"\"; height: /*;*/3; }\n"
                   "{ width: 5; } d { width: 6"),
              "a [10000] { height: 1.0000; [10000] }\n"
              "b [10000] { font-family: ;}\"; [10001] height: 3.0000; [10001] }\n");
    // The stream has no URL, so nothing stands before the colon. Lines count from 0.
    EXPECT_THAT(log.Take(),
                ElementsAre("Found name with no value parsing property declaration 'width' at :0",
                            "End of rule encountered while parsing property declaration 'width: 2;' in : 0.",
                            "Syntax error parsing property declaration 'width: none;' in : 1.",
                            "Invalid property declaration at :2"));
}

TEST_F(StyleSheetText, WarnsOfWhatStandsBehindANumber)
{
    // The second sheet is spelled properly and logs nothing, so both warnings belong to the first.
    // The missing ';' makes "top" part of the value of "left", and it is lost.
    EXPECT_EQ(Read("a { width: 4oopx; height: 50 %; font-size: 20px;\nleft: 10px\ntop: 5px; margin: 0 .5EM; }"),
              Read("a { width: 4px; height: 50%; font-size: 20; left: 10px; margin: 0 0.5em; }"));
    EXPECT_THAT(log.Take(),
                ElementsAre("Only the number was read of the property declaration 'width: 4oopx;' in : 0. Is a ';' "
                            "missing?",
                            "Only the number was read of the property declaration 'left: 10pxtop: 5px;' in : 2. Is a "
                            "';' missing?"));
}

// Blocks of 4092 bytes are read at a time, so every mark is cut in two somewhere.
TEST_F(StyleSheetText, IsReadAlikeWhereverABlockEnds)
{
    for (int padding = 4070; padding < 4100; ++padding)
        EXPECT_EQ(Read(std::string(padding, ' ') + "a/**/b { font-family: \"x/y\"; /* ** / */ }"),
                  "ab [10000] { font-family: x/y; [10000] }\n");
}

TEST_F(StyleSheetText, DefinesEntitiesOnceForTheWholeProcess)
{
    // Entities aren't rules, so the written tree is empty. The second value for "lamp" doesn't
    // replace the first.
    EXPECT_EQ(Read("@entity { name: lamp; value: light; } @entity { name: lamp; value: dark; } @entity { name: x; }"),
              "");
    EXPECT_EQ(userDefinedEntities["lamp"], "light");
    EXPECT_THAT(log.Take(), ElementsAre("Invalid @entity specification - missing value"));
}

TEST_F(StyleSheetText, MayNotNestSelectorsWithoutEnd)
{
    std::string selector;
    for (int depth = 0; depth < 100000; ++depth)
        selector += "a ";
    // The long selector is dropped with its whole block, but it still counts as rule 0, which
    // gives the width of "b" the weight 10001.
    EXPECT_EQ(Read(selector + "{ width: 1; } b { width: 2; }"), "b [10000] { width: 2.0000; [10001] }\n");
    EXPECT_THAT(log.Take(), ElementsAre("Selector too long at :0"));
}

TEST_F(StyleSheetText, OfAStyleAttributeNeedsASemicolonAtItsEnd)
{
    PropertyDictionary properties;
    // The text has no braces around it. The height lacks its ';' and is dropped, while the width
    // before it stays.
    StyleSheetParser().ParseProperties(properties, "width: 1px; height: 2px");
    EXPECT_NE(properties.GetProperty(WIDTH), nullptr);
    EXPECT_EQ(properties.GetProperty(HEIGHT), nullptr);
    EXPECT_THAT(log.Take(), ElementsAre("Invalid property declaration at :0"));
}

} // namespace
} // namespace Folio::Core
