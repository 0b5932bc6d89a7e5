/*
 * Computes SHA-256 digests through OpenSSL's EVP interface, with one context that `reset` starts
 * and `add` feeds.
 */
#include "animation/blocks/SHA256.h"

#include <openssl/evp.h>

void SHA256::Free::operator()(evp_md_ctx_st* context) const
{
    EVP_MD_CTX_free(context);
}

SHA256::SHA256() : _state(EVP_MD_CTX_new())
{
    reset();
}

void SHA256::reset()
{
    EVP_DigestInit_ex(_state.get(), EVP_sha256(), nullptr);
}

void SHA256::add(const void* data, uint32_t length)
{
    EVP_DigestUpdate(_state.get(), data, length);
}

void SHA256::getHash(unsigned char (&digest)[32]) const
{
    // Finishing ends a context, so a copy is finished and the running one can take more bytes.
    std::unique_ptr<evp_md_ctx_st, Free> copy(EVP_MD_CTX_new());
    EVP_MD_CTX_copy_ex(copy.get(), _state.get());
    EVP_DigestFinal_ex(copy.get(), digest, nullptr);
}

std::string SHA256::getHash() const
{
    unsigned char digest[32];
    getHash(digest);
    std::string text;
    // High half first: 0xA7 becomes "a7".
    for (unsigned char byte : digest)
        for (int half : {byte >> 4, byte & 15})
            text += "0123456789abcdef"[half];
    return text;
}

std::string SHA256::operator()(const void* data, uint32_t length)
{
    // Drops what `add` has gathered so far.
    reset();
    add(data, length);
    return getHash();
}

std::string SHA256::operator()(const std::string& text)
{
    return (*this)(text.data(), uint32_t(text.size()));
}
