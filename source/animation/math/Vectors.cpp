/*
 * Vector arithmetic in single precision: lengths, directions, reflected and refracted rays, turns,
 * and conversion to and from 16-bit storage. Lengths, normalizing and refraction go through the
 * approximate inverse root and carry its error, while dot and length2 use plain products. Turning
 * about an axis borrows the rotation matrix from Matrices.h.
 */
#include "animation/math/Vectors.h"

#include "animation/math/Matrices.h"

#include <cmath>
#include <cstring>

namespace DUD {

namespace {

constexpr float pi = 3.1415927f;

template <class Vector>
Vector refracted(const Vector& incident, const Vector& normal, float eta)
{
    float d = dot(normal, incident);
    float k = 1 - eta * eta * (1 - d * d);
    // A negative k means total reflection: with eta 1.5 and d = -0.5, k is 1 - 2.25 * 0.75 =
    // -0.6875.
    if (k < 0)
        return {};
    return eta * incident - float(double(eta * d) + 1.0 / fast_invSqrt(k)) * normal;
}

int16_t stored(float value)
{
    // The step through int32_t lets values beyond 16 bits wrap: 40000 becomes -25536.
    return int16_t(int32_t(value));
}

} // namespace

float fast_invSqrt(float x)
{
    int32_t bits;
    std::memcpy(&bits, &x, sizeof(bits));
    // Halving and negating the exponent gives a first guess, which one Newton step refines: for 4,
    // 0.4831 becomes 0.4992, where the exact root gives 0.5.
    bits = 0x5f3759df - (bits >> 1);
    float y;
    std::memcpy(&y, &bits, sizeof(y));
    return y * (1.5f - (0.5f * x) * y * y);
}

float dot(const vec2& a, const vec2& b)
{
    return a.x * b.x + a.y * b.y;
}

float dot(const vec3& a, const vec3& b)
{
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

float length2(const vec2& v)
{
    return dot(v, v);
}

float length2(const vec3& v)
{
    return dot(v, v);
}

float length(const vec2& v)
{
    // For a zero vector the inverse root is finite, about 2e19, so the result is nearly 0 and
    // nothing divides by zero.
    return 1 / fast_invSqrt(dot(v, v));
}

float length(const vec3& v)
{
    return 1 / fast_invSqrt(dot(v, v));
}

vec2 normalize(const vec2& v)
{
    return v * fast_invSqrt(dot(v, v));
}

vec3 normalize(const vec3& v)
{
    return v * fast_invSqrt(dot(v, v));
}

vec2 mix(const vec2& a, const vec2& b, float t)
{
    return a * (1 - t) + b * t;
}

vec3 mix(const vec3& a, const vec3& b, float t)
{
    return a * (1 - t) + b * t;
}

vec2 reflect(const vec2& incident, const vec2& normal)
{
    // The normal must have length 1: (1, -1) against (0, 1) then gives (1, 1).
    return incident - 2 * dot(normal, incident) * normal;
}

vec3 reflect(const vec3& incident, const vec3& normal)
{
    return incident - 2 * dot(normal, incident) * normal;
}

vec2 refract(const vec2& incident, const vec2& normal, float eta)
{
    return refracted(incident, normal, eta);
}

vec3 refract(const vec3& incident, const vec3& normal, float eta)
{
    return refracted(incident, normal, eta);
}

vec3 cross(const vec3& a, const vec3& b)
{
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

vec2 perpen(const vec2& v)
{
    return {-v.y, v.x};
}

vec2 rotate(const vec2& v, float degrees)
{
    float angle = degrees / 180 * pi;
    auto c = float(std::cos(double(angle))), s = float(std::sin(double(angle)));
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

vec3 rotate(const vec3& v, float degrees, const vec3& axis)
{
    vec4 turned = rotate(degrees, axis) * vec4(v, 1);
    return {turned.x, turned.y, turned.z};
}

vec2 sVec2toVec2(const sVec2& v)
{
    return vec2(v.x, v.y);
}

vec4 sVec4toVec4(const sVec4& v)
{
    return vec4(v.x, v.y, v.z, v.w);
}

sVec2 vec2tosVec2(const vec2& v)
{
    return {stored(v.x), stored(v.y)};
}

sVec4 vec4tosVec4(const vec4& v)
{
    return {stored(v.x), stored(v.y), stored(v.z), stored(v.w)};
}

RGBA premultiply(const RGBA& colour)
{
    // The product is an int, so it doesn't wrap at 8 bits. The quotient is cut, not rounded: 200
    // at alpha 128 gives 100.39, hence 100.
    auto channel = [&](uint8_t value) { return uint8_t(float(value * colour.a) / 255.0); };
    return {channel(colour.r), channel(colour.g), channel(colour.b), colour.a};
}

} // namespace DUD
