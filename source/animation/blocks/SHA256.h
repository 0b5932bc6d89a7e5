#pragma once

#include <cstdint>
#include <memory>
#include <string>

struct evp_md_ctx_st;

/// SHA-256 of bytes that come piece by piece. Asking for the digest disturbs nothing: more bytes may follow.
class SHA256 {
public:
    SHA256();

    void reset();
    void add(const void* data, uint32_t length);
    /// 64 lower-case hexadecimal digits.
    std::string getHash() const;
    void getHash(unsigned char (&digest)[32]) const;

    /// The digest of these bytes alone.
    std::string operator()(const void* data, uint32_t length);
    std::string operator()(const std::string& text);

private:
    struct Free {
        void operator()(evp_md_ctx_st* context) const;
    };
    std::unique_ptr<evp_md_ctx_st, Free> _state;
};
