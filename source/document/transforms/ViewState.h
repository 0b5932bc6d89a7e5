#pragma once

#include "document/values/Matrix4.h"

namespace Folio::Core {

/// The host's projection and view of a context, and the way back from the screen.
class ViewState {
public:
    /// Null takes the matrix away.
    void SetProjection(const Matrix4f* projection);
    void SetView(const Matrix4f* view);

    /// False when there is neither matrix.
    bool GetProjectionViewInv(Matrix4f& inverse) const;
    Vector3f Project(const Vector3f& point) const;
    Vector3f Unproject(const Vector3f& point) const;

private:
    void UpdateProjectionViewInv() const;

    bool have_projection = false;
    bool have_view = false;
    mutable bool projection_view_inv_dirty = true;
    Matrix4f projection;
    Matrix4f view;
    mutable Matrix4f projection_view_inv;
};

} // namespace Folio::Core
