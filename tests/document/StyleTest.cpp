/*
 * Checks how style rules reach the elements of a page that is really shown. The fixture makes
 * elements that write down when their properties change, so a test sees which values apply and
 * also whom a change disturbed. Tests show a page with a sheet, change classes, pseudo-classes,
 * properties or children, and let the context update before they look again. The last tests cover
 * decorators defined by rules and sheets read from files, whose cache outlives a single call.
 */
#include "PlainText.h"
#include "ShownPage.h"

#include "document/elements/ElementInstancer.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/Factory.h"
#include "document/render/Decorator.h"
#include "document/render/DecoratorInstancer.h"
#include "document/style/ElementDefinition.h"
#include "document/style/ElementStyle.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheet.h"
#include "document/style/StyleSheetFactory.h"

#include <gmock/gmock.h>

#include <array>
#include <filesystem>
#include <fstream>
#include <random>

namespace Folio::Core {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;

/// Writes down its id whenever it hears that properties changed.
class Witness : public Element {
public:
    using Element::Element;
    // Shared by all witnesses, so it has to be cleared before each change that is watched. As a
    // set it names an element once, however often it was told, and in alphabetical order.
    static inline std::set<std::string> told;

protected:
    void OnPropertyChange(const PropertyNameList& changed_properties) override
    {
        // The base class hears of the change first, so the element reacts to it as it would
        // without a witness.
        Element::OnPropertyChange(changed_properties);
        told.insert(GetId().CString());
    }
};

class Style : public ShownPage {
protected:
    void SetUp() override
    {
        ShownPage::SetUp();
        // The reference from creation is given up here, which leaves the instancer to the factory.
        Factory::RegisterElementInstancer("#text", new ElementInstancerGeneric<PlainText>)->RemoveReference();
        // Elements whose tag has no instancer of its own become witnesses.
        Factory::RegisterElementInstancer("*", new ElementInstancerGeneric<Witness>)->RemoveReference();
    }

    /// The ids of the elements that a property has this value on, in order of the page.
    std::string FindIds(const char* name, int value)
    {
        // The ids are joined without a separator, so the pages use single letters where this is
        // called.
        std::string ids;
        Collect(ids, context->GetDocument(0), name, value);
        return ids;
    }

