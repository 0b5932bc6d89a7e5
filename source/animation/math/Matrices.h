#pragma once

#include "animation/math/Vectors.h"

#include <algorithm>

namespace DUD {

/// Column by column, as GL takes them: element (row, column) has the index column * Size + row. Identity at first.
template <int Size>
struct Matrix {
    static constexpr int size = Size;

    Matrix()
    {
        for (int i = 0; i < Size; ++i)
            elements[i * (Size + 1)] = 1;
    }

    /// The upper left block of a larger matrix, or a smaller one within the identity.
    template <int Other>
    void takeCorner(const Matrix<Other>& other)
    {
        constexpr int common = std::min(Size, Other);
        for (int column = 0; column < common; ++column)
            std::copy_n(other.elements + column * Other, common, elements + column * Size);
    }

    /// An element in storage order, not a column.
    float& operator[](int index) { return elements[index]; }
    const float& operator[](int index) const { return elements[index]; }
    float* operator&() { return elements; }
    const float* operator&() const { return elements; }

    float elements[Size * Size] = {};
};

struct mat3;
struct mat4;

struct mat2 : Matrix<2> {
    mat2() = default;
    mat2(float m0, float m1, float m2, float m3);
    mat2(const vec2& column0, const vec2& column1);
    explicit mat2(const mat3& m);
    explicit mat2(const mat4& m);
};

struct mat3 : Matrix<3> {
    mat3() = default;
    mat3(float m0, float m1, float m2, float m3, float m4, float m5, float m6, float m7, float m8);
    mat3(const vec3& column0, const vec3& column1, const vec3& column2);
    explicit mat3(const mat2& m);
    explicit mat3(const mat4& m);
};

/// The translation sits at 12, 13 and 14.
struct mat4 : Matrix<4> {
    mat4() = default;
    mat4(float m0, float m1, float m2, float m3, float m4, float m5, float m6, float m7, float m8, float m9, float m10,
         float m11, float m12, float m13, float m14, float m15);
    mat4(const vec4& column0, const vec4& column1, const vec4& column2, const vec4& column3);
    explicit mat4(const mat2& m);
    explicit mat4(const mat3& m);
};
static_assert(sizeof(mat4) == 64);

/// From -1 … 1 to 0 … 1 on every axis, and back.
extern const mat4 BiasMatrix, BiasMatrixInverse;

mat2 operator*(const mat2& a, const mat2& b);
mat3 operator*(const mat3& a, const mat3& b);
mat4 operator*(const mat4& a, const mat4& b);
vec2 operator*(const mat2& m, const vec2& v);
vec3 operator*(const mat3& m, const vec3& v);
vec4 operator*(const mat4& m, const vec4& v);

mat2 transpose(const mat2& m);
mat3 transpose(const mat3& m);
mat4 transpose(const mat4& m);

/// Of a singular matrix: infinities or worse.
mat2 inverse(const mat2& m);
mat3 inverse(const mat3& m);
mat4 inverse(const mat4& m);

/// Determinants of the elements with these indices, column by column.
float det2x2sub(const float* m, int a, int b, int c, int d);
float det3x3sub(const float* m, int p0, int p1, int p2, int p3, int p4, int p5, int p6, int p7, int p8);

mat4 translate(float x, float y, float z);
mat4 scale(float x, float y, float z);
/// Counter-clockwise about the axis.
mat4 rotate(float degrees, const vec3& axis);
mat4 look(const vec3& eye, const vec3& target, const vec3& up);
mat4 ortho(float left, float right, float bottom, float top, float near, float far);
mat4 perspective(float fovyDegrees, float aspect, float near, float far);

} // namespace DUD
