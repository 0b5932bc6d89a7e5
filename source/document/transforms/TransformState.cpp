/*
 * Keeps an element's matrices and perspectives behind presence flags and maps points through them.
 * Setters copy what they are given; null only clears the flag, and the getters then hand out
 * nothing. Transform and Untransform rely on GetRecursiveTransform, while the perspectives project
 * points through their own structs. Matrices stand left of the vector, so the rightmost factor of
 * a product acts first.
 */
#include "document/transforms/TransformState.h"

namespace Folio::Core {

namespace {

float Depth(const Vector2i& view_size)
{
    return static_cast<float>(Math::Max(view_size.x, view_size.y));
}

/// Puts the middle of the view at the origin.
Matrix4f Orthographic(const Vector2i& view_size, float near, float far)
{
    // In a view of 800 by 600 the translation takes (400, 300) to the origin before the projection
    // applies.
    const auto half_width = static_cast<float>(view_size.x * 0.5);
    const auto half_height = static_cast<float>(view_size.y * 0.5);
    return Matrix4f::ProjectOrtho(-half_width, half_width, half_height, -half_height, near, far) *
           Matrix4f::Translate(-half_width, -half_height, 0);
}

template <typename Projector>
Vector3f ProjectWith(const Projector& projector, const Vector3f& point)
{
    if (projector.distance < 0)
        return point;
    return projector.GetProjection() * Vector4f(point, 1);
}

template <typename Projector>
Vector3f UnprojectWith(const Projector& projector, const Vector3f& point)
{
    if (projector.distance < 0)
        return point;
    // Built and inverted anew on each call, which counts when many points are converted.
    Matrix4f projection = projector.GetProjection();
    projection.Invert();
    return projection * Vector4f(point, 1);
}

void SetMatrix(bool& have, Matrix4f& kept, const Matrix4f* given)
{
    have = given != nullptr;
    if (given)
        kept = *given;
}

bool GetMatrix(bool have, const Matrix4f& kept, Matrix4f* wanted)
{
    if (have && wanted)
        *wanted = kept;
    return have;
}

} // namespace

Matrix4f TransformState::Perspective::GetProjection() const
{
    if (distance < 0)
        return Matrix4f::Identity();
    const float depth = Depth(view_size);
    // Here vanish plays no part, and the range reaches one depth to either side of z = 0.
    if (distance == 0)
        return Orthographic(view_size, -depth, depth);

    const float far = distance + depth;
    // A near plane too close to the eye would leave no precision for the depths behind it.
    const float near = Math::Max(1.0f, far / 256);
    // The view's edges are known at distance but the bounds belong to the near plane, so they
    // shrink by this ratio. For 800 by 600, distance 1000 and vanish (400, 300), far is 1800, near
    // about 7.03, and the horizontal bounds are about -2.81 and 2.81.
    const float scale = near / distance;
    return Matrix4f::ProjectPerspective(-vanish.x * scale, (view_size.x - vanish.x) * scale,
                                        (view_size.y - vanish.y) * scale, -vanish.y * scale, near, far) *
           Matrix4f::Translate(-vanish.x, -vanish.y, -distance);
}

Vector3f TransformState::Perspective::Project(const Vector3f& point) const
{
    return ProjectWith(*this, point);
}
Vector3f TransformState::Perspective::Unproject(const Vector3f& point) const
{
    return UnprojectWith(*this, point);
}

Matrix4f TransformState::LocalPerspective::GetProjection() const
{
    if (distance < 0)
        return Matrix4f::Identity();
    const float depth = Depth(view_size);
    if (distance == 0)
        return Orthographic(view_size, -depth / 2, depth / 2);

    const float half_width = view_size.x / 2.0f;
    const float half_height = view_size.y / 2.0f;
    // The near plane lies at distance itself, so the half sizes need no scaling. For 800 by 600
    // and distance 1000 the planes are at 1000 and 1800, and z = 0 moves to 1400, midway between
    // them.
    return Matrix4f::ProjectPerspective(-half_width, half_width, half_height, -half_height, distance,
                                        distance + depth) *
           Matrix4f::Translate(-half_width, -half_height, -distance - depth / 2);
}

Vector3f TransformState::LocalPerspective::Project(const Vector3f& point) const
{
    return ProjectWith(*this, point);
}
Vector3f TransformState::LocalPerspective::Unproject(const Vector3f& point) const
{
    return UnprojectWith(*this, point);
}

void TransformState::SetPerspective(const Perspective* perspective)
{
    have_perspective = perspective != nullptr;
    if (!perspective)
        return;
    perspective_distance = perspective->distance;
    view_size = perspective->view_size;
    vanish = perspective->vanish;
}

bool TransformState::GetPerspective(Perspective* perspective) const
{
    // The braces follow the declared order of the fields. After 800 by 600 is set here and then
    // 400 by 300 for the local perspective, this gives 400 by 300.
    if (have_perspective && perspective)
        *perspective = {perspective_distance, view_size, vanish};
    return have_perspective;
}

void TransformState::SetLocalPerspective(const LocalPerspective* perspective)
{
    have_local_perspective = perspective != nullptr;
    if (!perspective)
        return;
    local_perspective_distance = perspective->distance;
    view_size = perspective->view_size;
}

bool TransformState::GetLocalPerspective(LocalPerspective* perspective) const
{
    if (have_local_perspective && perspective)
        *perspective = {local_perspective_distance, view_size};
    return have_local_perspective;
}

void TransformState::SetTransform(const Matrix4f* given)
{
    SetMatrix(have_transform, transform, given);
}
bool TransformState::GetTransform(Matrix4f* wanted) const
{
    return GetMatrix(have_transform, transform, wanted);
}

void TransformState::SetParentRecursiveTransform(const Matrix4f* given)
{
    SetMatrix(have_parent_recursive_transform, parent_recursive_transform, given);
}

bool TransformState::GetParentRecursiveTransform(Matrix4f* wanted) const
{
    return GetMatrix(have_parent_recursive_transform, parent_recursive_transform, wanted);
}

bool TransformState::GetRecursiveTransform(Matrix4f* wanted) const
{
    // At most one of the two is present here, so trying them in turn can't overwrite a result.
    if (!have_transform || !have_parent_recursive_transform)
        return GetParentRecursiveTransform(wanted) || GetTransform(wanted);
    // The element's own matrix acts first and the parent's second; swapped factors would give
    // another result.
    if (wanted)
        *wanted = parent_recursive_transform * transform;
    return true;
}

Vector3f TransformState::Transform(const Vector3f& point) const
{
    Matrix4f matrix;
    if (!GetRecursiveTransform(&matrix))
        return point;
    return matrix * Vector4f(point, 1);
}

Vector3f TransformState::Untransform(const Vector3f& point) const
{
    Matrix4f matrix;
    if (!GetRecursiveTransform(&matrix))
        return point;
    // Changes only the local copy; the stored matrices stay as they are.
    matrix.Invert();
    return matrix * Vector4f(point, 1);
}

} // namespace Folio::Core
