/*
 * Does the matrix arithmetic of the player: products, transposes, inverses and the usual
 * transforms. Elements lie column by column, so row r of column c is at c * size + r, and vectors
 * stand to the right of a matrix. The operators for the three sizes share templates, while the
 * inverses divide a matrix of signed minors by the determinant. The transform builders write only
 * some elements and count on a new mat4 being the identity.
 */
#include "animation/math/Matrices.h"

#include <cmath>

namespace DUD {

namespace {

constexpr float pi = 3.1415927f;

// Row of a times column of b; for mat2, result[2] is a[0] * b[2] + a[2] * b[3]. Applied to a
// vector, the product works like b first and a afterwards. The sum goes into a separate result, so
// a and b may be the same matrix.
template <class M>
M product(const M& a, const M& b)
{
    constexpr int size = M::size;
    M result;
    for (int column = 0; column < size; ++column)
        for (int row = 0; row < size; ++row) {
            float sum = 0;
            for (int k = 0; k < size; ++k)
                sum += a[k * size + row] * b[column * size + k];
            result[column * size + row] = sum;
        }
    return result;
}

// Swaps the two indices: in a mat4, result[1] comes from m[4].
template <class M>
M transposed(const M& m)
{
    constexpr int size = M::size;
    M result;
    for (int column = 0; column < size; ++column)
        for (int row = 0; row < size; ++row)
            result[column * size + row] = m[row * size + column];
    return result;
}

// The matrix comes by value, so the caller's stays as it is. A divisor of 0, from a matrix that
// has no inverse, gives infinities or NaN and no error.
template <class M>
M divided(M m, float divisor)
{
    for (float& element : m.elements)
        element /= divisor;
    return m;
}

/// The determinant of what is left when a row and a column are struck out.
float minorOf(const mat4& m, int struckRow, int struckColumn)
{
    // Exactly nine places survive, collected column by column as det3x3sub wants them. Striking
    // row 0 and column 0 leaves 5, 6, 7, 9, 10, 11, 13, 14, 15.
    int left[9], count = 0;
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row)
            if (row != struckRow && column != struckColumn)
                left[count++] = column * 4 + row;
    return det3x3sub(m.elements, left[0], left[1], left[2], left[3], left[4], left[5], left[6], left[7], left[8]);
}

} // namespace

// Takes -1 to 1 into 0 to 1 on each axis: -1 * 0.5 + 0.5 is 0, and 1 * 0.5 + 0.5 is 1.
const mat4 BiasMatrix(0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 0.5f, 0, 0.5f, 0.5f, 0.5f, 1);
// The way back: 0 becomes -1, and 1 becomes 2 - 1 = 1.
const mat4 BiasMatrixInverse(2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 2, 0, -1, -1, -1, 1);

mat2::mat2(float m0, float m1, float m2, float m3)
{
    float values[] = {m0, m1, m2, m3};
    std::copy_n(values, 4, elements);
}

mat2::mat2(const vec2& a, const vec2& b) : mat2(a.x, a.y, b.x, b.y) {}

mat2::mat2(const mat3& m)
{
    takeCorner(m);
}

mat2::mat2(const mat4& m)
{
    takeCorner(m);
}

mat3::mat3(float m0, float m1, float m2, float m3, float m4, float m5, float m6, float m7, float m8)
{
    float values[] = {m0, m1, m2, m3, m4, m5, m6, m7, m8};
    std::copy_n(values, 9, elements);
}

mat3::mat3(const vec3& a, const vec3& b, const vec3& c) : mat3(a.x, a.y, a.z, b.x, b.y, b.z, c.x, c.y, c.z) {}

mat3::mat3(const mat2& m)
{
    takeCorner(m);
}

mat3::mat3(const mat4& m)
{
    takeCorner(m);
}

