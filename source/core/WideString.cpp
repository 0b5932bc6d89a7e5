/*
 * Builds each result as a new text from operations of the wide string beneath. Bytes are converted
 * on the way in and out by the two UTF-8 functions of the utilities. Replacing is splitting and
 * joining again, so both treat separators alike.
 */
#include "core/WideString.h"

#include "core/Diacritics.h"
#include "core/Utilities.h"

#include <algorithm>
#include <istream>
#include <ostream>

namespace zu {

string::string(const std::string& bytes) : std::wstring(::decode(bytes, Decoding::Lenient)) {}

std::string string::encode(const string& text)
{
    // Without the leading colons this would call itself.
    return ::encode(text);
}

string string::lower() const
{
    return diacritics::lower(static_cast<const std::wstring&>(*this));
}

string string::upper() const
{
    return diacritics::upper(static_cast<const std::wstring&>(*this));
}

string string::lstrip(const string& characters) const
{
    return {std::find_if_not(begin(), end(), detail::contains<string>(characters)), end()};
}

string string::rstrip(const string& characters) const
{
    // `base()` is the place behind the last character kept; if all are stripped it is the
    // beginning, and the result is empty.
    return {begin(), std::find_if_not(rbegin(), rend(), detail::contains<string>(characters)).base()};
}

bool string::startswith(const string& prefix) const
{
    return compare(0, prefix.size(), prefix) == 0;
}

bool string::endswith(const string& suffix) const
{
    // The size is tested first because the subtraction would wrap around for a longer suffix.
    return size() >= suffix.size() && compare(size() - suffix.size(), npos, suffix) == 0;
}

string string::replace(const string& old, const string& replacement) const
{
    // There is at least one piece, so `front()` exists. "a-b-" gives "a", "b" and "", joined with
    // "+" as "a+b+".
    const std::vector<string> pieces = split(old).pieces();
    string joined = pieces.front();
    for (size_t i = 1; i < pieces.size(); i++)
        joined.append(replacement).append(pieces[i]);
    return joined;
}

string::splitter string::split(const string& separator) const
{
    return {*this, separator};
}

string string::operator*(unsigned count) const
{
    string repeated;
    while (count-- > 0)
        repeated.append(*this);
    return repeated;
}

std::vector<string> string::splitter::pieces() const
{
    std::vector<string> pieces;
    size_t start = 0;
    // An empty separator would be found at `start` again and again, without end.
    for (size_t end; !separator.empty() && (end = text.find(separator, start)) != npos; start = end + separator.size())
        pieces.emplace_back(text.substr(start, end - start));
    pieces.emplace_back(text.substr(start));
    return pieces;
}

std::istream& operator>>(std::istream& stream, string& text)
{
    std::string word;
    stream >> word;
    text = word;
    return stream;
}

std::ostream& operator<<(std::ostream& stream, const string& text)
{
    return stream << text.str();
}

} // namespace zu