    std::set<std::string> Told(const std::function<void()>& change)
    {
        Witness::told.clear();
        change();
        // The update belongs to the watched span: what a change sets off may be passed on to the
        // elements only there.
        context->Update();
        return Witness::told;
    }

private:
    static void Collect(std::string& ids, Element* element, const char* name, int value)
    {
        // An element without an id is left out, but its children are still visited. A parent comes
        // before its children.
        if (!element->GetId().Empty() && element->GetProperty<int>(name) == value)
            ids += element->GetId().CString();
        for (int index = 0; index < element->GetNumChildren(); ++index)
            Collect(ids, element->GetChild(index), name, value);
    }
};

TEST_F(Style, SelectorsFindTheirElements)
{
    // The hidden "c" isn't counted as a sibling of the others, so ":nth-child(2)" finds "d", which
    // has "b" alone before it. It also finds "c" itself, since that has one visible sibling before
    // it too. For the same reason "b" is the last of its type. Tags are compared with their case,
    // text makes "b" not empty, and an unknown pseudo-class finds nothing.
    const struct {
        const char* selector;
        const char* found;
    } cases[] = {
        {"p", "bcf"},
        {"P", ""},
        {".x", "acd"},
        {".x.y", "a"},
        {"p.x", "c"},
        {"#d", "d"},
        {"p#d", ""},
        {"#a .x", "cd"},
        {".y\n    p", "bcf"},
        {".y\n\tp", "bcf"},
        {".x .x", "cd"},
        {"div div p", "f"},
        {"div p .x", ""},
        {"p:hover", "b"},
        {".x:hover p", ""},
        {"#a :first-child", "bf"},
        {"#a :last-child", "ef"},
        {"#a :nth-child(2)", "cd"},
        {"#a :nth-child(odd)", "bef"},
        {"#a :nth-child(-n+2)", "bcdf"},
        {"#a :nth-last-child(2)", "d"},
        {"#a :nth-of-type(1)", "bdef"},
        {"#a :nth-last-of-type(1)", "bcdef"},
        {"#a :first-of-type", "bdef"},
        {"#a :last-of-type", "bcdef"},
        {"#a :only-child", "f"},
        {"#a :only-of-type", "bdef"},
        {"#a p:empty", "cf"},
        {"#a :unknown", ""},
    };
    for (const auto& [selector, found] : cases) {
        // The third child is hidden, and counts as no sibling.
        Show(std::string(selector) + " { tab-index: auto; } #c { display: none; }",
             "<div id=\"a\" class=\"x y\"> <p id=\"b\">text</p> <p id=\"c\" class=\"x\"/>"
             "<span id=\"d\" class=\"x\"/><div id=\"e\"><p id=\"f\"/></div> </div>");
        // Of all elements "b" alone is hovered, so ".x:hover p" must not find it through its
        // ancestor "a".
        Find("b")->SetPseudoClass("hover", true);
        context->Update();
        // The keyword "auto" of tab-index reads back as 1, which marks the elements that the
        // selector found.
        EXPECT_EQ(FindIds("tab-index", 1), found) << selector;
        // FindIds looks at document 0, so the page of this case has to be gone before the next one
        // is shown.
        context->UnloadAllDocuments();
        context->Update();
    }
}

TEST_F(Style, MoreSpecificRulesWinAndOfEqualsTheLater)
{
    Show("#a { z-index: 1; } p.x { z-index: 2; } .x { z-index: 3; } .x { z-index: 4; } p { z-index: 5; }"
         ".x:hover { z-index: 6; } p:hover { z-index: 7; } #c { z-index: 8; }",
         "<p id=\"a\" class=\"x\"/><p id=\"b\" class=\"x\"/><div id=\"c\" class=\"x\" style=\"z-index: 9;\"/>"
         "<div id=\"d\" class=\"x\"/><p id=\"e\"/>");
    const auto indices = [this] {
        std::string result;
        for (const char* id : {"a", "b", "c", "d", "e"})
            result += std::to_string(Find(id)->GetProperty<int>(Z_INDEX));
        return result;
    };
    // For "b", "p.x" weighs more than either ".x" rule. The style attribute of "c" beats even the
    // rule for its id. For "d" the two ".x" rules are equal, and the later one gives 4.
    EXPECT_EQ(indices(), "12945");
    for (const char* id : {"a", "b", "c", "d", "e"})
        Find(id)->SetPseudoClass("hover", true);
    // Now ".x:hover" counts as two classes and beats "p.x" and "p:hover" for "b", and ".x" for
    // "d". The id of "a" and the attribute of "c" still weigh more.
    EXPECT_EQ(indices(), "16967");
}

TEST_F(Style, ChangesReachExactlyTheElementsTheyConcern)
{
    Show(".open .lid { height: 1px; } .red { color: red; } .wide { width: 1px; } .own { color: blue; font-size: 2em; }"
         "#a:hover { max-width: 2px; } #b:active .lid { width: 3px; } p:last-child { height: 4px; }",
         "<div id=\"a\"><p id=\"b\"><i id=\"c\" class=\"lid\"/><i id=\"d\" class=\"own\"><i id=\"e\"/></i></p></div>"
         "<p id=\"f\" class=\"lid\"/>");
    // Switches the class over, so the first round below sets it and the second takes it away
    // again. Both directions have to concern the same elements.
    const auto set_class = [this](const char* id, const char* name) {
        return Told([=] { Find(id)->SetClass(name, !Find(id)->IsClassSet(name)); });
    };
    const auto set_pseudo_class = [this](const char* id, const char* name) {
        return Told([=] { Find(id)->SetPseudoClass(name, !Find(id)->IsPseudoClassSet(name)); });
    };
    for (int on_and_off = 0; on_and_off < 2; ++on_and_off) {
        // Width isn't inherited, so the change stays with "a".
        EXPECT_THAT(set_class("a", "wide"), ElementsAre("a"));
        // The class on "a" matters to a ".lid" below it. "f" has that class too, but stands
        // outside of "a".
        EXPECT_THAT(set_class("a", "open"), ElementsAre("c"));
        // An element with a colour of its own shields what is below it.
        EXPECT_THAT(set_class("a", "red"), ElementsAre("a", "b", "c"));
        EXPECT_THAT(set_class("a", "nothing"), ElementsAre());
        EXPECT_THAT(set_pseudo_class("a", "hover"), ElementsAre("a"));
        // The rule needs the state of "b" but sets the width of "c", so "b" itself hears nothing.
        EXPECT_THAT(set_pseudo_class("b", "active"), ElementsAre("c"));
        EXPECT_THAT(set_pseudo_class("b", "hover"), ElementsAre());
    }
    // The shorthand also sets the weight, which "d" has no value of its own for, so everything
    // below "a" is reached.
    EXPECT_THAT(Told([this] { Find("a")->SetProperty("font", "bold 20"); }), ElementsAre("a", "b", "c", "d", "e"));
    // A font size that is a share of the parent's follows it.
    EXPECT_THAT(Told([this] { Find("a")->SetProperty("font-size", "14"); }), ElementsAre("a", "b", "c", "d", "e"));
    // The new paragraph is the last child now, so "f" loses the height that ":last-child" gave it.
    EXPECT_THAT(Told([this] { context->GetDocument(0)->AppendRML("<p id=\"g\"/>"); }), ElementsAre("f", "g"));
}

// Only what a change may concern is looked at again, so whatever is forgotten would keep its old style.
TEST_F(Style, AfterAnyChangesAPageLooksAsIfReadAnew)
{
    ElementDocument* page = Show(
        ".x { z-index: 1; } p.y { z-index: 2; } .x:hover .y { z-index: 3; } .y p:first-child { z-index: 4; }"
        ".x .y .x { z-index: 5; } i:last-child .y { z-index: 6; } p:empty { z-index: 7; } .none { display: none; }",
        "<div/><div/>");
    // Seeded by default, so each run takes the same steps and a failing step can be repeated.
    std::minstd_rand random;
    // The list must not be empty, because its size is the divisor.
    const auto any = [&](const auto& choices) { return choices[random() % choices.size()]; };
    const std::array class_names{"x", "y", "none"};
    // Lets a frame pass and then reads the z-index of each element in the order given, so two
    // results for the same list can be compared.
    const auto look = [&](const ElementList& elements) {
        NextFrame();
        std::vector<int> indices;
        for (Element* element : elements)
            indices.push_back(element->GetProperty<int>(Z_INDEX));
        return indices;
    };

    for (int step = 0; step < 400; ++step) {
        // The lists are collected anew in each step, because elements are added and moved about.
        ElementList divs, elements;
        ElementUtilities::GetElementsByTagName(divs, page, "div");
        // True for step 0 as well, which puts in the first "p" and "i" elements before one is
        // picked below.
        if (step % 20 == 0)
            any(divs)->AppendRML("<p/><i class=\"x\"><p class=\"y\"/><i/></i>");
        for (const char* tag : {"p", "i"})
            ElementUtilities::GetElementsByTagName(elements, page, tag);

        // Picked among "p" and "i" elements. The two divs are never moved, so an element can't end
        // up inside itself.
        Element* element = any(elements);
        const char* class_name = any(class_names);
        if (step % 4 == 0)
            any(divs)->AppendChild(element);
        else if (step % 4 == 1)
            element->SetPseudoClass("hover", !element->IsPseudoClassSet("hover"));
        else
            element->SetClass(class_name, !element->IsClassSet(class_name));

        // The first look shows what the updates after single changes have led to. Then the
        // definition of the whole page is marked as out of date, and the second look at the same
        // elements has to find the same.
        const std::vector<int> indices = look(elements);
        page->GetStyle()->DirtyDefinition();
        // Stops at the first difference, since the later steps build on this one.
        ASSERT_EQ(indices, look(elements)) << "step " << step;
    }
}

TEST_F(Style, AnElementIsEmptyUntilItsFirstChildComes)
{
    Show("p:empty { tab-index: auto; }", "<p id=\"a\"/>");
    EXPECT_EQ(FindIds("tab-index", 1), "a");
    // The change is made among the children, but it is the parent whose style has to be looked up
    // again.
    Find("a")->AppendRML("<i/>");
    context->Update();
    EXPECT_EQ(FindIds("tab-index", 1), "");
    Find("a")->RemoveChild(Find("a")->GetChild(0));
    context->Update();
    EXPECT_EQ(FindIds("tab-index", 1), "a");
}

TEST_F(Style, LengthsAreResolvedAgainstWhatTheirUnitRefersTo)
{
    // The rem of the page itself refers to a base of 12, so 2rem gives 24. Below it, 50% of 24 is
    // 12 for "a", 2em of that is 24 for "b", and 0.5rem refers to the page again and gives 12 for
    // "d".
    Show("body { font-size: 2rem; } #a { font-size: 50%; } #b { font-size: 2em; } #d { font-size: 0.5rem; }",
         "<div id=\"a\"><p id=\"b\"><i id=\"c\"/></p><i id=\"d\"/></div><div id=\"e\"/>");
    const auto by_name = [this](const char* id, const char* name, float base = 0) {
        return Find(id)->ResolveProperty(String(name), base);
    };
    EXPECT_FLOAT_EQ(by_name("page", "font-size"), 24);
    EXPECT_FLOAT_EQ(by_name("a", "font-size"), 12);
    EXPECT_FLOAT_EQ(by_name("b", "font-size"), 24);
    EXPECT_FLOAT_EQ(by_name("c", "font-size"), 24); // and not twice as much once more
    EXPECT_FLOAT_EQ(by_name("d", "font-size"), 12);
    // Again measured against the base of 12 and not the page's former 24: 3 * 12 = 36, which "e"
    // inherits.
    Find("page")->SetProperty("font-size", "3rem");
    EXPECT_FLOAT_EQ(by_name("e", "font-size"), 36);
    Find("page")->RemoveProperty("font-size");

    // An inch is 100 pixels here, and the other absolute units follow from it: 2.54 cm, 25.4 mm,
    // 72 points or 6 picas. The percentage is taken of the base 200 given below.
    const struct {
        const char* value;
        float pixels;
    } cases[] = {{"10", 10},      {"10px", 10},    {"25%", 50},   {"1in", 100},
                 {"2.54cm", 100}, {"25.4mm", 100}, {"72pt", 100}, {"6pc", 100}};
    for (const auto& [value, pixels] : cases) {
        Find("a")->SetProperty("width", value);
        EXPECT_NEAR(by_name("a", "width", 200), pixels, 0.001) << value;
        // The same value once more, passed as a property instead of looked up by its name; both
        // ways have to agree.
        EXPECT_NEAR(Find("a")->ResolveProperty(Find("a")->GetProperty("width"), 200), pixels, 0.001) << value;
    }
    // Angles are resolved to degrees, so pi in radians gives 180. The base plays no part.
    const Property half_turn(3.14159265f, Property::RAD);
    EXPECT_NEAR(Find("a")->ResolveProperty(&half_turn, 0), 180, 0.001);
}

TEST_F(Style, ARememberedKeywordFollowsItsAncestor)
{
    Show("", "<p id=\"a\"><i id=\"b\"/></p>");
    // Asking once makes "b" remember the keyword. The changes below are made on its parent, and
    // without an update in between, so a value kept too long would show.
    EXPECT_EQ(Find("b")->GetWhitespace(), 0);
    Find("a")->SetProperty("White-Space", "pre"); // capitals don't matter in declarations
    EXPECT_EQ(Find("b")->GetWhitespace(), 1);
    Find("a")->RemoveProperty("white-space");
    EXPECT_EQ(Find("b")->GetWhitespace(), 0);
}

/// Says with which properties it was made.
class Lamp : public Decorator {
public:
    // Both properties are used unchecked. They are there because the instancer registers each of
    // them with a default.
    explicit Lamp(const PropertyDictionary& properties)
        : description(properties.GetProperty("colour")->Get<String>() + " " +
                      properties.GetProperty("size")->Get<String>())
    {
    }
    // The lamp keeps nothing per element, so there is nothing to release either.
    uintptr_t GenerateElementData(Element*) override { return 0; }
    void ReleaseElementData(uintptr_t) override {}
    void RenderElement(Element*, uintptr_t) override {}

