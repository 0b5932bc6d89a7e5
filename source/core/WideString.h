#pragma once

#include <boost/lexical_cast.hpp>

#include <iosfwd>
#include <set>
#include <string>
#include <vector>

namespace zu {

/// A text of code points, with the operations of a scripting language's string.
///
/// Lengths and positions count characters. Every byte string that meets it is UTF-8; what is broken becomes "?". The
/// operations with a script's name leave the text as it is and return a new one.
///
/// Offered to other books; the sample book doesn't use it.
class string : public std::wstring {
public:
    class splitter;

    string() = default;
    string(const char* bytes) : string(std::string(bytes)) {}
    string(const char* bytes, size_t count) : string(std::string(bytes, count)) {}
    string(const std::string& bytes);
    string(const wchar_t* text) : std::wstring(text) {}
    string(std::wstring text) : std::wstring(std::move(text)) {}
    string(size_t count, wchar_t character) : std::wstring(count, character) {}
    string(const_iterator first, const_iterator last) : std::wstring(first, last) {}
    string(const string&) = default;
    string& operator=(const string&) = default;
    virtual ~string() = default;

    static string decode(const std::string& bytes) { return bytes; }
    static std::string encode(const string& text);
    std::string str() const { return encode(*this); }
    operator std::string() const { return str(); }

    size_t find(const string& needle, size_t start = 0) const { return std::wstring::find(needle, start); }
    string substr(size_t start, size_t length = npos) const { return std::wstring::substr(start, length); }
    /// Of ASCII and of the letters in Diacritics.h.
    string lower() const;
    string upper() const;
    string strip(const string& characters = blanks) const { return lstrip(characters).rstrip(characters); }
    string lstrip(const string& characters = blanks) const;
    string rstrip(const string& characters = blanks) const;
    bool startswith(const string& prefix) const;
    bool endswith(const string& suffix) const;
    /// Every occurrence, from left to right. An empty `old` occurs nowhere.
    string replace(const string& old, const string& replacement) const;
    splitter split(const string& separator) const;

    // Templates, so that the standard's operators for wide strings are no better match. The operand is a wide or a byte
    // string, standard or zero-terminated.
    template <class Text>
    string& operator+=(const Text& text)
    {
        append(string(text));
        return *this;
    }
    template <class Text>
    string operator+(const Text& text) const
    {
        return string(*this) += text;
    }
    template <class Text>
    bool operator==(const Text& text) const
    {
        return compare(string(text)) == 0;
    }
    template <class Text>
    bool operator!=(const Text& text) const
    {
        return !(*this == text);
    }
    string operator*(unsigned count) const;
    string& operator*=(unsigned count) { return *this = *this * count; }

private:
    static constexpr auto blanks = L" \t\n\r\f\v";
};

/// A text with its separator.
class string::splitter {
public:
    splitter(std::wstring text, std::wstring separator) : text(std::move(text)), separator(std::move(separator)) {}

    /// Empty ones included. An empty separator leaves the text whole.
    std::vector<string> pieces() const;

private:
    std::wstring text, separator;
};

/// One word.
std::istream& operator>>(std::istream& stream, string& text);
std::ostream& operator<<(std::ostream& stream, const string& text);

namespace detail {

/// Whether a character occurs in a text.
template <class Text>
class contains {
public:
    explicit contains(const Text& text) : characters(text.begin(), text.end()) {}
    bool operator()(typename Text::value_type character) const { return characters.count(character) != 0; }

private:
    std::set<typename Text::value_type> characters;
};

} // namespace detail
} // namespace zu

// Through streams, a cast would end at the first blank.
namespace boost {

template <>
inline zu::string lexical_cast<zu::string, zu::string>(const zu::string& text)
{
    return text;
}

template <>
inline zu::string lexical_cast<zu::string, std::string>(const std::string& text)
{
    return text;
}

template <>
inline std::string lexical_cast<std::string, zu::string>(const zu::string& text)
{
    return text;
}

template <>
inline zu::string lexical_cast<zu::string, const char*>(const char* const& text)
{
    return text;
}

} // namespace boost
