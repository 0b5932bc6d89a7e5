#pragma once

#include <cstddef>

// From RGBA to YUV 4:2:0 in studio range, for video encoders. Each block of 2 x 2 pixels takes the colour of its first.
// The conversions refuse an odd width or height, with a log line, and then write nothing.
//
// Offered to other books; the sample book doesn't use it.

size_t yuv420p_size(unsigned width, unsigned height);
size_t yuv420sp_size(unsigned width, unsigned height);

/// Planar: all Y, all U, all V.
[[nodiscard]] bool rgba8888_to_yuv420p(unsigned char* destination, const unsigned char* source, unsigned width,
                                       unsigned height);
/// Semi-planar: all Y, then U and V in turn.
[[nodiscard]] bool rgba8888_to_yuv420sp(unsigned char* destination, const unsigned char* source, unsigned width,
                                        unsigned height);
