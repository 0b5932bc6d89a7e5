/*
 * Keeps the one registry of properties, shorthands and value parsers that declarations are checked
 * against. Initialise creates the instance and fills it from the two tables, parsers first;
 * Shutdown releases the parsers and deletes the instance. The other static functions work on the
 * instance without testing for it, so they may be called only between these two. A new built-in
 * property needs a row in PROPERTIES, and a new value type needs a parser in
 * RegisterDefaultParsers.
 */
#include "document/style/StyleSheetSpecification.h"

#include "document/style/PropertyParserColour.h"
#include "document/style/PropertyParserKeyword.h"
#include "document/style/PropertyParserNumber.h"
#include "document/style/PropertyParserString.h"
#include "document/style/StyleNames.h"
#include "document/transforms/PropertyParserTransform.h"
#include "document/values/Assert.h"

namespace Folio::Core {
namespace {

// The units are flags joined into one mask, and each mask goes to one number parser in
// RegisterDefaultParsers.
constexpr int LENGTH_UNITS = Property::NUMBER | Property::PX | Property::RELATIVE_UNIT | Property::PPI_UNIT;
constexpr int ANGLE_UNITS = Property::NUMBER | Property::DEG | Property::RAD | Property::PERCENT;
constexpr int NUMBER_UNITS = Property::NUMBER | Property::PERCENT;
// Pages write sizes of fonts as "16px" or "12pt" and expect bare numbers, so only relative units count.
constexpr int FONT_SIZE_UNITS = Property::NUMBER | Property::RELATIVE_UNIT;

// As these are two different types, a row of the table with the two columns swapped doesn't
// compile. INHERITED and LAYOUT become the true arguments of RegisterProperty.
enum Inheritance { OWN, INHERITED };
enum Effect { LOOK, LAYOUT };

// What RegisterDefaultProperties needs to register one property. Each row of the table has
// keywords, a parser or both; with neither, no parser would be added for its values.
struct PropertyRow {
    const char* name;
    const char* default_value;
    Inheritance inheritance;
    Effect effect;
    // One list, separated by commas. A keyword put into the middle shifts the values of those
    // behind it, so every use of them in the program has to follow.
    const char* keywords; ///< Null for a property without keywords.
    const char* parser;   ///< Tried after the keywords.
};

// The position of a keyword in its list is its value everywhere else in the program.
constexpr PropertyRow PROPERTIES[] = {
    {"margin-top", "0px", OWN, LAYOUT, "auto", "length"},
    {"margin-right", "0px", OWN, LAYOUT, "auto", "length"},
    {"margin-bottom", "0px", OWN, LAYOUT, "auto", "length"},
    {"margin-left", "0px", OWN, LAYOUT, "auto", "length"},
    {"padding-top", "0px", OWN, LAYOUT, nullptr, "length"},
    {"padding-right", "0px", OWN, LAYOUT, nullptr, "length"},
    {"padding-bottom", "0px", OWN, LAYOUT, nullptr, "length"},
    {"padding-left", "0px", OWN, LAYOUT, nullptr, "length"},
    {"border-top-width", "0px", OWN, LAYOUT, nullptr, "length"},
    {"border-right-width", "0px", OWN, LAYOUT, nullptr, "length"},
    {"border-bottom-width", "0px", OWN, LAYOUT, nullptr, "length"},
    {"border-left-width", "0px", OWN, LAYOUT, nullptr, "length"},
    {"border-top-color", "black", OWN, LOOK, nullptr, "color"},
    {"border-right-color", "black", OWN, LOOK, nullptr, "color"},
    {"border-bottom-color", "black", OWN, LOOK, nullptr, "color"},
    {"border-left-color", "black", OWN, LOOK, nullptr, "color"},
    {"display", "inline", OWN, LAYOUT, "none, block, inline, inline-block", nullptr},
    {"position", "static", OWN, LAYOUT, "static, relative, absolute, fixed", nullptr},
    {"top", "auto", OWN, LOOK, "auto", "length"},
    {"right", "auto", OWN, LOOK, "auto", "length"},
    {"bottom", "auto", OWN, LOOK, "auto", "length"},
    {"left", "auto", OWN, LOOK, "auto", "length"},
    {"float", "none", OWN, LAYOUT, "none, left, right", nullptr},
    {"clear", "none", OWN, LAYOUT, "none, left, right, both", nullptr},
    {"z-index", "auto", OWN, LOOK, "auto, top, bottom", "number"},
    {"width", "auto", OWN, LAYOUT, "auto", "length"},
    {"min-width", "0px", OWN, LAYOUT, nullptr, "length"},
    {"max-width", "-1", OWN, LAYOUT, nullptr, "length"},
    {"height", "auto", OWN, LAYOUT, "auto", "length"},
    {"min-height", "0px", OWN, LAYOUT, nullptr, "length"},
    {"max-height", "-1", OWN, LAYOUT, nullptr, "length"},
    {"line-height", "1.2", INHERITED, LAYOUT, nullptr, "length"},
    {"vertical-align", "baseline", OWN, LAYOUT, "baseline, middle, sub, super, text-top, text-bottom, top, bottom",
     "length"},
    {"overflow-x", "visible", OWN, LAYOUT, "visible, hidden, auto, scroll", nullptr},
    {"overflow-y", "visible", OWN, LAYOUT, "visible, hidden, auto, scroll", nullptr},
    {"clip", "auto", INHERITED, LOOK, "auto, none", "number"},
    {"visibility", "visible", OWN, LOOK, "visible, hidden", nullptr},
    {"background-color", "transparent", OWN, LOOK, nullptr, "color"},
    {"color", "white", INHERITED, LOOK, nullptr, "color"},
    {"font-family", "", INHERITED, LAYOUT, nullptr, "string"},
    {"font-charset", "U+0020-007E", INHERITED, LOOK, nullptr, "string"},
    {"font-style", "normal", INHERITED, LAYOUT, "normal, italic", nullptr},
    {"font-weight", "normal", INHERITED, LAYOUT, "normal, bold", nullptr},
    {"font-size", "12", INHERITED, LAYOUT, nullptr, "font-size"},
    {"text-align", "left", INHERITED, LAYOUT, "left, right, center, justify", nullptr},
    {"direction", "ltr", INHERITED, LAYOUT, "ltr, rtl", nullptr},
    {"unicode-bidi", "normal", INHERITED, LAYOUT, "normal, plaintext", nullptr},
    {"text-decoration", "none", INHERITED, LOOK, "none, underline", nullptr},
    {"text-transform", "none", INHERITED, LAYOUT, "none, capitalize, uppercase, lowercase", nullptr},
    {"white-space", "normal", INHERITED, LAYOUT, "normal, pre, nowrap, pre-wrap, pre-line", nullptr},
    {"cursor", "auto", INHERITED, LOOK, "auto", "string"},
    {"drag", "none", OWN, LOOK, "none, drag, drag-drop, block, clone", nullptr},
    {"tab-index", "none", OWN, LOOK, "none, auto", nullptr},
    {"focus", "auto", INHERITED, LOOK, "none, auto", nullptr},
    {"scrollbar-margin", "0", OWN, LOOK, nullptr, "length"},
    {"perspective", "none", OWN, LOOK, "none", "length"},
    {"perspective-origin-x", "50%", OWN, LOOK, "left, center, right", "length"},
    {"perspective-origin-y", "50%", OWN, LOOK, "top, center, bottom", "length"},
    {"transform", "none", OWN, LOOK, "none", "transform"},
    {"transform-origin-x", "50%", OWN, LOOK, "left, center, right", "length"},
    {"transform-origin-y", "50%", OWN, LOOK, "top, center, bottom", "length"},
    {"transform-origin-z", "0", OWN, LOOK, nullptr, "length"},
    {"opacity", "1", INHERITED, LOOK, nullptr, "number"},
};

// A property name that stands for several others. The members are one list separated by commas,
// and RegisterShorthand gets it as it is.
struct ShorthandRow {
    const char* name;
    const char* members;
    // Rows may leave this out; of those below, only "overflow" sets it.
    PropertySpecification::ShorthandType type = PropertySpecification::AUTO_DETECT;
};

// Every member is the name of a row in PROPERTIES; none is itself a shorthand. Renaming a property
// there means changing its name here too.
constexpr ShorthandRow SHORTHANDS[] = {
    {"margin", "margin-top, margin-right, margin-bottom, margin-left"},
    {"padding", "padding-top, padding-right, padding-bottom, padding-left"},
    {"border-width", "border-top-width, border-right-width, border-bottom-width, border-left-width"},
    {"border-color", "border-top-color, border-right-color, border-bottom-color, border-left-color"},
    {"border-top", "border-top-width, border-top-color"},
    {"border-right", "border-right-width, border-right-color"},
    {"border-bottom", "border-bottom-width, border-bottom-color"},
    {"border-left", "border-left-width, border-left-color"},
    {"overflow", "overflow-x, overflow-y", PropertySpecification::REPLICATE_LAST},
    {"background", "background-color"},
    {"font", "font-style, font-weight, font-size, font-family, font-charset"},
    {"perspective-origin", "perspective-origin-x, perspective-origin-y"},
    {"transform-origin", "transform-origin-x, transform-origin-y, transform-origin-z"},
};

} // namespace

// Set by the constructor and cleared by the destructor, not by the functions that call them.
StyleSheetSpecification* StyleSheetSpecification::instance = nullptr;

StyleSheetSpecification::StyleSheetSpecification()
{
    // A second instance would take the place of the first, whose parsers Shutdown could then no
    // longer reach.
    FOLIO_ASSERT(instance == NULL);
    instance = this;
}

StyleSheetSpecification::~StyleSheetSpecification()
{
    FOLIO_ASSERT(instance == this);
    instance = nullptr;
}

bool StyleSheetSpecification::Initialise()
{
    // Calls are not counted: a repeated one changes nothing and keeps the parsers and properties
    // registered since, and a single Shutdown ends it all.
    if (instance)
        return true;

    // The pointer isn't lost, as the constructor stores it in `instance`. The two calls below
    // already need it there.
    new StyleSheetSpecification;
    // Has to come before the properties, which refer to their parsers by name.
    RegisterDefaultParsers();
    RegisterDefaultProperties();
    return true;
}

void StyleSheetSpecification::Shutdown()
{
    // Makes a second call, or one without Initialise, do nothing.
    if (!instance)
        return;

    // The map holds plain pointers, so deleting the instance would not give up its references.
    // This must happen while the map still exists.
    for (const auto& [name, parser] : instance->parsers)
        parser->Release();
    // The destructor sets `instance` back to null, so Initialise may start afresh afterwards.
    delete instance;
}

bool StyleSheetSpecification::RegisterParser(const String& parser_name, PropertyParser* parser)
{
    // For a new name the map makes a null entry, so there is nothing to release. As `place` is a
    // reference, the assignment below writes into the map.
    PropertyParser*& place = instance->parsers[parser_name];
    if (place)
        place->Release();
    // No reference is added: the registry takes over the caller's and releases it when the name is
    // registered again or at Shutdown. A caller that passes a fresh parser must not release it as
    // well.
    place = parser;
    return true;
}

PropertyParser* StyleSheetSpecification::GetParser(const String& parser_name)
{
    const auto parser = instance->parsers.find(parser_name);
    // A search with find leaves the map as it is, where [] would add a null entry for each unknown
    // name. The caller gets no reference of its own and so has nothing to release.
    return parser != instance->parsers.end() ? parser->second : nullptr;
}

PropertyDefinition& StyleSheetSpecification::RegisterProperty(const String& property_name, const String& default_value,
                                                              bool inherited, bool forces_layout)
{
    // The definition is returned so that the caller can go on and add parsers to it; until then it
    // has only its default and the two flags from here.
    return instance->properties.RegisterProperty(property_name, default_value, inherited, forces_layout);
}

const PropertyDefinition* StyleSheetSpecification::GetProperty(const String& property_name)
{
    return instance->properties.GetProperty(property_name);
}

const PropertyNameList& StyleSheetSpecification::GetRegisteredProperties()
{
    return instance->properties.GetRegisteredProperties();
}

const PropertyNameList& StyleSheetSpecification::GetRegisteredInheritedProperties()
{
    return instance->properties.GetRegisteredInheritedProperties();
}

const PropertyNameList& StyleSheetSpecification::GetLayoutForcingProperties()
{
    return instance->properties.GetLayoutForcingProperties();
}

bool StyleSheetSpecification::RegisterShorthand(const String& shorthand_name, const String& property_names,
                                                PropertySpecification::ShorthandType type)
{
    return instance->properties.RegisterShorthand(shorthand_name, property_names, type);
}

const PropertyShorthandDefinition* StyleSheetSpecification::GetShorthand(const String& shorthand_name)
{
    return instance->properties.GetShorthand(shorthand_name);
}

bool StyleSheetSpecification::ParsePropertyDeclaration(PropertyDictionary& dictionary, const String& property_name,
                                                       const String& property_value, const String& source_file,
                                                       int source_line_number)
{
    // StyleSheetParser calls this once for each complete declaration. On false it logs a syntax
    // error and goes on with the next one, so a failure here costs a single declaration and not
    // the rule.
    return instance->properties.ParsePropertyDeclaration(dictionary, property_name, property_value, source_file,
                                                         source_line_number);
}

void StyleSheetSpecification::RegisterDefaultParsers()
{
    // The names given here are those in the last column of PROPERTIES, apart from "keyword", which
    // is added for rows with a list of keywords. Number, length, angle and font size share one
    // class and differ only in their units.
    RegisterParser("number", new PropertyParserNumber(NUMBER_UNITS));
    RegisterParser("length", new PropertyParserNumber(LENGTH_UNITS));
    RegisterParser("angle", new PropertyParserNumber(ANGLE_UNITS));
    RegisterParser("keyword", new PropertyParserKeyword);
    RegisterParser("string", new PropertyParserString);
    // The rows write "color", "transform" and "font-size" as plain text, so these constants have
    // to keep the same spelling.
    RegisterParser(COLOR, new PropertyParserColour);
    RegisterParser(TRANSFORM, new PropertyParserTransform);
    RegisterParser(FONT_SIZE, new PropertyParserNumber(FONT_SIZE_UNITS));
}

void StyleSheetSpecification::RegisterDefaultProperties()
{
    for (const PropertyRow& row : PROPERTIES) {
        // The row of "vertical-align" becomes a property with the default "baseline", not
        // inherited but forcing layout; it then gets the keyword parser with its list, and after
        // it the length parser.
        PropertyDefinition& definition =
            RegisterProperty(row.name, row.default_value, row.inheritance == INHERITED, row.effect == LAYOUT);
        // Has to stay ahead of the other parser, as the order of adding is the order of trying.
        // "display" gets this one only, and "color" only the other.
        if (row.keywords)
            definition.AddParser("keyword", row.keywords);
        if (row.parser)
            definition.AddParser(row.parser);
    }
    // Comes after the loop over the properties, because the members are given by name and have to
    // be registered by then.
    for (const ShorthandRow& row : SHORTHANDS)
        RegisterShorthand(row.name, row.members, row.type);
}

} // namespace Folio::Core
