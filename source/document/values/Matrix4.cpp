/*
 * Builds, combines and inverts 4 x 4 transforms. The factories write their matrices as rows, the
 * way they look on paper, and SetRows spreads these over the storage, which decides the real
 * layout. Products go through the row and column views, while scaling by a factor and Invert work
 * on the sixteen components as one flat array, column after column. The definitions live here, so
 * the instantiation at the end is what other sources link against.
 */
#include "document/values/Matrix4.h"

#include <algorithm>

namespace Folio::Core {

namespace {

// Cosine and sine of an angle in degrees. The factories unpack it by position, so the order of the
// two members matters.
struct Turn {
    explicit Turn(float degrees)
        : cosine(Math::Cos(Math::DegreesToRadians(degrees))), sine(Math::Sin(Math::DegreesToRadians(degrees)))
    {
    }

    float cosine;
    float sine;
};

} // namespace

template <typename Component, class Storage>
const Matrix4<Component, Storage>& Matrix4<Component, Storage>::Identity()
{
    static const Matrix4 identity = Diag(1, 1, 1, 1);
    return identity;
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::Diag(Component a, Component b, Component c, Component d)
{
    return FromRows({a, 0, 0, 0}, {0, b, 0, 0}, {0, 0, c, 0}, {0, 0, 0, d});
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::FromRows(const Vector& r0, const Vector& r1, const Vector& r2,
                                                                  const Vector& r3)
{
    Matrix4 matrix;
    matrix.SetRows(r0, r1, r2, r3);
    return matrix;
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::FromColumns(const Vector& c0, const Vector& c1,
                                                                     const Vector& c2, const Vector& c3)
{
    Matrix4 matrix;
    matrix.SetColumns(c0, c1, c2, c3);
    return matrix;
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::Translate(Component x, Component y, Component z)
{
    return FromRows({1, 0, 0, x}, {0, 1, 0, y}, {0, 0, 1, z}, {0, 0, 0, 1});
}

// Turns about any axis through the origin; the axis is normalised first, so its length doesn't
// matter. For the axis (0, 0, 1) the terms with x and y vanish and the result is that of RotateZ.
template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::Rotate(const Vector3<Component>& axis, Component angle)
{
    const auto [cosine, sine] = Turn(angle);
    const Component rest = 1 - cosine;
    const Vector3<Component> unit = axis.Normalise();
    const Component x = unit.x, y = unit.y, z = unit.z;
    return FromRows({x * x * rest + cosine, x * y * rest - z * sine, x * z * rest + y * sine, 0},
                    {y * x * rest + z * sine, y * y * rest + cosine, y * z * rest - x * sine, 0},
                    {z * x * rest - y * sine, z * y * rest + x * sine, z * z * rest + cosine, 0}, {0, 0, 0, 1});
}

// A positive angle turns y towards z: 90 degrees take (0, 1, 0) to (0, 0, 1).
template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::RotateX(Component angle)
{
    const auto [cosine, sine] = Turn(angle);
    return FromRows({1, 0, 0, 0}, {0, cosine, -sine, 0}, {0, sine, cosine, 0}, {0, 0, 0, 1});
}

// Here the minus sign is in the lower row, because a positive angle turns z towards x.
template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::RotateY(Component angle)
{
    const auto [cosine, sine] = Turn(angle);
    return FromRows({cosine, 0, sine, 0}, {0, 1, 0, 0}, {-sine, 0, cosine, 0}, {0, 0, 0, 1});
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::RotateZ(Component angle)
{
    const auto [cosine, sine] = Turn(angle);
    return FromRows({cosine, -sine, 0, 0}, {sine, cosine, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1});
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::Skew(Component angle_x, Component angle_y)
{
    // The tangent is how far a point moves for each unit along the other axis: with angle_x at 45
    // degrees, (10, 0) goes to about (10, 10).
    const Component down = Math::Tan(Math::DegreesToRadians(angle_x));
    const Component right = Math::Tan(Math::DegreesToRadians(angle_y));
    return FromRows({1, right, 0, 0}, {down, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1});
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::ProjectOrtho(Component left, Component right, Component bottom,
                                                                      Component top, Component near, Component far)
{
    const Component width = right - left, height = top - bottom, depth = far - near;
    // Each range is mapped to -1 to 1. For left 0 and right 800, x becomes x / 400 - 1. A bottom
    // greater than top flips y, but no range may be empty, since its extent is a divisor.
    return FromRows({2 / width, 0, 0, -(right + left) / width}, {0, 2 / height, 0, -(top + bottom) / height},
                    {0, 0, 2 / depth, -(far + near) / depth}, {0, 0, 0, 1});
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::ProjectPerspective(Component left, Component right,
                                                                            Component bottom, Component top,
                                                                            Component near, Component far)
{
    const Component width = right - left, height = top - bottom, depth = far - near;
    // The last row puts -z into w, and dividing by w makes distant things small. The view is along
    // negative z, with near and far as positive distances: for 1 and 3, z = -1 gives -1 / 1 = -1
    // and z = -3 gives 3 / 3 = 1.
    return FromRows({2 * near / width, 0, (right + left) / width, 0},
                    {0, 2 * near / height, (top + bottom) / height, 0},
                    {0, 0, -(far + near) / depth, -2 * far * near / depth}, {0, 0, -1, 0});
}

template <typename Component, class Storage>
void Matrix4<Component, Storage>::SetRows(const Vector& r0, const Vector& r1, const Vector& r2, const Vector& r3)
{
    const auto rows = storage.Rows();
    // With columns in storage, each assignment goes through a handle that writes one component
    // into each of the four vectors.
    rows[0] = r0;
    rows[1] = r1;
    rows[2] = r2;
    rows[3] = r3;
}

template <typename Component, class Storage>
void Matrix4<Component, Storage>::SetColumns(const Vector& c0, const Vector& c1, const Vector& c2, const Vector& c3)
{
    const auto columns = storage.Columns();
    columns[0] = c0;
    columns[1] = c1;
    columns[2] = c2;
    columns[3] = c3;
}

template <typename Component, class Storage>
Matrix4<Component, Storage> Matrix4<Component, Storage>::operator*(const Matrix4& other) const
{
    const auto columns = other.storage.Columns();
    // Each column of the product is this matrix applied to that column of the other. The result is
    // a new matrix, so a matrix can be multiplied by itself.
    return FromColumns(*this * columns[0], *this * columns[1], *this * columns[2], *this * columns[3]);
}

template <typename Component, class Storage>
Vector4<Component> Matrix4<Component, Storage>::operator*(const Vector& vector) const
{
    const auto rows = storage.Rows();
    // A row has to be gathered into a vector of its own before it can be multiplied.
    const auto dot = [&](int row) { return Vector(rows[row]).DotProduct(vector); };
    return {dot(0), dot(1), dot(2), dot(3)};
}

template <typename Component, class Storage>
Matrix4<Component, Storage>& Matrix4<Component, Storage>::operator*=(Component factor)
{
    // Relies on the four vectors lying one after another without gaps.
    Component* const elements = *this;
    std::for_each_n(elements, 16, [factor](Component& element) { element *= factor; });
    return *this;
}

// Divides the adjugate by the determinant. For a scale by 2 in x, y and z the determinant is 8 and
// the first cofactor 2 * 2 * 1 = 4, so the first component becomes 0.5. The work is done in a
// separate matrix, which leaves this one untouched when there is no inverse.
template <typename Component, class Storage>
bool Matrix4<Component, Storage>::Invert()
{
    const Component* const m = *this;
    // Maps 0 to 2 onto the indices that are left: without 1 they are 0, 2 and 3.
    const auto without = [](int skipped, int i) { return i < skipped ? i : i + 1; };
    // The determinant of what remains without one column and one row, with the sign of its place.
    const auto cofactor = [&](int column, int row) {
        const auto at = [&](int c, int r) { return m[4 * without(column, c) + without(row, r)]; };
        const Component minor = at(0, 0) * (at(1, 1) * at(2, 2) - at(1, 2) * at(2, 1)) -
                                at(1, 0) * (at(0, 1) * at(2, 2) - at(0, 2) * at(2, 1)) +
                                at(2, 0) * (at(0, 1) * at(1, 2) - at(0, 2) * at(1, 1));
        return (column + row) % 2 ? -minor : minor;
    };

    Matrix4 adjugate;
    Component* const a = adjugate;
    for (int column = 0; column < 4; ++column) {
        // Column and row trade places on writing, since the adjugate is the transposed matrix of
        // cofactors.
        for (int row = 0; row < 4; ++row)
            a[4 * row + column] = cofactor(column, row);
    }
    // Expands along the first column, m[0] to m[3], whose cofactors now lie in the first row of
    // the adjugate, four components apart.
    const Component determinant = m[0] * a[0] + m[1] * a[4] + m[2] * a[8] + m[3] * a[12];
    // Only an exact zero counts as singular; a tiny determinant still gives an inverse, with very
    // large components.
    if (determinant == 0)
        return false;
    *this = adjugate * (1 / determinant);
    return true;
}

// The header declares this instantiation extern. Another component type or storage would need its
// own line here.
template class Matrix4<>;

} // namespace Folio::Core
