/*
 * Checks how declarations in text become typed properties, and how sets of properties and of names
 * combine. Most tests go through Declare, which parses a single declaration into a new dictionary
 * and prints what it holds, so a table can compare a shorthand with the properties it stands for.
 * The specification is process-wide and has to be initialised before anything is parsed. The tests
 * of the two containers need no fixture, because they build their contents by hand.
 */
#include "document/style/PropertyDictionary.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/values/Variant.h"

#include "Host.h"

#include <gmock/gmock.h>

namespace Folio::Core {
namespace {

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::IsSupersetOf;
using ::testing::Not;

// Sets the specification up before each test and shuts it down after it. The log keeper is a
// member, so it lives longer than both steps and catches their messages too.
class StyleDeclaration : public ::testing::Test {
protected:
    ~StyleDeclaration() noexcept override {}

    void SetUp() override { StyleSheetSpecification::Initialise(); }
    void TearDown() override { StyleSheetSpecification::Shutdown(); }

    /// The properties that one declaration sets, as text with their units; "-" where it is refused.
    static std::string Declare(const char* name, const char* value)
    {
        PropertyDictionary properties;
        if (!StyleSheetSpecification::ParsePropertyDeclaration(properties, name, value))
            return "-";
        std::string text;
        // The dictionary hands its properties out in alphabetical order of their names, and the
        // expected texts rely on that: "margin-bottom" comes before "margin-top".
        for (const auto& [property_name, property] : properties.GetProperties())
            text +=
                std::string(text.empty() ? "" : "; ") + property_name.CString() + ": " + property.ToString().CString();
        return text;
    }

