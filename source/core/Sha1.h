#pragma once

#include <cstddef>
#include <memory>
#include <string>

struct evp_md_ctx_st;

namespace sha1 {

constexpr size_t digestSize = 20;
constexpr size_t hexSize = 2 * digestSize + 1;

void calc(const void* data, size_t size, unsigned char (&digest)[digestSize]);
/// Lower-case digits and a closing zero.
void toHexString(const unsigned char (&digest)[digestSize], char (&text)[hexSize]);

/// For data that arrives in pieces.
class Digest {
public:
    Digest();
    void add(const void* data, size_t size);
    /// Lower-case digits. Nothing may be added afterwards.
    std::string finish();

private:
    std::unique_ptr<evp_md_ctx_st, void (*)(evp_md_ctx_st*)> context;
};

} // namespace sha1
