#pragma once

#include <cstddef>

namespace sha1 {

constexpr size_t digestSize = 20;
constexpr size_t hexSize = 2 * digestSize + 1;

void calc(const void* data, size_t size, unsigned char (&digest)[digestSize]);
/// Lower-case digits and a closing zero.
void toHexString(const unsigned char (&digest)[digestSize], char (&text)[hexSize]);

} // namespace sha1
