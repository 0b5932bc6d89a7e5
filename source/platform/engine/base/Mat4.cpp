/*
 * Builds, combines, applies and inverts transforms. Throughout, the element at a row and column is
 * m[column * 4 + row], so the factory methods list their numbers column by column. Products and
 * inverses are built in a separate result, which lets a caller assign them back to an operand.
 */
#include "platform/engine/base/Mat4.h"

#include <utility>

namespace pelio2d {

const Mat4 Mat4::identity;

Mat4 Mat4::translation(float x, float y, float z)
{
    return {{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, 1}};
}

Mat4 Mat4::scaling(float x, float y, float z)
{
    return {{x, 0, 0, 0, 0, y, 0, 0, 0, 0, z, 0, 0, 0, 0, 1}};
}

Mat4 Mat4::rotation(float degrees)
{
    const float angle = degrees * float(M_PI / 180);
    const float c = std::cos(angle), s = std::sin(angle);
    // The first column is where the x axis goes: at 90 degrees (1, 0) lands on about (0, -1),
    // which is clockwise with y pointing up.
    return {{c, -s, 0, 0, s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}};
}

Mat4 Mat4::operator*(const Mat4& other) const
{
    Mat4 result;
    for (int column = 0; column < 4; ++column) {
        // Each column of the product is this matrix applied to the same column of `other`.
        const float* factors = other.m + column * 4;
        for (int row = 0; row < 4; ++row)
            result.m[column * 4 + row] =
                m[row] * factors[0] + m[4 + row] * factors[1] + m[8 + row] * factors[2] + m[12 + row] * factors[3];
    }
    return result;
}

Vec2 Mat4::transform(Vec2 point) const
{
    // Takes z as 0 and w as 1 and skips the division, so it suits affine matrices, not
    // perspective.
    return {m[0] * point.x + m[4] * point.y + m[12], m[1] * point.x + m[5] * point.y + m[13]};
}

Vec3 Mat4::transform(Vec3 p) const
{
    const float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
    const Vec3 result(m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                      m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]);
    // A w of 0 has no finite point; the undivided result is returned instead of infinities.
    return w == 1 || w == 0 ? result : result * (1 / w);
}

Rect Mat4::transform(const Rect& rect) const
{
    const Vec2 corners[] = {transform(rect.bottomLeft()), transform(rect.bottomRight()), transform(rect.topLeft()),
                            transform(rect.topRight())};
    // Starts from a real corner, because a start from (0, 0) would stretch the box to the origin.
    // A unit square turned by 45 degrees gets a box about 1.41 wide.
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2& corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return {low, Size(high - low)};
}

// Gauss-Jordan with pivots, in double: the projections that pass here mix lengths of very different size.
Mat4 Mat4::inverse() const
{
    // The left half holds the matrix, the right half the identity. The row steps that turn the
    // left into the identity turn the right into the inverse.
    double rows[4][8];
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column) {
            rows[row][column] = m[column * 4 + row];
            rows[row][4 + column] = row == column;
        }

    for (int column = 0; column < 4; ++column) {
        int pivot = column;
        for (int row = column + 1; row < 4; ++row)
            if (std::abs(rows[row][column]) > std::abs(rows[pivot][column]))
                pivot = row;
        // The largest candidate is 0, so the whole rest of the column is: an x scale of 0 ends
        // here in the first round.
        if (rows[pivot][column] == 0)
            return identity;
        std::swap(rows[pivot], rows[column]);

        const double divisor = rows[column][column];
        for (double& value : rows[column])
            value /= divisor;
        for (int row = 0; row < 4; ++row) {
            // Copied first, since the loop below overwrites this very element. The pivot row is
            // skipped, or it would subtract itself to zero.
            const double factor = rows[row][column];
            for (int i = 0; row != column && i < 8; ++i)
                rows[row][i] -= factor * rows[column][i];
        }
    }

    Mat4 result;
    for (int row = 0; row < 4; ++row)
        for (int column = 0; column < 4; ++column)
            result.m[column * 4 + row] = float(rows[row][4 + column]);
    return result;
}

} // namespace pelio2d
