#pragma once

#include "document/values/Matrix4.h"
#include "document/values/Vector2.h"

namespace Folio::Core {

/// The resolved transforms and perspectives of one element.
///
/// Every part may be absent: setters take null for that, getters answer whether the part is there and fill what they
/// are given. Both perspectives share one view size, the one set last.
class TransformState {
public:
    /// What an element's `perspective` property does to its children. A distance of 0 is orthographic, a negative one
    /// no projection at all.
    struct Perspective {
        Matrix4f GetProjection() const;
        Vector3f Project(const Vector3f& point) const;
        Vector3f Unproject(const Vector3f& point) const;

        float distance;
        Vector2i view_size;
        Vector2f vanish;
    };

    /// What a `perspective` function in an element's own transform does to the element itself.
    struct LocalPerspective {
        Matrix4f GetProjection() const;
        Vector3f Project(const Vector3f& point) const;
        Vector3f Unproject(const Vector3f& point) const;

        float distance;
        Vector2i view_size;
    };

    void SetPerspective(const Perspective* perspective);
    bool GetPerspective(Perspective* perspective) const;
    void SetLocalPerspective(const LocalPerspective* perspective);
    bool GetLocalPerspective(LocalPerspective* perspective) const;
    void SetTransform(const Matrix4f* transform);
    bool GetTransform(Matrix4f* transform) const;
    /// Of the nearest ancestor that has one.
    void SetParentRecursiveTransform(const Matrix4f* transform);
    bool GetParentRecursiveTransform(Matrix4f* transform) const;
    bool GetRecursiveTransform(Matrix4f* transform) const;

    Vector3f Transform(const Vector3f& point) const;
    Vector3f Untransform(const Vector3f& point) const;

private:
    bool have_perspective = false;
    bool have_local_perspective = false;
    bool have_parent_recursive_transform = false;
    bool have_transform = false;
    float perspective_distance;
    float local_perspective_distance;
    Vector2i view_size;
    Vector2f vanish;
    Matrix4f parent_recursive_transform;
    Matrix4f transform;
};

} // namespace Folio::Core