mat4::mat4(float m0, float m1, float m2, float m3, float m4, float m5, float m6, float m7, float m8, float m9,
           float m10, float m11, float m12, float m13, float m14, float m15)
{
    float values[] = {m0, m1, m2, m3, m4, m5, m6, m7, m8, m9, m10, m11, m12, m13, m14, m15};
    std::copy_n(values, 16, elements);
}

mat4::mat4(const vec4& a, const vec4& b, const vec4& c, const vec4& d)
    : mat4(a.x, a.y, a.z, a.w, b.x, b.y, b.z, b.w, c.x, c.y, c.z, c.w, d.x, d.y, d.z, d.w)
{
}

mat4::mat4(const mat2& m)
{
    takeCorner(m);
}

mat4::mat4(const mat3& m)
{
    takeCorner(m);
}

mat2 operator*(const mat2& a, const mat2& b)
{
    return product(a, b);
}

mat3 operator*(const mat3& a, const mat3& b)
{
    return product(a, b);
}

mat4 operator*(const mat4& a, const mat4& b)
{
    return product(a, b);
}

vec2 operator*(const mat2& m, const vec2& v)
{
    return {m[0] * v.x + m[2] * v.y, m[1] * v.x + m[3] * v.y};
}

vec3 operator*(const mat3& m, const vec3& v)
{
    // The elements of one row lie 3 apart, one in each column.
    auto row = [&](int r) { return m[r] * v.x + m[3 + r] * v.y + m[6 + r] * v.z; };
    return {row(0), row(1), row(2)};
}

vec4 operator*(const mat4& m, const vec4& v)
{
    auto row = [&](int r) { return m[r] * v.x + m[4 + r] * v.y + m[8 + r] * v.z + m[12 + r] * v.w; };
    return {row(0), row(1), row(2), row(3)};
}

mat2 transpose(const mat2& m)
{
    return transposed(m);
}

mat3 transpose(const mat3& m)
{
    return transposed(m);
}

mat4 transpose(const mat4& m)
{
    return transposed(m);
}

// Swaps the diagonal and negates the rest. With 2 and 4 on the diagonal the determinant is 8, and
// the result has 4 / 8 = 0.5 and 2 / 8 = 0.25.
mat2 inverse(const mat2& m)
{
    return divided(mat2(m[3], -m[1], -m[2], m[0]), m[0] * m[3] - m[2] * m[1]);
}

mat3 inverse(const mat3& m)
{
    auto det = [&](int a, int b, int c, int d) { return det2x2sub(m.elements, a, b, c, d); };
    // Signed minors, already transposed: the second element strikes row 0 and column 1 of m, which
    // leaves 1, 2, 7, 8. The first three serve again below, where row 0 of m times them gives the
    // determinant.
    mat3 adjugate(det(4, 5, 7, 8), -det(1, 2, 7, 8), det(1, 2, 4, 5), -det(3, 5, 6, 8), det(0, 2, 6, 8),
                  -det(0, 2, 3, 5), det(3, 4, 6, 7), -det(0, 1, 6, 7), det(0, 1, 3, 4));
    return divided(adjugate, m[0] * det(4, 5, 7, 8) - m[3] * det(1, 2, 7, 8) + m[6] * det(1, 2, 4, 5));
}

mat4 inverse(const mat4& m)
{
    float determinant =
        m[0] * minorOf(m, 0, 0) - m[4] * minorOf(m, 0, 1) + m[8] * minorOf(m, 0, 2) - m[12] * minorOf(m, 0, 3);
    mat4 adjugate;
    // Column and row change places in the call, which does the transposing: element 1 (column 0,
    // row 1) is the minor without row 0 and column 1, negated because 0 + 1 is odd.
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 4; ++row)
            adjugate[column * 4 + row] = ((row + column) % 2 ? -1 : 1) * minorOf(m, column, row);
    return divided(adjugate, determinant);
}

// The indices name places in m, the first column as a, b and the second as c, d, so any four
// elements of a larger matrix can be taken without copying.
float det2x2sub(const float* m, int a, int b, int c, int d)
{
    return m[a] * m[d] - m[c] * m[b];
}

