#pragma once

/// Numeric functions with fixed rules for zero and for the way to integers, so that layouts come out the same
/// everywhere. Angles are radians unless a name says otherwise.
namespace Folio::Core::Math {

template <typename T>
T Min(T a, T b)
{
    return a < b ? a : b;
}

template <typename T>
T Max(T a, T b)
{
    return a > b ? a : b;
}

/// The minimum wins over a maximum below it.
template <typename T>
T Clamp(T value, T minimum, T maximum)
{
    return value < minimum ? minimum : value > maximum ? maximum : value;
}

template <typename T>
T ClampUpper(T value, T maximum)
{
    return Min(value, maximum);
}

template <typename T>
T ClampLower(T value, T minimum)
{
    return Max(value, minimum);
}

bool IsZero(float value);
bool AreEqual(float a, float b);
float AbsoluteValue(float value);

float Cos(float angle);
float ACos(float value);
float Sin(float angle);
float ASin(float value);
float Tan(float angle);
float ATan2(float y, float x);
float RadiansToDegrees(float angle);
float DegreesToRadians(float angle);
/// The remainder of whole turns, with the sign of `angle`.
float NormaliseAngle(float angle);
float SquareRoot(float value);

/// Halves go away from zero.
int Round(float value);
int RoundUp(float value);
int RoundDown(float value);
/// Towards zero. What is too large for pixel arithmetic is clamped, and NaN is 0.
int RealToInteger(float value);

/// Ends lengths at 2^24 pixels, in both directions. Layout and drawing add and multiply them, and without an end the
/// sum of two would be infinite. Floats skip whole pixels from there on.
float LimitLength(float length);

int ToPowerOfTwo(int number);
/// -1 for what is not a hexadecimal digit.
int HexToDecimal(char digit);

/// In [0, max_value).
float RandomReal(float max_value);
int RandomInteger(int max_value);
bool RandomBool();

} // namespace Folio::Core::Math
