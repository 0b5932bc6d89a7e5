#pragma once

#include <cstdint>

/// The animation player's own small mathematics: single precision, laid out as GL reads it.
///
/// The player uses a part of it. The rest, here and in Matrices.h, is offered to other books.
namespace DUD {

struct vec2 {
    vec2() = default;
    vec2(float x, float y) : x(x), y(y) {}
    float x = 0, y = 0;
};

struct vec3 {
    vec3() = default;
    vec3(float x, float y, float z) : x(x), y(y), z(z) {}
    float x = 0, y = 0, z = 0;
};

struct vec4 {
    vec4() = default;
    vec4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
    vec4(const vec3& v, float w) : x(v.x), y(v.y), z(v.z), w(w) {}
    float* operator&() { return &x; }
    const float* operator&() const { return &x; }
    float x = 0, y = 0, z = 0, w = 0;
};

/// As points are stored in animation files.
struct sVec2 {
    sVec2() = default;
    sVec2(int16_t x, int16_t y) : x(x), y(y) {}
    int16_t x = 0, y = 0;
};
static_assert(sizeof(sVec2) == 4);

struct sVec4 {
    sVec4(int16_t x, int16_t y, int16_t z, int16_t w) : x(x), y(y), z(z), w(w) {}
    int16_t x, y, z, w;
};

struct RGBA {
    RGBA() = default;
    RGBA(uint8_t r, uint8_t g, uint8_t b, uint8_t a) : r(r), g(g), b(b), a(a) {}
    uint8_t r = 0, g = 0, b = 0, a = 0;
};
static_assert(sizeof(RGBA) == 4);

inline vec2 operator+(const vec2& a, const vec2& b)
{
    return {a.x + b.x, a.y + b.y};
}
inline vec3 operator+(const vec3& a, const vec3& b)
{
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
inline vec2 operator-(const vec2& a, const vec2& b)
{
    return {a.x - b.x, a.y - b.y};
}
inline vec3 operator-(const vec3& a, const vec3& b)
{
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
inline vec2 operator*(const vec2& v, float factor)
{
    return {v.x * factor, v.y * factor};
}
inline vec3 operator*(const vec3& v, float factor)
{
    return {v.x * factor, v.y * factor, v.z * factor};
}
inline vec2 operator*(float factor, const vec2& v)
{
    return v * factor;
}
inline vec3 operator*(float factor, const vec3& v)
{
    return v * factor;
}

/// 1 / sqrt(x), off by less than 0.18 % for positive numbers. Lengths below are as exact as this is.
float fast_invSqrt(float x);

float dot(const vec2& a, const vec2& b);
float dot(const vec3& a, const vec3& b);
float length2(const vec2& v);
float length2(const vec3& v);
float length(const vec2& v);
float length(const vec3& v);
vec2 normalize(const vec2& v);
vec3 normalize(const vec3& v);
vec2 mix(const vec2& a, const vec2& b, float t);
vec3 mix(const vec3& a, const vec3& b, float t);
vec2 reflect(const vec2& incident, const vec2& normal);
vec3 reflect(const vec3& incident, const vec3& normal);
/// The zero vector when nothing gets through.
vec2 refract(const vec2& incident, const vec2& normal, float eta);
vec3 refract(const vec3& incident, const vec3& normal, float eta);
vec3 cross(const vec3& a, const vec3& b);
/// Turned a quarter counter-clockwise.
vec2 perpen(const vec2& v);
/// Counter-clockwise.
vec2 rotate(const vec2& v, float degrees);
vec3 rotate(const vec3& v, float degrees, const vec3& axis);

vec2 sVec2toVec2(const sVec2& v);
vec4 sVec4toVec4(const sVec4& v);
/// Towards zero, then the low 16 bits.
sVec2 vec2tosVec2(const vec2& v);
sVec4 vec4tosVec4(const vec4& v);

/// Rounds a little differently from how files' palettes are multiplied when they are read.
RGBA premultiply(const RGBA& colour);

} // namespace DUD
