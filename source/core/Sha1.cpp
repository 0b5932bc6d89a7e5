/*
 * Computes SHA-1 through OpenSSL, either in one call or piece by piece, and writes digests as
 * hexadecimal text.
 */
#include "core/Sha1.h"

#include <openssl/evp.h>
#include <openssl/sha.h>

#include <stdexcept>

namespace sha1 {

void calc(const void* data, size_t size, unsigned char (&digest)[digestSize])
{
    SHA1(static_cast<const unsigned char*>(data), size, digest);
}

void toHexString(const unsigned char (&digest)[digestSize], char (&text)[hexSize])
{
    constexpr auto digits = "0123456789abcdef";
    char* out = text;
    // Each byte gives two digits, the high half first: 0x3f becomes "3f". The 20 bytes fill 40
    // places, and the zero takes the last.
    for (const unsigned char byte : digest) {
        *out++ = digits[byte >> 4];
        *out++ = digits[byte & 15];
    }
    *out = 0;
}

Digest::Digest() : context(EVP_MD_CTX_new(), EVP_MD_CTX_free)
{
    if (!context || !EVP_DigestInit(context.get(), EVP_sha1()))
        throw std::runtime_error("SHA-1 is not available");
}

void Digest::add(const void* data, size_t size)
{
    EVP_DigestUpdate(context.get(), data, size);
}

std::string Digest::finish()
{
    unsigned char digest[digestSize] = {};
    char text[hexSize];
    // The length isn't asked for, since a SHA-1 digest always has `digestSize` bytes.
    EVP_DigestFinal(context.get(), digest, nullptr);
    toHexString(digest, text);
    return text;
}

} // namespace sha1
