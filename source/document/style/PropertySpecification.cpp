#include "document/style/PropertySpecification.h"

#include "document/style/PropertyDictionary.h"
#include "document/style/PropertyParserNumber.h"
#include "document/values/Log.h"

#include <algorithm>

namespace Folio::Core {
namespace {

constexpr int NUMERIC_UNITS =
    Property::NUMBER | Property::PX | Property::DEG | Property::RAD | Property::RELATIVE_UNIT | Property::PPI_UNIT;

/// Cuts the value of a declaration into words, or only cleans it. Quotes and parentheses keep words
/// together; "/" escapes them.
class ValueReader {
public:
    ValueReader(StringList& values, bool split_values) : values(values), split_values(split_values) {}

    void Read(const String& text)
    {
        for (String::size_type index = 0; index < text.Length(); ++index)
            (this->*state)(text[index]);
        if (state == &ValueReader::ReadPlain)
            FinishValue();
    }

private:
    void ReadPlain(char character)
    {
        if (character == ';' || (split_values && StringUtilities::IsWhitespace(character))) {
            FinishValue();
        } else if (character == '"') {
            EndWord();
            state = &ValueReader::ReadQuoted;
        } else {
            if (character == '(') {
                depth = 1;
                state = &ValueReader::ReadParentheses;
            }
            value += character;
        }
    }

    void ReadParentheses(char character)
    {
        const bool is_parenthesis = character == '(' || character == ')';
        if (HoldBack(character, is_parenthesis))
            return;
        value += character;
        if (is_parenthesis && !escaped)
            depth += character == '(' ? 1 : -1;
        escaped = false;
        if (depth == 0)
            state = &ValueReader::ReadPlain;
    }

    void ReadQuoted(char character)
    {
        const bool is_quote = character == '"';
        if (HoldBack(character, is_quote))
            return;
        if (is_quote && !escaped) {
            EndWord();
            state = &ValueReader::ReadPlain;
        } else {
            value += character;
        }
        escaped = false;
    }

    /// Keeps a "/" until it is known whether it escapes the next character.
    bool HoldBack(char character, bool can_be_escaped)
    {
        if (!escaped && character == '/') {
            escaped = true;
            return true;
        }
        if (escaped && !can_be_escaped)
            value += '/';
        return false;
    }

    void EndWord()
    {
        if (split_values)
            FinishValue();
        else
            value += ' ';
    }

    void FinishValue()
    {
        value = StringUtilities::StripWhitespace(value);
        if (!value.Empty())
            values.push_back(std::move(value));
        value.Clear();
    }

