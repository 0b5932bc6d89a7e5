/*
 * Reads a list of code point ranges and compares them. BuildList splits the text, lets Initialise
 * parse the items until one fails, then tests pairs with IsContiguous and replaces a touching pair
 * by its Join. Both bounds belong to the range and are unsigned.
 */
#include "document/text/UnicodeRange.h"

#include "document/values/Assert.h"
#include "document/values/StringUtilities.h"
#include "document/values/Types.h"

#include <algorithm>
#include <cstdlib>
#include <string>

namespace Folio::Core {
namespace {

constexpr unsigned int highest = 0xFFFFFFFF;

unsigned int ReadHexadecimal(const std::string& digits)
{
    // Parsing stops at the first character that is no hexadecimal digit. The cap matters where
    // unsigned long has 64 bits, as the cast would drop the upper ones.
    return static_cast<unsigned int>(std::min(std::strtoul(digits.c_str(), nullptr, 16), 0ul + highest));
}

} // namespace

UnicodeRange::UnicodeRange(int min_codepoint, int max_codepoint)
    : min_codepoint(min_codepoint), max_codepoint(max_codepoint)
{
    // Compares the members, since the parameters are signed: a bound of 0xFFFFFFFF from Join
    // arrives as -1.
    FOLIO_ASSERT(this->min_codepoint <= this->max_codepoint);
}

bool UnicodeRange::Initialise(const String& item)
{
    if (item.Find("U+") != 0)
        return false;

    const std::string numbers(item.CString() + 2);
    const size_t dash = numbers.find('-');
    const size_t wildcard = std::min(numbers.find('?'), numbers.size());
    if (dash != std::string::npos) {
        min_codepoint = ReadHexadecimal(numbers);
        max_codepoint = ReadHexadecimal(numbers.substr(dash + 1));
    } else {
        const size_t free_digits = numbers.size() - wildcard;
        min_codepoint = ReadHexadecimal(numbers.substr(0, wildcard) + std::string(free_digits, '0'));
        max_codepoint = ReadHexadecimal(numbers.substr(0, wildcard) + std::string(free_digits, 'F'));
    }
    return min_codepoint <= max_codepoint;
}

bool UnicodeRange::BuildList(UnicodeRangeList& list, const String& charset)
{
    StringList items;
    StringUtilities::ExpandString(items, charset);
    for (const String& item : items) {
        UnicodeRange range;
        if (!range.Initialise(item))
            return false;
        list.push_back(range);
    }

    for (size_t i = 0; i < list.size(); ++i) {
        for (size_t j = i + 1; j < list.size();) {
            if (list[i].IsContiguous(list[j])) {
                list[i] = list[i].Join(list[j]);
                // The next range moves to place j, so j stays.
                list.erase(list.begin() + j);
            } else {
                ++j;
            }
        }
    }
    return !list.empty();
}

bool UnicodeRange::IsContained(const UnicodeRange& other) const
{
    return other.min_codepoint <= min_codepoint && max_codepoint <= other.max_codepoint;
}

bool UnicodeRange::IsContained(const UnicodeRangeList& list) const
{
    return std::any_of(list.begin(), list.end(), [this](const UnicodeRange& range) { return IsContained(range); });
}

bool UnicodeRange::IsContiguous(const UnicodeRange& other) const
{
    // The comparisons add or take 0 or 1, so neither bound wraps round. Against 0x7F-0xFF, below
    // is 0x7E, and 0x20-0x7E touches it.
    const unsigned int below = other.min_codepoint - (other.min_codepoint > 0);
    const unsigned int above = other.max_codepoint + (other.max_codepoint < highest);
    return (min_codepoint >= other.min_codepoint && min_codepoint <= above) ||
           (max_codepoint >= below && max_codepoint <= other.max_codepoint);
}

UnicodeRange UnicodeRange::Join(const UnicodeRange& other) const
{
    return UnicodeRange(std::min(min_codepoint, other.min_codepoint), std::max(max_codepoint, other.max_codepoint));
}

} // namespace Folio::Core
