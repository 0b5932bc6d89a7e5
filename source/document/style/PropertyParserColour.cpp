#include "document/style/PropertyParserColour.h"

#include "document/values/Math.h"
#include "document/values/StringUtilities.h"

#include <array>
#include <cstdlib>

namespace Folio::Core {
namespace {

using Channels = std::array<unsigned char, 4>;

bool ParseHexadecimal(const String& value, Channels& channels)
{
    const auto digits = value.Length() - 1;
    const bool is_short = digits == 3 || digits == 4;
    if (!is_short && digits != 6 && digits != 8)
        return false;

    channels[3] = 255;
    const auto width = is_short ? 1 : 2;
    for (String::size_type channel = 0; channel < digits / width; ++channel) {
        const char* text = value.CString() + 1 + channel * width;
        const int high = Math::HexToDecimal(text[0]);
        const int low = Math::HexToDecimal(text[width - 1]);
        if (high < 0 || low < 0)
            return false;
        channels[channel] = static_cast<unsigned char>(high * 16 + low);
    }
    return true;
}

unsigned char ParseChannel(const String& item)
{
    const bool is_percentage = !item.Empty() && item[item.Length() - 1] == '%';
    // The order of these steps decides how fractions round: "50%" is 127.
    const float number = is_percentage
                             ? static_cast<float>(StringUtilities::ReadNumber(item.CString()).value_or(0) / 100.0) * 255
                             : static_cast<float>(std::atoi(item.CString()));
    return static_cast<unsigned char>(Math::Clamp(number, 0.0f, 255.0f));
}

bool ParseFunction(const String& value, Channels& channels)
{
    const auto open = value.Find("(");
    const auto close = value.RFind(")");
    if (open == String::npos || close == String::npos || close < open)
        return false;

    StringList items;
    StringUtilities::ExpandString(items, value.Substring(open + 1, close - open - 1));
    const bool has_alpha = value.Length() > 3 && value[3] == 'a';
    if (items.size() != (has_alpha ? 4 : 3))
        return false;

    channels[3] = 255;
    for (size_t channel = 0; channel < items.size(); ++channel)
        channels[channel] = ParseChannel(items[channel]);
    return true;
}

} // namespace

PropertyParserColour::PropertyParserColour()
    : names{
          {"black", {0, 0, 0, 255}},           {"silver", {192, 192, 192, 255}}, {"gray", {128, 128, 128, 255}},
          {"grey", {128, 128, 128, 255}},      {"white", {255, 255, 255, 255}},  {"maroon", {128, 0, 0, 255}},
          {"red", {255, 0, 0, 255}},           {"orange", {255, 165, 0, 255}},   {"purple", {128, 0, 128, 255}},
          {"fuschia", {255, 0, 255, 255}},     {"green", {0, 128, 0, 255}},      {"lime", {0, 255, 0, 255}},
          {"olive", {128, 128, 0, 255}},       {"yellow", {255, 255, 0, 255}},   {"navy", {0, 0, 128, 255}},
          {"blue", {0, 0, 255, 255}},          {"teal", {0, 128, 128, 255}},     {"aqua", {0, 255, 255, 255}},
          {"transparent", {255, 255, 255, 0}},
      }
{
}

bool PropertyParserColour::ParseValue(Property& property, const String& value, const ParameterMap&) const
{
    if (value.Empty())
        return false;

    Channels channels{};
    if (value[0] == '#') {
        if (!ParseHexadecimal(value, channels))
            return false;
    } else if (value.Substring(0, 3) == "rgb") {
        if (!ParseFunction(value, channels))
            return false;
    } else {
        const auto name = names.find(value);
        if (name == names.end())
            return false;
        const Colourb& colour = name->second;
        channels = {colour.red, colour.green, colour.blue, colour.alpha};
    }

    property.value.Set(Colourb(channels[0], channels[1], channels[2], channels[3]));
    property.unit = Property::COLOUR;
    return true;
}

void PropertyParserColour::Release()
{
    delete this;
}

} // namespace Folio::Core