    StringList& values;
    bool split_values;
    void (ValueReader::*state)(char) = &ValueReader::ReadPlain;
    String value;
    int depth = 0;
    bool escaped = false;
};

bool AreBoxSides(const StringList& names)
{
    static const char* const SIDES[] = {"-top", "-right", "-bottom", "-left"};
    return std::equal(names.begin(), names.end(), std::begin(SIDES), std::end(SIDES),
                      [](const String& name, const char* side) { return name.Find(side) != String::npos; });
}

/// Spreads values over the members of a shorthand. What was assigned before a value that doesn't fit stays.
template <typename Parse>
bool ParseShorthand(const PropertyShorthandDefinition& shorthand, const StringList& values, Parse parse)
{
    const auto& members = shorthand.properties;
    const auto assign = [&](size_t member, size_t value) {
        return parse(members[member].first, *members[member].second, values[value]);
    };

    if (shorthand.type == PropertySpecification::BOX_SIDES && values.size() < 4) {
        enum { TOP, RIGHT, BOTTOM, LEFT };
        static constexpr size_t ASSIGNMENTS[3][4][2] = {
            {{TOP, 0}, {RIGHT, 0}, {BOTTOM, 0}, {LEFT, 0}},
            {{TOP, 0}, {BOTTOM, 0}, {RIGHT, 1}, {LEFT, 1}},
            {{TOP, 0}, {RIGHT, 1}, {LEFT, 1}, {BOTTOM, 2}},
        };
        const auto& assignments = ASSIGNMENTS[values.size() - 1];
        return std::all_of(std::begin(assignments), std::end(assignments),
                           [&](const size_t(&pair)[2]) { return assign(pair[0], pair[1]); });
    }

    size_t value = 0;
    for (size_t member = 0; member < members.size() && value < values.size(); ++member) {
        if (assign(member, value)) {
            if (shorthand.type != PropertySpecification::REPLICATE_LAST || value + 1 < values.size())
                ++value;
        } else if (shorthand.type != PropertySpecification::IN_ORDER || member + 1 == members.size()) {
            return false;
        }
    }
    return true;
}

} // namespace

PropertyDefinition& PropertySpecification::RegisterProperty(const String& name, const String& default_value,
                                                            bool inherited, bool forces_layout)
{
    const int number = PropertyNames::Number(name.ToLower());
    if (number >= static_cast<int>(properties.size()))
        properties.resize(number + 1);

    PropertyDefinition definition(default_value, inherited, forces_layout);
    if (properties[number]) {
        // In its old place: shorthands and parsed properties point there.
        *properties[number] = std::move(definition);
    } else {
        properties[number] = std::make_unique<PropertyDefinition>(std::move(definition));
        property_names.Add(number);
        if (inherited)
            inherited_property_names.Add(number);
    }
    layout_forcing_property_names.Set(number, forces_layout);
    return *properties[number];
}

const PropertyDefinition* PropertySpecification::GetProperty(const String& name) const
{
    return GetProperty(PropertyNames::Find(name));
}

bool PropertySpecification::RegisterShorthand(const String& name, const String& property_names, ShorthandType type)
{
    StringList names;
    StringUtilities::ExpandString(names, property_names.ToLower());
    if (names.empty())
        return false;

    PropertyShorthandDefinition shorthand;
    for (const String& property_name : names) {
        const PropertyDefinition* property = GetProperty(property_name);
        if (!property) {
            Log::Message(Log::Error, "Shorthand property '%s' was registered with invalid property '%s'.",
                         name.CString(), property_name.CString());
            return false;
        }
        shorthand.properties.emplace_back(property_name, property);
    }
    shorthand.type = type != AUTO_DETECT ? type : AreBoxSides(names) ? BOX_SIDES : IN_ORDER;
    shorthands[name.ToLower()] = std::move(shorthand);
    return true;
}

const PropertyShorthandDefinition* PropertySpecification::GetShorthand(const String& name) const
{
    const auto shorthand = shorthands.find(name);
    return shorthand != shorthands.end() ? &shorthand->second : nullptr;
}

bool PropertySpecification::ParsePropertyDeclaration(PropertyDictionary& dictionary, const String& declared_name,
                                                     const String& value, const String& source_file,
                                                     int source_line_number) const
{
    const String name = declared_name.ToLower();
    Property property;
    property.source = source_file;
    property.source_line_number = source_line_number;

    const auto parse = [&](const String& property_name, const PropertyDefinition& definition, const String& text) {
        Property parsed = property;
        if (!definition.ParseValue(parsed, text))
            return false;
        if ((parsed.unit & NUMERIC_UNITS) && !PropertyParserNumber::IsWholeNumber(text))
            Log::Message(Log::Warning,
                         "Only the number was read of the property declaration '%s: %s;' in %s: %d. Is a ';' missing?",
                         name.CString(), value.CString(), source_file.CString(), source_line_number);
        dictionary.SetProperty(property_name, parsed);
        return true;
    };

    const PropertyDefinition* definition = GetProperty(name);
    StringList values;
    ValueReader(values, !definition).Read(value);
    if (values.empty())
        return false;
    if (definition)
        return parse(name, *definition, values[0]);
    if (const PropertyShorthandDefinition* shorthand = GetShorthand(name))
        return ParseShorthand(*shorthand, values, parse);

    property.value.Set(value);
    dictionary.SetProperty(name, property);
    return true;
}

void PropertySpecification::SetPropertyDefaults(PropertyDictionary& dictionary) const
{
    for (const String& name : property_names)
        if (!dictionary.GetProperty(name))
            dictionary.SetProperty(name, *GetProperty(name)->GetDefaultValue());
}

} // namespace Folio::Core
