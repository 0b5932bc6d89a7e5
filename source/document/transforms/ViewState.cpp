/*
 * Projects points through the view and then the projection, and unprojects them with a cached
 * inverse of the product. The setters mark that inverse as stale, and the next request recomputes
 * it, so a const call may write to the object.
 */
#include "document/transforms/ViewState.h"

#include "document/values/Assert.h"

namespace Folio::Core {

void ViewState::SetProjection(const Matrix4f* new_projection)
{
    have_projection = new_projection != nullptr;
    if (new_projection)
        projection = *new_projection;
    // Taking a matrix away changes the product too, so null also marks the inverse as stale.
    projection_view_inv_dirty = true;
}

void ViewState::SetView(const Matrix4f* new_view)
{
    have_view = new_view != nullptr;
    if (new_view)
        view = *new_view;
    projection_view_inv_dirty = true;
}

bool ViewState::GetProjectionViewInv(Matrix4f& inverse) const
{
    if (!have_projection && !have_view)
        return false;
    if (projection_view_inv_dirty)
        UpdateProjectionViewInv();
    inverse = projection_view_inv;
    return true;
}

Vector3f ViewState::Project(const Vector3f& point) const
{
    if (!have_projection && !have_view)
        return point;
    Vector4f projected(point, 1);
    if (have_view)
        projected = view * projected;
    if (have_projection)
        projected = projection * projected;
    return projected;
}

Vector3f ViewState::Unproject(const Vector3f& point) const
{
    Matrix4f inverse;
    if (!GetProjectionViewInv(inverse))
        return point;
    return inverse * Vector4f(point, 1);
}

void ViewState::UpdateProjectionViewInv() const
{
    FOLIO_ASSERT(projection_view_inv_dirty);
    // With one matrix absent the other stands alone. GetProjectionViewInv returns before this when
    // both are absent.
    projection_view_inv = have_projection && have_view ? projection * view : have_projection ? projection : view;
    projection_view_inv.Invert();
    projection_view_inv_dirty = false;
}

} // namespace Folio::Core
