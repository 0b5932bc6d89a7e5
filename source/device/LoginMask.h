#pragma once

#include <array>
#include <cstddef>
#include <string>

namespace zu {

/// A reversible mask for the login. It hides a text from a glance and protects nothing: encryption does that.
///
/// A letter or digit becomes the code of its slot, other bytes stay. Then the text is read column by column, and each
/// byte is combined with the mask byte.
struct LoginMask {
    /// For a to z, 0 to 9, A to Z; the last two are spare. Distinct, of one length, of letters and digits only.
    std::array<std::string, 64> codes;
    size_t stride;
    char maskByte;

    /// The mask in force. Change it before the first login is kept: texts are unmasked with what masked them.
    static LoginMask& current();
};

/// Masks a text.
std::string url_set_mask(const std::string& text);
/// Unmasks what `url_set_mask` gave.
std::string getUNewMom(const std::string& masked);
/// The second half of masking: the columns and the mask byte, without the codes.
std::string setUNewDad(const std::string& text);
/// Undoes `setUNewDad` alone. What `url_set_mask` gave keeps its codes.
std::string url_get_mask(const std::string& masked);

} // namespace zu
