#include "device/LoginMask.h"

#include <algorithm>

namespace zu {
namespace {

constexpr size_t lowerCase = 0, digits = 26, upperCase = 36, none = 64;

size_t slotOf(char byte)
{
    return byte >= 'a' && byte <= 'z'   ? lowerCase + size_t(byte - 'a')
           : byte >= '0' && byte <= '9' ? digits + size_t(byte - '0')
           : byte >= 'A' && byte <= 'Z' ? upperCase + size_t(byte - 'A')
                                        : none;
}

char characterOf(size_t slot)
{
    return char(slot < digits ? 'a' + slot : slot < upperCase ? '0' + (slot - digits) : 'A' + (slot - upperCase));
}

LoginMask standardMask()
{
    constexpr char signs[] = "q7Zm2XfK";
    LoginMask mask{{}, 5, 0x5A};
    // An odd factor gives each slot a code of its own.
    for (size_t slot = 0; slot < mask.codes.size(); slot++) {
        const size_t number = (slot * 37 + 11) % 64;
        mask.codes[slot] = {signs[number / 8], signs[number % 8]};
    }
    return mask;
}

/// Calls with each place of the text and its place when the columns stand one after the other.
template <class Move>
void walkColumns(size_t length, Move move)
{
    const size_t stride = LoginMask::current().stride;
    size_t next = 0;
    for (size_t column = 0; column < stride; column++)
        for (size_t place = column; place < length; place += stride)
            move(place, next++);
}

} // namespace

LoginMask& LoginMask::current()
{
    static LoginMask mask = standardMask();
    return mask;
}

std::string url_set_mask(const std::string& text)
{
    std::string substituted;
    for (const char byte : text) {
        const size_t slot = slotOf(byte);
        substituted += slot == none ? std::string(1, byte) : LoginMask::current().codes[slot];
    }
    return setUNewDad(substituted);
}

std::string getUNewMom(const std::string& masked)
{
    const auto& codes = LoginMask::current().codes;
    const std::string text = url_get_mask(masked);
    std::string restored;
    for (size_t place = 0; place < text.size();) {
        const auto code = std::find_if(codes.begin(), codes.end(), [&](const std::string& candidate) {
            return !candidate.empty() && text.compare(place, candidate.size(), candidate) == 0;
        });
        const bool isCode = code != codes.end();
        restored += isCode ? characterOf(size_t(code - codes.begin())) : text[place];
        place += isCode ? code->size() : 1;
    }
    return restored;
}

std::string setUNewDad(const std::string& text)
{
    std::string masked(text.size(), 0);
    walkColumns(text.size(), [&](size_t from, size_t to) { masked[to] = text[from] ^ LoginMask::current().maskByte; });
    return masked;
}

std::string url_get_mask(const std::string& masked)
{
    std::string text(masked.size(), 0);
    walkColumns(masked.size(),
                [&](size_t to, size_t from) { text[to] = masked[from] ^ LoginMask::current().maskByte; });
    return text;
}

} // namespace zu
