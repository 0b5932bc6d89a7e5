#include "core/Sha1.h"

#include <openssl/sha.h>

namespace sha1 {

void calc(const void* data, size_t size, unsigned char (&digest)[digestSize])
{
    SHA1(static_cast<const unsigned char*>(data), size, digest);
}

void toHexString(const unsigned char (&digest)[digestSize], char (&text)[hexSize])
{
    constexpr auto digits = "0123456789abcdef";
    char* out = text;
    for (const unsigned char byte : digest) {
        *out++ = digits[byte >> 4];
        *out++ = digits[byte & 15];
    }
    *out = 0;
}

} // namespace sha1
