/*
 * Holds colours as bytes or as floats and converts between them. Conversions from one type to
 * another are explicit, so a colour doesn't change its form unnoticed.
 */
#pragma once

#include <cstdint>

namespace pelio2d {

struct RgbColour {
    uint8_t r = 0, g = 0, b = 0;

    constexpr RgbColour() = default;
    constexpr RgbColour(uint8_t r, uint8_t g, uint8_t b) : r(r), g(g), b(b) {}

    constexpr bool operator==(const RgbColour& other) const { return r == other.r && g == other.g && b == other.b; }
};

// Transparent black by default, but opaque when made from an RgbColour without an alpha.
struct ByteColour {
    uint8_t r = 0, g = 0, b = 0, a = 0;

    constexpr ByteColour() = default;
    constexpr ByteColour(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : r(r), g(g), b(b), a(a) {}
    constexpr explicit ByteColour(RgbColour colour, uint8_t a = 255) : r(colour.r), g(colour.g), b(colour.b), a(a) {}

    constexpr bool operator==(const ByteColour& other) const
    {
        return r == other.r && g == other.g && b == other.b && a == other.a;
    }
};

constexpr ByteColour premultiplied(ByteColour colour)
{
    // Adding 127 rounds to the nearest: 200 at alpha 127 gives 25527 / 255 = 100, where plain
    // division would give 99. An alpha of 255 changes nothing. Applying it twice darkens the
    // colour twice.
    auto faded = [&](int part) { return uint8_t((part * colour.a + 127) / 255); };
    return {faded(colour.r), faded(colour.g), faded(colour.b), colour.a};
}

/// Each part from 0 to 1.
struct FloatColour {
    float r = 0, g = 0, b = 0, a = 0;

    constexpr FloatColour() = default;
    constexpr FloatColour(float r, float g, float b, float a) : r(r), g(g), b(b), a(a) {}
    constexpr explicit FloatColour(ByteColour colour)
        : r(colour.r / 255.f), g(colour.g / 255.f), b(colour.b / 255.f), a(colour.a / 255.f)
    {
    }
};

} // namespace pelio2d
