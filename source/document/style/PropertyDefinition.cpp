/*
 * Turns the text of one property into typed values and back, through an ordered list of parsers,
 * each with its own keyword table. The default value stays raw text until an added parser can read
 * it. Parsing notes the index of the successful parser in the property and writing a keyword
 * relies on it, so parsers may only be appended.
 */
#include "document/style/PropertyDefinition.h"

#include "document/style/PropertyParserNumber.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/values/Log.h"

#include <algorithm>

namespace Folio::Core {

PropertyDefinition::PropertyDefinition(const String& default_value, bool inherited, bool forces_layout)
    : default_value(default_value, Property::UNKNOWN), inherited(inherited), forces_layout(forces_layout)
{
}

PropertyDefinition& PropertyDefinition::AddParser(const String& parser_name, const String& parameters)
{
    const PropertyParser* parser = StyleSheetSpecification::GetParser(parser_name);
    if (!parser) {
        Log::Message(Log::Error, "Property was registered with invalid parser '%s'.", parser_name.CString());
        return *this;
    }

    ParserState& state = parsers.emplace_back(ParserState{parser, {}});
    StringList keywords;
    StringUtilities::ExpandString(keywords, parameters);
    // Keywords are numbered from 0 in the order given, so the second is stored as 1; a repeated
    // one keeps its last position.
    for (size_t position = 0; position < keywords.size(); ++position)
        state.parameters[keywords[position]] = static_cast<int>(position);

    if (default_value.unit == Property::UNKNOWN) {
        const String text = default_value.Get<String>();
        if (!parser->ParseValue(default_value, text, state.parameters)) {
            // The failed parser may have written to the default, so text and unit are put back for
            // the next one added.
            default_value.value.Set(text);
            default_value.unit = Property::UNKNOWN;
        }
    }
    return *this;
}

bool PropertyDefinition::ParseValue(Property& property, const String& value) const
{
    // The first parser to accept the text wins, so the order of adding decides where several could
    // read it.
    for (size_t index = 0; index < parsers.size(); ++index) {
        if (parsers[index].parser->ParseValue(property, value, parsers[index].parameters)) {
            property.definition = this;
            property.parser_index = static_cast<int>(index);
            return true;
        }
    }
    property.unit = Property::UNKNOWN;
    return false;
}

bool PropertyDefinition::GetValue(String& value, const Property& property) const
{
    value = property.value.Get<String>();

    switch (property.unit) {
    case Property::KEYWORD: {
        // A position has meaning only in the table of the parser that read it; without a valid
        // index, the variant's own text stays.
        if (property.parser_index < 0 || property.parser_index >= static_cast<int>(parsers.size()))
            return false;
        const int position = property.value.Get<int>();
        for (const auto& [keyword, keyword_position] : parsers[property.parser_index].parameters)
            if (keyword_position == position)
                value = keyword;
        return false;
    }
    case Property::COLOUR: {
        const Colourb colour = property.value.Get<Colourb>();
        value.FormatString(32, "rgb(%d,%d,%d,%d)", colour.red, colour.green, colour.blue, colour.alpha);
        return true;
    }
    default:
        value += PropertyParserNumber::GetSuffix(property.unit);
        return true;
    }
}

} // namespace Folio::Core
