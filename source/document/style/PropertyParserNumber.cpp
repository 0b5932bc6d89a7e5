#include "document/style/PropertyParserNumber.h"

#include "document/values/StringUtilities.h"

#include <algorithm>
#include <iterator>
#include <strings.h>

namespace Folio::Core {
namespace {

struct Suffix {
    Property::Unit unit;
    const char* text;
};

// "rem" ends with "em", so it has to be tried first.
constexpr Suffix SUFFIXES[] = {
    {Property::PERCENT, "%"}, {Property::PX, "px"},   {Property::REM, "rem"}, {Property::EM, "em"},
    {Property::INCH, "in"},   {Property::CM, "cm"},   {Property::MM, "mm"},   {Property::PT, "pt"},
    {Property::PC, "pc"},     {Property::DEG, "deg"}, {Property::RAD, "rad"},
};

bool EndsWith(const String& value, const char* suffix)
{
    const auto length = String::GetLength(suffix);
    return value.Length() >= length && strcasecmp(value.CString() + value.Length() - length, suffix) == 0;
}

} // namespace

PropertyParserNumber::PropertyParserNumber(int units) : units(units) {}

bool PropertyParserNumber::ParseValue(Property& property, const String& value, const ParameterMap&) const
{
    property.unit = Property::NUMBER;
    for (const Suffix& suffix : SUFFIXES) {
        if ((units & suffix.unit) && EndsWith(value, suffix.text)) {
            property.unit = suffix.unit;
            break;
        }
    }
    if (!(units & property.unit))
        return false;

    const std::optional<float> number = StringUtilities::ReadNumber(value.CString());
    if (!number)
        return false;

    property.value.Set(*number);
    return true;
}

void PropertyParserNumber::Release()
{
    delete this;
}

bool PropertyParserNumber::IsWholeNumber(const String& value)
{
    const char* end = nullptr;
    if (!StringUtilities::ReadNumber(value.CString(), &end))
        return false;
    while (StringUtilities::IsWhitespace(*end))
        ++end;
    return !*end || std::any_of(std::begin(SUFFIXES), std::end(SUFFIXES),
                                [end](const Suffix& suffix) { return strcasecmp(end, suffix.text) == 0; });
}

const char* PropertyParserNumber::GetSuffix(Property::Unit unit)
{
    for (const Suffix& suffix : SUFFIXES)
        if (suffix.unit == unit)
            return suffix.text;
    return "";
}

} // namespace Folio::Core