    const String description;
};

// Makes lamps for the factory. It registers the two properties a rule may set on a lamp, with the
// defaults used where the rule leaves one out.
class LampInstancer : public DecoratorInstancer {
public:
    LampInstancer()
    {
        RegisterProperty("colour", "yellow").AddParser("string");
        RegisterProperty("size", "small").AddParser("string");
    }
    Decorator* InstanceDecorator(const String&, const PropertyDictionary& properties) override
    {
        return new Lamp(properties);
    }
    // The counterpart of the new in InstanceDecorator.
    void ReleaseDecorator(Decorator* decorator) override { delete decorator; }
    // Deletes itself, so an instancer has to be created with new, as the test below does.
    void Release() override { delete this; }
};

TEST_F(Style, APseudoClassChangesPartsOfADecorator)
{
    Factory::RegisterDecoratorInstancer("lamp", new LampInstancer)->RemoveReference();
    // The hover rule names just the size. Its lamp also needs the type and colour of the plain
    // rule, so the properties of both have to be combined: "red big", not "yellow big".
    Show("p { door-decorator: lamp; door-colour: red; } p:hover { door-size: big; } p:active { top-decorator: moon; }",
         "<p id=\"a\"/>");
    const ElementDefinition* definition = Find("a")->GetDefinition();
    // The cast holds because "door" is always a lamp on this page. A missing entry would throw.
    const auto describe = [](const ElementDefinition::DecoratorMap& decorators) {
        return std::string(static_cast<const Lamp&>(*decorators.at("door")).description.CString());
    };
    EXPECT_EQ(describe(definition->GetDecorators()), "red small");
    // The unknown type "moon" yields no decorator, so ":active" has no entry here, just the
    // message expected below.
    ASSERT_EQ(definition->GetPseudoClassDecorators().size(), 1u);
    EXPECT_EQ(describe(definition->GetPseudoClassDecorators().at({"hover"})), "red big");
    expected_log = "Failed to instance decorator 'top' of type 'moon'.\n";
}

class StyleSheetFiles : public Style {
protected:
    // Writes a file below the test output, with the directories it needs, and returns its path. An
    // existing file is replaced. The stream is a temporary that closes at the end of its
    // statement, so the text is on disk before the path is returned.
    std::string Write(const std::string& name, const std::string& text)
    {
        const std::string path = std::string(BOOK_TEST_OUTPUT) + "/" + name;
        std::filesystem::create_directories(std::filesystem::path(path).parent_path());
        std::ofstream(path) << text;
        return path;
    }
};

TEST_F(StyleSheetFiles, AreReadOncePerPathAndCombinedInOrder)
{
    const StringList day{Write("day/page.rcss", "p { z-index: 1; } i { z-index: 2; }").c_str(),
                         Write("common.rcss", "i { z-index: 3; }").c_str()};
    // The first file has the same name as the one for the day but another directory, so a cache
    // that went by file name alone would mix them up. The common sheet is used by both lists.
    const StringList night{Write("night/page.rcss", "p { z-index: 4; }").c_str(), "missing.rcss", day[1]};

    // Adopt takes over the reference that GetStyleSheet hands out.
    const auto day_sheet = Adopt(StyleSheetFactory::GetStyleSheet(day));
    const auto night_sheet = Adopt(StyleSheetFactory::GetStyleSheet(night));
    // The rules of the files add up: 2 + 1 for the day. For the night it is 1 + 1, as the missing
    // file is logged and passed over.
    EXPECT_EQ(day_sheet->GetRuleCount(), 3);
    EXPECT_EQ(night_sheet->GetRuleCount(), 2);
    // Takes the message out of the log, so that it doesn't stay there for later checks.
    EXPECT_THAT(std::exchange(host.log, ""), HasSubstr("Failed to load style sheet missing.rcss."));

    // The file is empty from here on, but the same list still gives the same sheet, until the
    // cache is cleared and the one common rule is left.
    Write("day/page.rcss", "");
    EXPECT_EQ(Adopt(StyleSheetFactory::GetStyleSheet(day)).Get(), day_sheet.Get());
    StyleSheet::ClearCache();
    EXPECT_EQ(Adopt(StyleSheetFactory::GetStyleSheet(day))->GetRuleCount(), 1);

    Show("", "<p id=\"a\"/><i id=\"b\"/>");
    // The sheet from before the clearing is still held by its reference and keeps its three rules.
    context->GetDocument(0)->SetStyleSheet(day_sheet.Get());
    context->Update();
    EXPECT_EQ(Find("a")->GetProperty<int>(Z_INDEX), 1);
    // Both rules for "i" weigh the same, so the one from the later file in the list wins.
    EXPECT_EQ(Find("b")->GetProperty<int>(Z_INDEX), 3);
}

} // namespace
} // namespace Folio::Core
