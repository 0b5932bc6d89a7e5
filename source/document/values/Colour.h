#pragma once

#include <type_traits>

namespace Folio::Core {

/// Red, green, blue and alpha, each from 0 to `FullAlpha`. A new one holds nothing sensible until it is assigned.
///
/// Bytes that grow past 255 wrap round; pages are tuned to it.
template <typename T, int FullAlpha>
class Colour {
public:
    Colour() = default;
    Colour(T red, T green, T blue, T alpha) : red(red), green(green), blue(blue), alpha(alpha) {}

    bool operator==(const Colour& other) const
    {
        return red == other.red && green == other.green && blue == other.blue && alpha == other.alpha;
    }
    bool operator!=(const Colour& other) const { return !(*this == other); }

    Colour operator+(const Colour& other) const
    {
        return Colour(static_cast<T>(red + other.red), static_cast<T>(green + other.green),
                      static_cast<T>(blue + other.blue), static_cast<T>(alpha + other.alpha));
    }
    Colour operator*(float factor) const
    {
        return Colour(Scaled(red, factor), Scaled(green, factor), Scaled(blue, factor), Scaled(alpha, factor));
    }
    Colour& operator*=(float factor) { return *this = *this * factor; }

    operator T*() { return &red; }
    operator const T*() const { return &red; }

    T red;
    T green;
    T blue;
    T alpha;

private:
    static T Scaled(T channel, float factor)
    {
        const float value = channel * factor;
        if constexpr (std::is_integral_v<T>)
            return value > 0 ? static_cast<T>(static_cast<unsigned int>(value < 4e9f ? value : 4e9f)) : 0;
        else
            return value;
    }
};

using Colourb = Colour<unsigned char, 255>;
using Colourf = Colour<float, 1>;

} // namespace Folio::Core
