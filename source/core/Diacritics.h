#pragma once

#include <map>
#include <string>

/// Turns Central European text into plain ASCII keys, and changes the case of its letters.
///
/// The tables know the no-break space and the 38 pairs of Latin-2 letters that are an ASCII letter with marks; "ł", "đ"
/// and "ß" are not among them. Every operation exists for UTF-8 and for wide text. The free functions are thread-safe.
///
/// Offered to other books; the sample book doesn't use it.
namespace diacritics {

/// What both forms share. `Letter` is the type of one character.
template <class Letter>
class LetterTables {
public:
    /// A key that a table has already keeps its value.
    void insert(const Letter& letter, const Letter& folded) { folds.emplace(letter, folded); }
    void insert(const Letter& small, const Letter& folded, const Letter& capital)
    {
        insert(small, folded);
        capitals.emplace(small, capital);
        smalls.emplace(capital, small);
    }

protected:
    std::map<Letter, Letter> folds, capitals, smalls;
};

/// For UTF-8. All but `get` and `spacesToDashes` throw `std::runtime_error` for a broken character.
class Diacritics_t : public LetterTables<std::string> {
public:
    Diacritics_t();

    /// The fold of one character. Without one, a single byte stays and anything longer gives the empty string.
    std::string get(const std::string& letter) const;
    /// Keeps letters, digits, dashes and blanks. Other ASCII becomes a space, and the rest is dropped.
    std::string fold(const std::string& text) const;
    /// Each run of blanks and dashes becomes one dash; those at the ends go.
    std::string spacesToDashes(const std::string& text) const;
    std::string lower(const std::string& text) const;
    std::string upper(const std::string& text) const;
    /// "Žluťoučký kůň, 2x!" gives "zlutoucky-kun-2x".
    std::string normalize(const std::string& text) const { return lower(spacesToDashes(fold(text))); }
};

/// For one code point a wide character. Accepts any text.
class DiacriticsUnicode_t : public LetterTables<wchar_t> {
public:
    DiacriticsUnicode_t();

    /// 0 without a fold.
    wchar_t get(wchar_t letter) const;
    /// Unlike the UTF-8 form, it drops ASCII punctuation.
    std::wstring fold(const std::wstring& text) const;
    std::wstring spacesToDashes(const std::wstring& text) const;
    std::wstring lower(const std::wstring& text) const;
    std::wstring upper(const std::wstring& text) const;
    std::wstring normalize(const std::wstring& text) const { return lower(spacesToDashes(fold(text))); }
};

std::string fold(const std::string& text);
std::string spacesToDashes(const std::string& text);
std::string lower(const std::string& text);
std::string upper(const std::string& text);
std::string normalize(const std::string& text);

std::wstring fold(const std::wstring& text);
std::wstring spacesToDashes(const std::wstring& text);
std::wstring lower(const std::wstring& text);
std::wstring upper(const std::wstring& text);
std::wstring normalize(const std::wstring& text);

} // namespace diacritics

/// Does nothing: the symbol shows that this code is linked in.
extern "C" void libdiacritics_present();