// Expands along the first row, which is p0, p3, p6 because the places are listed by columns.
float det3x3sub(const float* m, int p0, int p1, int p2, int p3, int p4, int p5, int p6, int p7, int p8)
{
    return m[p0] * det2x2sub(m, p4, p5, p7, p8) - m[p3] * det2x2sub(m, p1, p2, p7, p8) +
           m[p6] * det2x2sub(m, p1, p2, p4, p5);
}

mat4 translate(float x, float y, float z)
{
    mat4 m;
    // The fourth column is multiplied by w, so points with w = 1 move and directions with w = 0 do
    // not.
    m[12] = x;
    m[13] = y;
    m[14] = z;
    return m;
}

mat4 scale(float x, float y, float z)
{
    mat4 m;
    m[0] = x;
    m[5] = y;
    m[10] = z;
    return m;
}

// Turns about an axis of any length but zero, since it is normalized first. For 90 degrees about
// z, s and t are 1: m[0] and m[5] become 0, m[1] becomes 1 and m[4] -1, so x turns towards y.
mat4 rotate(float degrees, const vec3& axis)
{
    float angle = degrees / 180 * pi;
    auto [x, y, z] = normalize(axis);
    auto t = float(1 - std::cos(double(angle))), s = float(std::sin(double(angle)));
    mat4 m;
    m[0] = (x * x - 1) * t + 1;
    m[1] = x * t * y + z * s;
    m[2] = x * t * z - y * s;
    m[4] = x * t * y - z * s;
    m[5] = (y * y - 1) * t + 1;
    m[6] = y * t * z + x * s;
    m[8] = x * t * z + y * s;
    m[9] = y * t * z - x * s;
    m[10] = (z * z - 1) * t + 1;
    return m;
}

mat4 look(const vec3& eye, const vec3& target, const vec3& up)
{
    // f points from the target back to the eye, so the view goes along negative z. With the eye at
    // (0, 0, 5) and the target at 0, the target lands at z = -5. u has length 1 already, as f and
    // s are perpendicular unit vectors. The direction up must not be parallel to f, or their cross
    // product is zero.
    vec3 f = normalize(eye - target), s = normalize(cross(up, f)), u = cross(f, s);
    return {s.x, u.x, f.x, 0, s.y, u.y, f.y, 0, s.z, u.z, f.z, 0, -dot(s, eye), -dot(u, eye), -dot(f, eye), 1};
}

// Maps the box to -1 to 1 on each axis; z = -near goes to -1 and z = -far to 1. With left 0 and
// right 800, x = 800 gives 2 - 1 = 1. Opposite sides must differ, or the divisions are by zero.
mat4 ortho(float left, float right, float bottom, float top, float near, float far)
{
    mat4 m;
    m[0] = 2 / (right - left);
    m[5] = 2 / (top - bottom);
    m[10] = -2 / (far - near);
    m[12] = -(right + left) / (right - left);
    m[13] = -(top + bottom) / (top - bottom);
    m[14] = -(far + near) / (far - near);
    return m;
}

mat4 perspective(float fovyDegrees, float aspect, float near, float far)
{
    // Half the angle, in radians: 90 degrees give a quarter of pi, and f becomes 1.
    float half = fovyDegrees * pi / 360;
    auto f = float(1 / std::tan(double(half)));
    mat4 m;
    m[0] = f / aspect;
    m[5] = f;
    m[10] = (near + far) / (near - far);
    // Makes w equal to -z, so that the later division by w shrinks what is far away. For near 1
    // and far 3, m[10] is -2 and m[14] is -3: z = -1 gives -1 / 1 = -1, and z = -3 gives 3 / 3 =
    // 1.
    m[11] = -1;
    m[14] = (near + near) * far / (near - far);
    // The identity's 1 has to go, or w would be 1 - z.
    m[15] = 0;
    return m;
}

} // namespace DUD
