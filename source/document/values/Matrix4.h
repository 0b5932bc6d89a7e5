#pragma once

#include "document/values/Vector4.h"

namespace Folio::Core {

/// Views into the four vectors of a matrix. Along the storage, a vector is itself; across it, a small handle gathers
/// one component of each.
template <typename Component>
class MatrixStorageBase {
public:
    using Vector = Vector4<Component>;
    using PackedVector = Vector&;
    using ConstPackedVector = const Vector&;
    using PackedAccess = Vector*;
    using ConstPackedAccess = const Vector*;

    template <typename StoredVector>
    class Stride {
    public:
        Stride(StoredVector* vectors, int index) : vectors(vectors), index(index) {}
        Stride(const Stride&) = default;

        auto& operator[](int i) const { return vectors[i][index]; }
        operator Vector() const { return {(*this)[0], (*this)[1], (*this)[2], (*this)[3]}; }
        const Stride& operator=(const Vector& vector) const
        {
            for (int i = 0; i < 4; ++i)
                (*this)[i] = vector[i];
            return *this;
        }

    private:
        StoredVector* vectors;
        int index;
    };
    using StrideVector = Stride<Vector>;
    using ConstStrideVector = Stride<const Vector>;

    template <typename StoredVector>
    class StrideBegin {
    public:
        explicit StrideBegin(StoredVector* vectors) : vectors(vectors) {}
        Stride<StoredVector> operator[](int index) const { return {vectors, index}; }

    private:
        StoredVector* vectors;
    };
    using StrideAccess = StrideBegin<Vector>;
    using ConstStrideAccess = StrideBegin<const Vector>;
};

/// Stores the columns one after another, as graphics interfaces expect.
template <typename Component>
class ColumnMajorStorage : public MatrixStorageBase<Component> {
public:
    using Base = MatrixStorageBase<Component>;

    typename Base::PackedAccess Columns() { return vectors; }
    typename Base::ConstPackedAccess Columns() const { return vectors; }
    typename Base::StrideAccess Rows() { return typename Base::StrideAccess(vectors); }
    typename Base::ConstStrideAccess Rows() const { return typename Base::ConstStrideAccess(vectors); }

private:
    typename Base::Vector vectors[4];
};

/// A 4 x 4 matrix that acts on column vectors: `a * b` applies b first, and translations sit in the fourth column.
/// Angles are in degrees. A new matrix holds nothing sensible until it is assigned.
template <typename Component = float, class Storage = ColumnMajorStorage<Component>>
class Matrix4 {
public:
    using Vector = Vector4<Component>;

    static const Matrix4& Identity();
    static Matrix4 Diag(Component a, Component b, Component c, Component d);
    static Matrix4 FromRows(const Vector& r0, const Vector& r1, const Vector& r2, const Vector& r3);
    static Matrix4 FromColumns(const Vector& c0, const Vector& c1, const Vector& c2, const Vector& c3);
    static Matrix4 Translate(Component x, Component y, Component z);
    static Matrix4 Translate(const Vector3<Component>& by) { return Translate(by.x, by.y, by.z); }
    static Matrix4 TranslateX(Component x) { return Translate(x, 0, 0); }
    static Matrix4 TranslateY(Component y) { return Translate(0, y, 0); }
    static Matrix4 TranslateZ(Component z) { return Translate(0, 0, z); }
    static Matrix4 Scale(Component x, Component y, Component z) { return Diag(x, y, z, 1); }
    static Matrix4 ScaleX(Component x) { return Scale(x, 1, 1); }
    static Matrix4 ScaleY(Component y) { return Scale(1, y, 1); }
    static Matrix4 ScaleZ(Component z) { return Scale(1, 1, z); }
    static Matrix4 Rotate(const Vector3<Component>& axis, Component angle);
    static Matrix4 RotateX(Component angle);
    static Matrix4 RotateY(Component angle);
    static Matrix4 RotateZ(Component angle);
    /// The first angle moves points down along x, the second moves them right along y; pages are tuned to it.
    static Matrix4 Skew(Component angle_x, Component angle_y);
    static Matrix4 SkewX(Component angle) { return Skew(angle, 0); }
    static Matrix4 SkewY(Component angle) { return Skew(0, angle); }
    /// Depth keeps its sign: `near` becomes -1.
    static Matrix4 ProjectOrtho(Component left, Component right, Component bottom, Component top, Component near,
                                Component far);
    static Matrix4 ProjectPerspective(Component left, Component right, Component bottom, Component top, Component near,
                                      Component far);

    void SetRows(const Vector& r0, const Vector& r1, const Vector& r2, const Vector& r3);
    void SetColumns(const Vector& c0, const Vector& c1, const Vector& c2, const Vector& c3);
    auto GetRow(int i) { return storage.Rows()[i]; }
    auto GetRow(int i) const { return storage.Rows()[i]; }
    /// Column after column.
    operator Component*() { return &storage.Columns()[0].x; }
    operator const Component*() const { return &storage.Columns()[0].x; }

    Matrix4 operator*(const Matrix4& other) const;
    Matrix4& operator*=(const Matrix4& other) { return *this = *this * other; }
    Vector operator*(const Vector& vector) const;
    Matrix4 operator*(Component factor) const { return Matrix4(*this) *= factor; }
    Matrix4& operator*=(Component factor);

    /// False, without effect, when there is no inverse.
    bool Invert();

private:
    Storage storage;
};

using Matrix4f = Matrix4<>;

extern template class Matrix4<>;

} // namespace Folio::Core
