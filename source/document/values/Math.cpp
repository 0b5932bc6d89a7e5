#include "document/values/Math.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace Folio::Core::Math {

bool IsZero(float value)
{
    return std::fabs(value) < 0.0001f;
}
bool AreEqual(float a, float b)
{
    return IsZero(b - a);
}
float AbsoluteValue(float value)
{
    return std::fabs(value);
}

// Some functions go through double precision, so that positions are the same to the last bit on every device.
float Cos(float angle)
{
    return std::cos(angle);
}
float ACos(float value)
{
    return static_cast<float>(std::acos(static_cast<double>(value)));
}
float Sin(float angle)
{
    return static_cast<float>(std::sin(static_cast<double>(angle)));
}
float ASin(float value)
{
    return std::asin(value);
}
float Tan(float angle)
{
    return std::tan(angle);
}
float ATan2(float y, float x)
{
    return std::atan2(y, x);
}
float RadiansToDegrees(float angle)
{
    return angle * 57.2957764f;
}
float DegreesToRadians(float angle)
{
    return angle * 0.0174532924f;
}
float NormaliseAngle(float angle)
{
    return std::fmod(angle, 6.28318548f);
}
float SquareRoot(float value)
{
    return std::sqrt(value);
}

int Round(float value)
{
    return RealToInteger(value > 0 ? value + 0.5f : value - 0.5f);
}
int RoundUp(float value)
{
    return RealToInteger(std::ceil(value));
}
int RoundDown(float value)
{
    return RealToInteger(std::floor(value));
}
int RealToInteger(float value)
{
    // Well below the largest int, so that the sum of a few results still fits.
    constexpr float limit = 1 << 29;
    return std::isnan(value) ? 0 : static_cast<int>(std::clamp(value, -limit, limit));
}

float LimitLength(float length)
{
    constexpr float longest = 1 << 24;
    return std::clamp(length, -longest, longest);
}

int ToPowerOfTwo(int number)
{
    const auto bits = static_cast<unsigned int>(number);
    if ((bits & (bits - 1)) == 0)
        return number;
    const int highest = 31 - __builtin_clz(bits);
    return static_cast<int>(1u << (highest == 31 ? highest : highest + 1));
}

int HexToDecimal(char digit)
{
    if (digit >= '0' && digit <= '9')
        return digit - '0';
    if (digit >= 'a' && digit <= 'f')
        return digit - 'a' + 10;
    if (digit >= 'A' && digit <= 'F')
        return digit - 'A' + 10;
    return -1;
}

float RandomReal(float max_value)
{
    // The draw of 31 bits can round up to 2^31 as a float, and the maximum itself is outside.
    const float share = static_cast<float>(lrand48()) / 2147483648.0f;
    return (share < 1 ? share : std::nextafter(1.0f, 0.0f)) * max_value;
}
int RandomInteger(int max_value)
{
    return static_cast<int>(lrand48() % max_value);
}
bool RandomBool()
{
    return RandomInteger(2) == 1;
}

} // namespace Folio::Core::Math