    LogKeeper log;
};

TEST_F(StyleDeclaration, IsReadAsItsPropertySays)
{
    // Names, units and keywords may be in capitals. A number has to be finite as a float, so
    // "4e38px" is refused, being above about 3.4e38. In a quoted text, a slash before a quote
    // makes the quote part of the text. Box shorthands take one to four values: three are top,
    // both sides and bottom, four go clockwise from the top. One bad value refuses the whole
    // declaration, while a value left out, as in "border-top: red", leaves its property unset.
    const struct {
        const char* name;
        const char* value;
        const char* result;
    } cases[] = {
        {"WIDTH", "10PX", "width: 10.0000px"},
        {"width", "Auto", "width: auto"},
        {"width", "2.5rem", "width: 2.5000rem"},
        {"width", "50 %", "width: 50.0000%"},
        {"width", "px", "-"},
        {"width", "infinite", "-"},
        {"width", "nanpx", "-"},
        {"width", "4e38px", "-"},
        {"transform", "translate(10px, infinity)", "-"},
        {"width", "", "-"},
        {"display", "flex", "-"},
        {"opacity", "10px", "opacity: 10.0000"},
        {"z-index", "top", "z-index: top"},
        {"font-size", "2em", "font-size: 2.0000em"},
        {"font-size", "0.5rem", "font-size: 0.5000rem"},
        {"font-size", "12pt", "font-size: 12.0000"},
        {"font-family", "\"My /\" Font\"", "font-family: My \" Font"},
        {"icon-decorator", " Image (a b)", "icon-decorator:  Image (a b)"},

        {"margin", "1px",
         "margin-bottom: 1.0000px; margin-left: 1.0000px; margin-right: 1.0000px; margin-top: 1.0000px"},
        {"margin", "1px auto", "margin-bottom: 1.0000px; margin-left: auto; margin-right: auto; margin-top: 1.0000px"},
        {"padding", "1px 2px 3px",
         "padding-bottom: 3.0000px; padding-left: 2.0000px; padding-right: 2.0000px; padding-top: 1.0000px"},
        {"padding", "1px 2px 3px 4px",
         "padding-bottom: 3.0000px; padding-left: 4.0000px; padding-right: 2.0000px; padding-top: 1.0000px"},
        {"padding", "1px nothing", "-"},
        {"overflow", "hidden", "overflow-x: hidden; overflow-y: hidden"},
        {"overflow", "hidden scroll", "overflow-x: hidden; overflow-y: scroll"},
        {"border-top", "2px rgba(1, 2, 3, 4)", "border-top-color: rgb(1,2,3,4); border-top-width: 2.0000px"},
        {"border-top", "red", "border-top-color: rgb(255,0,0,255)"},
        {"font", "bold 16 \"Two Words\"", "font-family: Two Words; font-size: 16.0000; font-weight: bold"},
    };
    for (const auto& declaration : cases)
        EXPECT_EQ(Declare(declaration.name, declaration.value), declaration.result)
            << declaration.name << ": " << declaration.value;
}

TEST_F(StyleDeclaration, ReadsColoursInAllTheirForms)
{
    // Each digit of a short form counts twice, so "#ff00" is 255, 255, 0 with alpha 0. Numbers are
    // limited to 0 to 255, and a percentage is cut, not rounded: 50% of 255 gives 127. Percentages
    // that aren't finite, or are too large for a float, become 0. Alpha runs to 255 as well, so
    // 0.5 ends as 0. Names and function names have to be in small letters.
    const struct {
        const char* text;
        const char* result;
    } cases[] = {
        {"#f00", "color: rgb(255,0,0,255)"},
        {"#ff00", "color: rgb(255,255,0,0)"},
        {"#FF000080", "color: rgb(255,0,0,128)"},
        {"#ff", "-"},
        {"#ff000", "-"},
        {"#gg0000", "-"},
        {"rgb(300, -5, 50%)", "color: rgb(255,0,127,255)"},
        {"rgb(nan%, infinity%, 1e99%)", "color: rgb(0,0,0,255)"},
        {"rgba(1,2,3,0.5)", "color: rgb(1,2,3,0)"},
        {"rgba(1,2,3)", "-"},
        {"rgb(1,2)", "-"},
        {"rgb 1,2,3", "-"},
        {"RGB(1,2,3)", "-"},
        {"transparent", "color: rgb(255,255,255,0)"},
        {"Red", "-"},
    };
    for (const auto& colour : cases)
        EXPECT_EQ(Declare("color", colour.text), colour.result) << colour.text;
}

TEST_F(StyleDeclaration, FindsTheDefaultsAndTheInheritedNamesThatCodeReliesOn)
{
    // GetProperty gives a pointer that is used unchecked here, so the name has to be registered.
    const auto text_of_default = [](const char* name) {
        return StyleSheetSpecification::GetProperty(name)->GetDefaultValue()->Get<String>();
    };
    EXPECT_EQ(text_of_default("width"), "0");
    EXPECT_EQ(text_of_default("focus"), "1");
    EXPECT_EQ(text_of_default("max-width"), "-1.0000");
    EXPECT_EQ(StyleSheetSpecification::GetProperty("transform")->GetDefaultValue()->unit, Property::KEYWORD);
    // A default that none of the property's parsers accepts keeps the unit UNKNOWN, so this loop
    // catches a keyword missing from a list or a mistyped number.
    for (const String& name : StyleSheetSpecification::GetRegisteredProperties())
        EXPECT_NE(StyleSheetSpecification::GetProperty(name)->GetDefaultValue()->unit, Property::UNKNOWN)
            << name.CString() << " doesn't accept its own default";

    std::vector<std::string> inherited;
    for (const String& name : StyleSheetSpecification::GetRegisteredInheritedProperties())
        inherited.push_back(name.CString());
    // Further inherited names are allowed here. The loop below guards the other side, with names
    // that must not be inherited.
    EXPECT_THAT(inherited, IsSupersetOf({"clip", "color", "cursor", "direction", "focus", "font-charset", "font-family",
                                         "font-size", "font-style", "font-weight", "line-height", "opacity",
                                         "text-align", "text-decoration", "text-transform", "white-space"}));
    for (const char* own : {"background-color", "display", "drag", "overflow-x", "position", "transform", "visibility",
                            "vertical-align", "width", "z-index"})
        EXPECT_THAT(inherited, Not(Contains(own)));
}

TEST_F(StyleDeclaration, RegisteringAgainReplacesAPropertyUnderShorthandsThatUseIt)
{
    StyleSheetSpecification::RegisterProperty("min-rows", "0", false, false).AddParser("number");
    ASSERT_TRUE(StyleSheetSpecification::RegisterShorthand("rows", "min-rows"));
    // The capitals don't matter, so this replaces the property above. Its number parser would
    // refuse "many"; that the shorthand accepts it shows that "rows" follows the new definition.
    StyleSheetSpecification::RegisterProperty("Min-Rows", "few", false, false).AddParser("keyword", "few, many");

    EXPECT_EQ(Declare("rows", "many"), "min-rows: many");

    // An unknown parser is merely logged, but an unknown property makes the registration of a
    // shorthand fail. The messages below come in the order of these two calls.
    StyleSheetSpecification::RegisterProperty("broken", "", false, false).AddParser("missing");
    EXPECT_FALSE(StyleSheetSpecification::RegisterShorthand("All", "min-rows, none"));
    EXPECT_THAT(log.Take(), ElementsAre("Property was registered with invalid parser 'missing'.",
                                        "Shorthand property 'All' was registered with invalid property 'none'."));
}

TEST(PropertyDictionaryTest, KeepsTheMoreSpecificDeclarationAndOfEqualsTheLater)
{
    PropertyDictionary first;
    // The first argument is the value, which tells the declarations apart, and the last one is the
    // specificity.
    first.SetProperty(COLOR, Property(1, Property::NUMBER, 3));
    PropertyDictionary second;
    second.SetProperty(COLOR, Property(2, Property::NUMBER, 3));
    second.SetProperty(WIDTH, Property(2, Property::NUMBER, 3));

    // Import gives what it brings the specificity 2, which loses against the 3 of the colour
    // already there. Merge keeps the specificity of each property, and at 3 against 3 the newcomer
    // wins.
    first.Import(second, 2);
    EXPECT_EQ(first.GetProperty(COLOR)->Get<int>(), 1);
    first.Merge(second);
    EXPECT_EQ(first.GetProperty(COLOR)->Get<int>(), 2);
    // The second argument is added to the specificity: 3 + 10 = 13.
    first.Merge(second, 10);
    EXPECT_EQ(first.GetProperty(WIDTH)->specificity, 13);
}

// Some lists reach beyond the names of the engine's own properties.
TEST(PropertyNameListTest, BehavesLikeASetInAlphabeticalOrder)
{
    PropertyNameList names;
    // "name-299" has 8 characters, so the size of 16 leaves room for the terminating zero.
    for (int number = 0; number < 300; ++number)
        names.insert(String(16, "name-%03d", number));
    PropertyNameList others{"width", "name-299", "name-001"};
    EXPECT_TRUE(names.Intersects(others));

    // Keep leaves the names found in both lists. They come out sorted, although "name-299" was
    // given before "name-001".
    names.Keep(others);
    EXPECT_EQ(std::vector<String>(names.begin(), names.end()), (std::vector<String>{"name-001", "name-299"}));
    EXPECT_NE(names.find("name-299"), names.end());
    EXPECT_EQ(names.find("width"), names.end());

    // Remove takes away the names found in both lists, so "width" is left and the two have nothing
    // more in common.
    others.Remove(names);
    EXPECT_EQ(others, PropertyNameList{"width"});
    EXPECT_FALSE(names.Intersects(others));
}

} // namespace
} // namespace Folio::Core
